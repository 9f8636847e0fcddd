/*
 * Puts into short phrases what the local database holds that the cloud does not: queued changes,
 * rows marked for upload, collar events and notices. One reader joins them into a single closing
 * message after a run, the other keeps what the next run sends apart from what stays here. Both
 * use the same count of changes and the same search for unsent collars, so their words agree.
 */
import { ErrorEnum } from '#common/error.enum';
import type { WorkNoticeDto } from '#common/records/desktop';
import { WorkNoticeDao } from '#desktop/database/dao/work-notice.dao';
import { UserPreferencesEntity } from '#desktop/database/entities/account/user-preferences.entity';
import { UserSelectionEntity } from '#desktop/database/entities/account/user-selection.entity';
import { UserEntity } from '#desktop/database/entities/account/user.entity';
import { DesktopDeviceEntity } from '#desktop/database/entities/desktop/desktop-device.entity';
import { CollarDownloadEntity } from '#desktop/database/entities/downloads/collar-download.entity';
import { WorkNoticeEntity } from '#desktop/database/entities/uploads/work-notice.entity';
import { EventHelp } from '#desktop/database/help/event.help';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { Lib } from '#desktop/support/lib';
import { UploadHelp } from './upload.help';

/** What only this database holds, in words for the user. */
export interface WaitingWork {
  /** The signed-in user's, which the next synchronisation sends. */
  unsent: string[];
  /** What stays here even so: events that the user does not synchronise, or not yet, or may not, and others' work. */
  local: string[];
  /** What the signed-in user has not read. */
  notices: WorkNoticeDto[];
}

/**
 * A count of zero gives an empty array, so callers can spread the result without a check. A count
 * of 1 with 'change' gives ['1 change'], and 3 with 'notice' gives ['3 notices'].
 */
const counted = (count: number, word: string, whose = '') =>
  count > 0 ? [`${count} ${count === 1 ? word : `${word}s`}${whose}`] : [];

/**
 * Sorts a copy, so the caller's array keeps its order: [7, 3] gives ['events of collar 3, 7'].
 */
const events = (collarIds: number[]) =>
  collarIds.length > 0 ? [`events of collar ${collarIds.toSorted((one, other) => one - other).join(', ')}`] : [];

/** The collars that have events which the next run would send. */
async function withUnsentEvents(): Promise<number[]> {
  const disabled = await SelectQuery.id.byKey(DesktopDeviceEntity, ['disableSync', true]);
  const collarIds = (await SelectQuery.event.findUploadDeviceIds()).filter((id) => !disabled.includes(id));
  const found = new Set<number>();
  for (const kind of EventHelp.upload()) {
    // Reads the found set afresh on each call, so every query leaves out the collars already
    // found. Without that, the loop below could get the same collar again and not end. A collar
    // found for one kind is not looked up for the next.
    const next = () =>
      SelectQuery.event.findUploadDeviceId(
        kind,
        collarIds.filter((id) => !found.has(id)),
      );
    for (let id = await next(); id !== undefined; id = await next()) found.add(id);
  }
  return [...found];
}

/**
 * The user's own rows, which carry an upload mark instead of an entry in the queue. Each marked
 * one counts as one change.
 */
const own = [UserEntity, UserPreferencesEntity, UserSelectionEntity];

async function countWaiting(): Promise<number> {
  const flags = await Promise.all(own.map((rowClass) => SelectQuery.doUpload(rowClass)));
  return (await UploadHelp.getList()).length + flags.filter(Boolean).length;
}

/** What a complete run has not brought to the cloud, in words for the user. */
export async function readLeftovers(): Promise<string | undefined> {
  const notices = await WorkNoticeDao.getWorkNotices();
  const waiting = counted(await countWaiting(), 'change');
  const parts = [
    ...(notices.length > 0 ? ['not all was taken over as you entered it'] : []),
    ...waiting.map((count) => `${count} still ${count.startsWith('1 ') ? 'waits' : 'wait'}`),
    ...events(await withUnsentEvents()).map((which) => `${which} still wait`),
  ];
  // With one change and collar 7 waiting, the text ends in "1 change still waits, and events of
  // collar 7 still wait." With nothing left there is no message at all.
  return parts.length > 0 ? `${ErrorEnum.PARTLY_SYNCHRONIZED} ${parts.join(', and ')}.` : undefined;
}

export async function readWaitingWork(): Promise<WaitingWork> {
  const unsent = await withUnsentEvents();
  const marked = await SelectQuery.id.byKey(CollarDownloadEntity, ['doUpload', true]);
  const waiting = await Promise.all(EventHelp.upload().map((kind) => SelectQuery.event.waitingDeviceIds(kind, marked)));
  // A collar is named in one list only: if 3, 5 and 7 have waiting events and 5 is unsent, 3 and 7
  // are kept here.
  const kept = new Set(waiting.flat()).difference(new Set(unsent));
  const othersNotices = await SelectQuery.allButKey(WorkNoticeEntity, ['userEmail', Lib.userEmail]);
  return {
    unsent: [...counted(await countWaiting(), 'change'), ...events(unsent)],
    local: [
      ...events([...kept]),
      ...counted((await UploadHelp.getOthers()).length, 'change', ' of other users'),
      ...counted(othersNotices.length, 'notice', ' to other users'),
    ],
    notices: await WorkNoticeDao.getWorkNotices(),
  };
}
