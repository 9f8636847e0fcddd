import { UserPreferencesEntity } from '#desktop/database/entities/account/user-preferences.entity';
import { UserSelectionEntity } from '#desktop/database/entities/account/user-selection.entity';
import { UserEntity } from '#desktop/database/entities/account/user.entity';
import { DesktopDeviceEntity } from '#desktop/database/entities/desktop/desktop-device.entity';
import { EventHelp } from '#desktop/database/help/event.help';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UploadHelp } from './upload.help';

/** What only this database holds, in words for the user. */
export interface WaitingWork {
  /** The signed-in user's, which the next synchronisation sends. */
  unsent: string[];
  /** What stays here even so: the events of collars that are not synchronised, and the changes of other users. */
  local: string[];
}

const changes = (count: number, whose = '') =>
  count > 0 ? [`${count} ${count === 1 ? 'change' : 'changes'}${whose}`] : [];

const events = (collarIds: number[]) =>
  collarIds.length > 0 ? [`events of collar ${collarIds.toSorted((one, other) => one - other).join(', ')}`] : [];

async function withPendingEvents(collarIds: number[]): Promise<number[]> {
  const found = new Set<number>();
  for (const kind of EventHelp.upload()) {
    const next = () =>
      SelectQuery.event.findUploadDeviceId(
        kind,
        collarIds.filter((id) => !found.has(id)),
      );
    for (let id = await next(); id !== undefined; id = await next()) found.add(id);
  }
  return [...found];
}

export async function readWaitingWork(): Promise<WaitingWork> {
  const flags = await Promise.all(
    [UserEntity, UserPreferencesEntity, UserSelectionEntity].map((rowClass) => SelectQuery.doUpload(rowClass)),
  );
  const disabled = await SelectQuery.id.byKey(DesktopDeviceEntity, ['disableSync', true]);
  const marked = await SelectQuery.event.findUploadDeviceIds();
  return {
    unsent: [
      ...changes((await UploadHelp.getList()).length + flags.filter(Boolean).length),
      ...events(await withPendingEvents(marked.filter((id) => !disabled.includes(id)))),
    ],
    local: [
      ...events(await withPendingEvents(disabled)),
      ...changes((await UploadHelp.getOthers()).length, ' of other users'),
    ],
  };
}
