import type { MotionBinFormat, MotionDataType } from '#common/records/enumerations/motion';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { Check } from '#desktop/database/checks/check';
import { MotionBinEntity } from '#desktop/database/entities/motion/motion-bin.entity';
import { MotionSessionEntity } from '#desktop/database/entities/motion/motion-session.entity';
import { LibService } from '#desktop/database/lib.service';
import { DeleteQuery } from '#desktop/database/queries/delete.query';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { LogUtil } from '#desktop/support/log.util';
import { DrQueryService } from '../dead-reckoning/dr-query.service';
import { parseName } from './files/file-name';
import { MotionFileUtil } from './files/motion-file.util';

/**
 * Under this row, which belongs to no collar and no file, wait the recordings that are not to be found at present, but
 * that calibrations were made from. Those take hours, and the disk or the folder may come back.
 */
const MISSING = 'missing';

const noSectors = { numberOfBlocks: 0, numberOfSectors: 0, latestSectorTime: 0 };

/** The motion tables lie in the SQLite file, whichever database holds the rest. */
export function motionTransaction<Result>(work: () => Promise<Result>): Promise<Result> {
  return LibService.transaction(work, MotionBinEntity);
}

/** The rows of all files. Only here `MISSING` has to be left out, because all other searches are for a collar's. */
export function selectAllBins(): Promise<MotionBinEntity[]> {
  return SelectQuery.allButKey(MotionBinEntity, ['name', MISSING]);
}

export function selectBin(name: string): Promise<MotionBinEntity | undefined> {
  return SelectQuery.oneByKey(MotionBinEntity, ['name', name]);
}

export function selectBins(collarId: number, dataType: MotionDataType): Promise<MotionBinEntity[]> {
  return SelectQuery.byKey(MotionBinEntity, ['collarId', collarId], ['dataType', dataType]);
}

/** The file that was read last. */
export async function selectRecent(
  collarId: number,
  dataType: MotionDataType,
  includeExports = false,
): Promise<MotionBinEntity | undefined> {
  const bins = (await selectBins(collarId, dataType)).filter(({ exported }) => includeExports || !exported);
  return bins.sort((first, second) => second.readTime - first.readTime).at(0);
}

export function sessionsOf(bins: readonly { name: string }[]): Promise<MotionSessionDto[]> {
  return SelectQuery.dto.byKey(MotionSessionEntity, ['binName', bins.map(({ name }) => name)]);
}

export async function createEntry(name: string, format: MotionBinFormat = 'COLLAR'): Promise<MotionBinEntity> {
  const bin = MotionBinEntity.fromDto({ name, format, ...parseName(name), ...noSectors });
  await InsertQuery.do(bin);
  LogUtil.do(`Created meta data entry for ${name}.`);
  return bin;
}

async function setAside(sessionIds: readonly number[]): Promise<void> {
  if (sessionIds.length === 0) return;
  const row = { name: MISSING, collarId: 0, dataType: 'ACC', format: 'COLLAR', readTime: 0, isV2: true } as const;
  if (!(await selectBin(MISSING))) await InsertQuery.do(MotionBinEntity.fromDto({ ...row, ...noSectors }));
  await UpdateQuery.byId(MotionSessionEntity, { binName: MISSING }, sessionIds);
}

/** Deletes sessions that are not there any more. Their calibrations stay for the day on which the recording is found. */
export function deleteSessions(ids: readonly number[]): Promise<void> {
  return motionTransaction(async () => {
    const needed = await DrQueryService.moveToCopies(ids);
    await setAside(needed);
    const unused = new Set(ids).difference(new Set(needed));
    await DeleteQuery.byId(MotionSessionEntity, [...unused]);
  });
}

/** Calibrations whose recordings have been found again belong to them from now on. */
export async function reclaimMissing(): Promise<void> {
  await deleteSessions(await SelectQuery.id.byKey(MotionSessionEntity, ['binName', MISSING]));
}

/** Gives a file a new name, which holds a new read time. Its row and sessions go along. */
export function renameBin(oldName: string, name: string): Promise<void> {
  return motionTransaction(async () => {
    const bin = Check.found(await selectBin(oldName));
    await InsertQuery.do(Object.assign(bin, { name, readTime: parseName(name).readTime }));
    await UpdateQuery.byKey(MotionSessionEntity, { binName: name }, ['binName', oldName]);
    await DeleteQuery.byKey(MotionBinEntity, ['name', oldName]);
    MotionFileUtil.rename(oldName, name);
  });
}

/** Deletes all that the database holds about a file; the file stays. */
export function deleteMetaData(name: string): Promise<void> {
  return motionTransaction(async () => {
    await deleteSessions(await SelectQuery.id.byKey(MotionSessionEntity, ['binName', name]));
    await DeleteQuery.byKey(MotionBinEntity, ['name', name]);
  });
}

/** Deletes a file and its rows. The rows stay when the file cannot be deleted. */
export function deleteByName(name: string, reason: string): Promise<void> {
  LogUtil.do(`Deleting ${name}. Reason: ${reason}.`);
  return motionTransaction(async () => {
    await deleteMetaData(name);
    MotionFileUtil.delete(name);
  });
}
