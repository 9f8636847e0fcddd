import { saidBy } from '#common/records/edits';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { DeploymentDto } from '#common/records/items/deployment';
import type {
  DeploymentQueueEntry,
  EditedRecord,
  ItemQueueEntry,
} from '#desktop/database/entities/uploads/upload-queue-entry';
import { changedRecord } from './changed-record';
import { UploadHelp } from './upload.help';
import { noteLeftOut } from './work-notices';

/**
 * Has the cloud apply an edit to its current record. Of what a reader sends, it takes only a part, without a word: the
 * user is told of the rest, and only that part takes the place of what older edits say.
 */
export async function sendEdit<Dto extends AnyItemDto | DeploymentDto>(
  change: ItemQueueEntry | DeploymentQueueEntry,
  record: EditedRecord<Dto>,
  { get, update }: { get: (id: number) => Promise<Dto>; update: (changed: Dto) => Promise<Dto> },
): Promise<Dto> {
  const answer = await update(await changedRecord(record, () => get(change.id)));
  await noteLeftOut(change, answer);
  if (record.edit) await UploadHelp.outdate(change, saidBy(answer, record.edit));
  return answer;
}
