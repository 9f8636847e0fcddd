/** Consecutive pieces of at most `size` elements. */
export function* slices<Element>(elements: readonly Element[], size: number): Generator<readonly Element[]> {
  for (let start = 0; start < elements.length; start += size) {
    yield elements.slice(start, start + size);
  }
}
