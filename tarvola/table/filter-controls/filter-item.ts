export interface FilterItem<Item = unknown> {
  item: Item;
  label: string;
  /** A second text that the chip list's search looks at. */
  additionalInfo?: string;
}

/** Lists match by their elements, because a value that comes back from storage is a copy. */
export function itemsMatch(one: unknown, other: unknown): boolean {
  if (!Array.isArray(one) || !Array.isArray(other)) return one === other;
  return one.length === other.length && one.every((element, index) => itemsMatch(element, other[index]));
}
