type Ids = readonly number[];

/** Order and repetitions do not count. */
export function isSameIdSet(first: Ids, second: Ids): boolean {
  const [firstSet, secondSet] = [new Set(first), new Set(second)];
  return firstSet.size === secondSet.size && first.every((id) => secondSet.has(id));
}

/** Keeps the order and the repetitions of `ids`. */
export function intersectIds(ids: Ids, others: Ids): number[] {
  const allowed = new Set(others);
  return ids.filter((id) => allowed.has(id));
}
