import { ErrorEnum } from '#common/error.enum';
import { WorkNoticeDao } from '#desktop/database/dao/work-notice.dao';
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

const own = [UserEntity, UserPreferencesEntity, UserSelectionEntity];

async function countWaiting(): Promise<number> {
  const flags = await Promise.all(own.map((rowClass) => SelectQuery.doUpload(rowClass)));
  return (await UploadHelp.getList()).length + flags.filter(Boolean).length;
}

/** What a complete run has not brought to the cloud, in words for the user. */
export async function readLeftovers(): Promise<string | undefined> {
  const notices = await WorkNoticeDao.getWorkNotices();
  const waiting = changes(await countWaiting());
  const parts = [
    ...(notices.length > 0 ? ['not all was taken over as you entered it'] : []),
    ...waiting.map((count) => `${count} still ${count.startsWith('1 ') ? 'waits' : 'wait'}`),
  ];
  return parts.length > 0 ? `${ErrorEnum.PARTLY_SYNCHRONIZED} ${parts.join(', and ')}.` : undefined;
}

export async function readWaitingWork(): Promise<WaitingWork> {
  const disabled = await SelectQuery.id.byKey(DesktopDeviceEntity, ['disableSync', true]);
  const marked = await SelectQuery.event.findUploadDeviceIds();
  return {
    unsent: [
      ...changes(await countWaiting()),
      ...events(await withPendingEvents(marked.filter((id) => !disabled.includes(id)))),
    ],
    local: [
      ...events(await withPendingEvents(disabled)),
      ...changes((await UploadHelp.getOthers()).length, ' of other users'),
    ],
  };
}
