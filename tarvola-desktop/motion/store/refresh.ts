import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { MotionBinEntity } from '#desktop/database/entities/motion/motion-bin.entity';
import { MotionSessionEntity } from '#desktop/database/entities/motion/motion-session.entity';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { MotionEndpoint } from '../library/motion.endpoint';
import type { BinDescriptor } from '../library/sectors/sector-records';
import { deleteByName, deleteMetaData, deleteSessions, motionTransaction, sessionsOf } from './bin-rows';
import { readBinFormat } from './files/file-format';
import { describedPart, type FileExtent, measure } from './files/file-extent';

/** The `scanTimestamp` of a file whose count includes sectors that have not been searched for sessions yet. */
const UNSEARCHED = 0;

/** Brings a file's row and sessions into line with its bytes, which stay as they are. */
export async function refresh(bin: MotionBinEntity): Promise<void> {
  const { name, numberOfSectors, scanTimestamp } = bin;
  const measured = measure(name);
  // A read that brought nothing leaves an empty file. One that had sectors before is just being written anew.
  if (!measured) return numberOfSectors > 0 ? undefined : deleteByName(name, 'All sectors empty');
  // Another recording may have taken the place of the one that was here.
  const extent = { ...measured, format: readBinFormat(name) ?? bin.format };
  LogUtil.do(`Sectors updated from ${numberOfSectors} to ${extent.numberOfSectors}`);
  const stored = await sessionsOf([bin]);
  const known = describedPart(bin) === 'none' ? [] : stored;
  // Whatever becomes of the search, the next device read goes on behind these sectors.
  if (known.length > 0) {
    await UpdateQuery.byKey(MotionBinEntity, { ...extent, scanTimestamp: UNSEARCHED }, ['name', name]);
  }
  try {
    const searched = known.length > 0 && scanTimestamp !== UNSEARCHED ? numberOfSectors : 0;
    await storeSessions(bin, extent, stored, await detectSessions({ ...bin.toDto(), ...extent }, known, searched));
  } catch (failure) {
    const isNew = stored.length === 0;
    if (isNew) await deleteMetaData(name);
    const outcome = isNew ? ' Deleted meta data.' : '';
    LogUtil.do(`Failed to scan bin file ${name}. Error: ${CatchUtil.errorMessage(failure)}.${outcome}`);
  }
}

/**
 * All sessions of a file. The search begins behind the stored ones and behind the sectors that are known to have been
 * searched, where the user may have deleted a session.
 */
export function detectSessions(
  bin: BinDescriptor,
  stored: MotionSessionDto[] = [],
  searched = 0,
): Promise<MotionSessionDto[]> {
  const { enableSessionGap, sessionGap, sessionThreads } = Lib.motionConfig;
  const known = stored.reduce((count, { endSector }) => Math.max(count, endSector + 1), searched);
  const start = Math.min(known, bin.numberOfSectors);
  return MotionEndpoint.session(bin, enableSessionGap ? sessionGap : 0, sessionThreads, start, stored);
}

/** Sessions that go on keep their rows. The others go last, so that their calibrations find the recording elsewhere. */
function storeSessions(
  bin: MotionBinEntity,
  extent: FileExtent,
  stored: MotionSessionDto[],
  found: MotionSessionDto[],
) {
  const foundIds = new Set(found.map(({ id }) => id));
  const vanished = stored.flatMap(({ id }) => (id && !foundIds.has(id) ? [id] : []));
  const rows = MotionSessionEntity.fromDtos(found);
  return motionTransaction(async () => {
    await UpdateQuery.instanceById(rows.filter(({ id }) => id));
    await InsertQuery.do(rows.filter(({ id }) => !id));
    await deleteSessions(vanished);
    await UpdateQuery.byKey(MotionBinEntity, { ...extent, scanTimestamp: Date.now() }, ['name', bin.name]);
  });
}
