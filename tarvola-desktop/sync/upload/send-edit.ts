import { saidBy } from '#common/records/edits';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { DeploymentDto } from '#common/records/items/deployment';
import type { DeploymentQueueEntry, ItemQueueEntry } from '#desktop/database/entities/uploads/upload-queue-entry';
import { DeploymentApi } from '../clients/deployment.api';
import { UserItemApi } from '../clients/user-item.api';
import { changedRecord } from './changed-record';
import { UploadHelp } from './upload.help';
import { noteLeftOut } from './work-notices';

type WithRecord<Entry extends { dto?: object }> = Entry & Required<Pick<Entry, 'dto'>>;

/**
 * Has the cloud apply an edit to its current record. Of what a reader sends, it takes only a part, without a word: the
 * user is told of the rest, and only that part takes the place of what older edits say.
 */
async function sendEdit<Dto extends AnyItemDto | DeploymentDto>(
  change: WithRecord<ItemQueueEntry> | WithRecord<DeploymentQueueEntry>,
  record: Dto,
  get: (id: number) => Promise<Dto>,
  update: (changed: Dto) => Promise<Dto>,
): Promise<Dto> {
  const answer = await update(await changedRecord(record, () => get(change.id)));
  await noteLeftOut(change, answer);
  const { edit } = change.dto;
  if (edit) await UploadHelp.outdate(change, saidBy(answer, edit));
  return answer;
}

export function editItem(
  change: WithRecord<ItemQueueEntry>,
  client: Pick<typeof UserItemApi, 'get' | 'update'> = UserItemApi,
): Promise<AnyItemDto> {
  const { target } = change.target;
  const update = (changed: AnyItemDto) => client.update(target, changed, change.queryFlag);
  return sendEdit<AnyItemDto>(change, change.dto, (id) => client.get(target, id), update);
}

export const editDeployment = (change: WithRecord<DeploymentQueueEntry>): Promise<DeploymentDto> =>
  sendEdit<DeploymentDto>(change, change.dto, DeploymentApi.get, (changed) =>
    DeploymentApi.update(changed, change.confirmAnimalDeletion),
  );
