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

/** The motion tables lie in the SQLite file, whichever database holds the rest. */
export function motionTransaction<Result>(work: () => Promise<Result>): Promise<Result> {
  return LibService.transaction(work, MotionBinEntity);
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
  const counts = { numberOfBlocks: 0, numberOfSectors: 0, latestSectorTime: 0 };
  const bin = MotionBinEntity.fromDto({ name, format, ...parseName(name), ...counts });
  await InsertQuery.do(bin);
  LogUtil.do(`Created meta data entry for ${name}.`);
  return bin;
}

/** Deletes sessions with the calibrations that were made from them. */
export function deleteSessions(collarId: number, ids: readonly number[]): Promise<void> {
  return motionTransaction(async () => {
    await DrQueryService.deleteBySessions(collarId, ids);
    await DeleteQuery.byId(MotionSessionEntity, ids);
  });
}

/** Moves a file's row and sessions to its new name, which holds a new read time. */
export function renameRows(oldName: string, name: string): Promise<void> {
  return motionTransaction(async () => {
    const bin = Check.found(await selectBin(oldName));
    await InsertQuery.do(Object.assign(bin, { name, readTime: parseName(name).readTime }));
    await UpdateQuery.byKey(MotionSessionEntity, { binName: name }, ['binName', oldName]);
    await DeleteQuery.byKey(MotionBinEntity, ['name', oldName]);
  });
}

/** Deletes all that the database holds about a file; the file stays. */
export function deleteMetaData(name: string, collarId: number): Promise<void> {
  return motionTransaction(async () => {
    await deleteSessions(collarId, await SelectQuery.id.byKey(MotionSessionEntity, ['binName', name]));
    await DeleteQuery.byKey(MotionBinEntity, ['name', name]);
  });
}

/** Deletes a file and its rows. The rows stay when the file cannot be deleted. */
export function deleteByName(name: string, reason: string): Promise<void> {
  LogUtil.do(`Deleting ${name}. Reason: ${reason}.`);
  return motionTransaction(async () => {
    await deleteMetaData(name, parseName(name).collarId);
    MotionFileUtil.delete(name);
  });
}
