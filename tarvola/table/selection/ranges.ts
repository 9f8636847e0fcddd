/** The entries from one to the other in list order, both included; none when either is not in the list. */
export function stretchBetween<Entry>(order: readonly Entry[], one: Entry, other: Entry): Entry[] {
  const ends = [order.indexOf(one), order.indexOf(other)];
  return ends.includes(-1) ? [] : order.slice(Math.min(...ends), Math.max(...ends) + 1);
}

export function selectionRangeBetween<Id>(
  orderedIds: readonly Id[],
  anchor: Id | undefined,
  target: Id,
  excluded?: ReadonlySet<Id>,
): Id[] {
  if (anchor === undefined || anchor === target) return [];
  return stretchBetween(orderedIds, anchor, target).filter((id) => !excluded?.has(id));
}

/** One before the id wins over one after it at any distance. */
export function nearestSelectedId<Id>(orderedIds: readonly Id[], id: Id, selected: ReadonlySet<Id>): Id | undefined {
  const position = orderedIds.indexOf(id);
  if (position < 0) return undefined;
  const isSelected = (candidate: Id) => selected.has(candidate);
  return orderedIds.slice(0, position).findLast(isSelected) ?? orderedIds.slice(position + 1).find(isSelected);
}

/** At equal distance the earlier row wins. */
export function getNearestHighlightedRow<Row>(
  row: Row,
  order: readonly Row[],
  highlighted: ReadonlySet<Row>,
): Row | undefined {
  const position = order.indexOf(row);
  for (let distance = 1; position >= 0 && distance < order.length; distance++) {
    const found = [order[position - distance], order[position + distance]].find((near) => highlighted.has(near));
    if (found !== undefined) return found;
  }
  return undefined;
}
