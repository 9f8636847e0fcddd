/**
 * Of some things the user may want two that are alike, so that nothing tells what a request has made from what was there
 * before. This looks at the list first. What it yields finds the one that has joined the list since then.
 */
export async function findNewIn<One extends { id: number }>(
  readList: () => Promise<One[]>,
  isSent: (one: One) => boolean,
): Promise<() => Promise<One | undefined>> {
  const earlier = new Set((await readList()).map(({ id }) => id));
  return async () => (await readList()).find((one) => !earlier.has(one.id) && isSent(one));
}
