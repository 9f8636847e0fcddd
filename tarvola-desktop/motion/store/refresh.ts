import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { Check } from '#desktop/database/checks/check';
import { MotionBinEntity } from '#desktop/database/entities/motion/motion-bin.entity';
import { MotionSessionEntity } from '#desktop/database/entities/motion/motion-session.entity';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { MotionEndpoint } from '../library/motion.endpoint';
import type { BinDescriptor } from '../library/sectors/sector-records';
import { deleteByName, deleteMetaData, deleteSessions, motionTransaction, selectBin, sessionsOf } from './bin-rows';
import { alignToBlocks, measure, type Remainder } from './files/file-extent';

/** The `scanTimestamp` of a file whose count includes sectors that have not been searched for sessions yet. */
const UNSEARCHED = 0;

/** Brings a file's row and sessions into line with its bytes. A file that holds nothing is deleted. */
export async function refresh(bin: MotionBinEntity, remainder: Remainder): Promise<void> {
  const { name } = bin;
  alignToBlocks(name, bin.exported ? 'keep' : remainder);
  const extent = measure(name);
  if (!extent) return deleteByName(name, 'All sectors empty');
  LogUtil.do(`Sectors updated from ${bin.numberOfSectors} to ${extent.numberOfSectors}`);
  // The file counts as unscanned until its sessions are stored, so that a scan takes up what fails in between.
  await UpdateQuery.byKey(MotionBinEntity, { ...extent, scanTimestamp: UNSEARCHED }, ['name', name]);
  await updateSessions(name, bin.scanTimestamp === UNSEARCHED ? 0 : bin.numberOfSectors);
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

/** A failure is only logged; the file then waits for the next scan. */
async function updateSessions(name: string, searched: number): Promise<void> {
  LogUtil.do(`MotionHardware.updateSessions ${name}`);
  const bin = Check.found(await selectBin(name));
  const stored = await sessionsOf([bin]);
  try {
    await storeSessions(bin, stored, await detectSessions(bin.toDto(), stored, stored.length > 0 ? searched : 0));
  } catch (failure) {
    const isNew = stored.length === 0;
    if (isNew) await deleteMetaData(name, bin.collarId);
    const outcome = isNew ? ' Deleted meta data.' : '';
    LogUtil.do(`Failed to scan bin file ${name}. Error: ${CatchUtil.errorMessage(failure)}.${outcome}`);
  }
}

/** Sessions that go on keep their rows, because calibrations refer to them. */
function storeSessions(bin: MotionBinEntity, stored: MotionSessionDto[], found: MotionSessionDto[]): Promise<void> {
  const foundIds = new Set(found.map(({ id }) => id));
  const vanished = stored.flatMap(({ id }) => (id && !foundIds.has(id) ? [id] : []));
  const rows = MotionSessionEntity.fromDtos(found);
  return motionTransaction(async () => {
    await deleteSessions(bin.collarId, vanished);
    await UpdateQuery.instanceById(rows.filter(({ id }) => id));
    await InsertQuery.do(rows.filter(({ id }) => !id));
    await UpdateQuery.byKey(MotionBinEntity, { scanTimestamp: Date.now() }, ['name', bin.name]);
  });
}
