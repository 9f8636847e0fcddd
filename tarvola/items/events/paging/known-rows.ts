/** Rows that a new load has not changed stay the same objects, by which a table knows the ones that are highlighted. */
export function withKnownRows<Row>(known: readonly Row[], loaded: readonly Row[]): Row[] {
  const byContent = new Map(known.map((row) => [JSON.stringify(row), row]));
  return loaded.map((row) => {
    const content = JSON.stringify(row);
    const same = byContent.get(content);
    byContent.delete(content);
    return same ?? row;
  });
}
