/** The text that names an item, its device row and its shares, such as `collar_12`. It is stored data. */
export function itemIdOf(word: string, id: number): string {
  return `${word}_${id}`;
}

/** The number is NaN when the text holds none. */
export function splitItemId(itemId: string): [word: string, id: number] {
  const [word, digits] = itemId.split('_');
  return [word, digits ? Number(digits) : NaN];
}
