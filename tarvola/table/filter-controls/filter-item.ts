export interface FilterItem<Item = unknown> {
  item: Item;
  label: string;
  /** A second text that the chip list's search looks at. */
  additionalInfo?: string;
}

/** A value that comes back from storage is a copy: lists match by their elements, and null stands for undefined. */
export function itemsMatch(one: unknown, other: unknown): boolean {
  if (!Array.isArray(one) || !Array.isArray(other)) return (one ?? null) === (other ?? null);
  return one.length === other.length && one.every((element, index) => itemsMatch(element, other[index]));
}
