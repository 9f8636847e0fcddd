/** The id of a row that keeps its place in a record's list: its parent's id, "_" and the place, counted from 0. */
export function rankedId(parentId: string | number, rank: number): string {
  return `${parentId}_${rank}`;
}

/** Puts rows with ranked ids into the order of their list; as text, rank 10 would come before rank 2. */
export function inRankOrder<Row extends { id: string }>(rows: readonly Row[]): Row[] {
  const rankOf = ({ id }: Row) => Number(id.slice(id.lastIndexOf('_') + 1));
  return rows.toSorted((first, second) => rankOf(first) - rankOf(second));
}

/** Puts rows with generated ids into the order in which they were inserted. */
export function inInsertOrder<Row extends { id: number }>(rows: readonly Row[]): Row[] {
  return rows.toSorted((first, second) => first.id - second.id);
}
