/** Binary search for the first entry that passes a test which all later entries pass too; the length if none does. */
export function firstIndex<Entry>(entries: ArrayLike<Entry>, passes: (entry: Entry) => boolean): number {
  let low = 0;
  let high = entries.length;
  while (low < high) {
    const middle = (low + high) >>> 1;
    if (passes(entries[middle])) high = middle;
    else low = middle + 1;
  }
  return low;
}
