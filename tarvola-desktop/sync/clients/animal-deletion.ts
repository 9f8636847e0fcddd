import { TimeUtil } from '#desktop/support/time.util';
import { send, sendForList } from '../rest/send';

const collectingTime = 1000;

let waitingBatch: { ids: number[]; sent: Promise<unknown> } | undefined;

/** Whether an earlier attempt has deleted them all. */
async function areDeleted(ids: number[]): Promise<true | undefined> {
  const left = await sendForList<{ id: number }>('getAll', '/user/animals');
  return left.some(({ id }) => ids.includes(id)) ? undefined : true;
}

async function sendAfterCollecting(ids: number[]): Promise<unknown> {
  await TimeUtil.wait(collectingTime);
  waitingBatch = undefined;
  return send('post', '/user/animals/multiple/deletion', { body: ids, findMade: () => areDeleted(ids) });
}

/** Deletions that follow the first within a second travel with it in one request, and share its failure. */
export async function deleteAnimal(id: number): Promise<{ id: number }> {
  if (!waitingBatch) {
    const ids: number[] = [];
    waitingBatch = { ids, sent: sendAfterCollecting(ids) };
  }
  waitingBatch.ids.push(id);
  await waitingBatch.sent;
  return { id };
}
