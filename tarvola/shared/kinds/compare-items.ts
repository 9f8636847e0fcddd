interface Named {
  id?: number | null;
  name?: string | null;
}

const naturalOrder = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });

/** The order of every item collection: "Collar 2" before "collar 10", and equal names by id. */
export function compareItemsByName(first: Named, second: Named): number {
  return naturalOrder.compare(first.name ?? '', second.name ?? '') || (first.id ?? 0) - (second.id ?? 0);
}

/** For a question about several items, whose rows need not be in sight. */
export function listNames(items: readonly Named[]): string {
  return items.map(({ id, name }) => name || id).join(', ');
}
