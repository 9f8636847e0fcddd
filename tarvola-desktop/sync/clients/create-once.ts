import { Lib } from '#desktop/support/lib';

/** The ids that a list held before a creation that has had no answer so far. */
const unanswered = new Map<string, ReadonlySet<unknown>>();

/**
 * Of some things the user may want two that are alike, so that nothing tells what a request has made from what was there
 * before. So this looks at the list first, and `findMade` gets only what has joined it since then. Who sends the same again
 * after an outage gets what the cloud had made before it.
 */
export async function createOnce<One extends { id: unknown }, Made>(
  sent: unknown,
  readList: () => Promise<One[]>,
  findMade: (joined: One[]) => NoInfer<Made> | undefined | Promise<undefined>,
  send: (findMade: () => Promise<unknown>) => Promise<Made>,
): Promise<Made> {
  const key = JSON.stringify([Lib.userEmail, sent]);
  const lost = unanswered.get(key);
  const earlier = lost ?? new Set((await readList()).map(({ id }) => id));
  const find = async () => findMade((await readList()).filter(({ id }) => !earlier.has(id)));
  unanswered.set(key, earlier);
  const made = (lost && (await find())) ?? (await send(find));
  unanswered.delete(key);
  return made;
}
