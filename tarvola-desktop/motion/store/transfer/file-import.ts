import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import { ErrorEnum } from '#common/error.enum';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { RoleEnum } from '#common/records/role';
import { Check } from '#desktop/database/checks/check';
import type { MotionBinEntity } from '#desktop/database/entities/motion/motion-bin.entity';
import { FileUtil } from '#desktop/support/file.util';
import { deleteMetaData, motionTransaction, selectBins, sessionsOf } from '../bin-rows';
import { measure } from '../files/file-extent';
import { readBinFormat } from '../files/file-format';
import { parseName, partialName } from '../files/file-name';
import { MotionFileUtil } from '../files/motion-file.util';
import { BYTE_IN_BLOCK, BYTE_IN_SECTOR } from '../files/sectors';
import { detectSessions } from '../refresh';
import { reconcile } from '../scan';
import { isShort } from '../session-filter';
import { heldFiles, storeLock } from '../store-access';

const COMPARISON_CHUNK = 2 ** 20;

export async function checkOwnCollar(collarId: number): Promise<void> {
  Check.do(await Check.role.isOwn('collar', collarId, RoleEnum.READER), `${collarId} ${ErrorEnum.UNAUTHORIZED}`);
}

/** Answers the file's name and the collar's stored files of the same sensor. */
export async function checkValidImport(path: string): Promise<{ name: string; bins: MotionBinEntity[] }> {
  const name = FileUtil.nameFromPath(path);
  const { collarId, dataType } = parseName(name);
  await checkOwnCollar(collarId);
  const { size } = await stat(path);
  Check.do(size > 0 && size % BYTE_IN_SECTOR === 0, ErrorEnum.WRONG_FILESIZE);

  const bins = await selectBins(collarId, dataType);
  const hasSameBlock = (bin: MotionBinEntity, offset: number) =>
    MotionFileUtil.read(bin.name, offset, BYTE_IN_BLOCK).equals(FileUtil._read(path, offset, BYTE_IN_BLOCK));
  const isTwin = (bin: MotionBinEntity) =>
    bin.numberOfBlocks === size / BYTE_IN_BLOCK && hasSameBlock(bin, 0) && hasSameBlock(bin, size - BYTE_IN_BLOCK);
  const stored = bins.find((bin) => bin.name === name);
  Check.do(!bins.some(isTwin) && (!stored || (await continues(stored, path))), ErrorEnum.FILE_ALREADY_EXISTS);
  return { name, bins };
}

/** The copy is examined under a name of its own, so that a refused import leaves the store as it was. */
export function importBin(path: string, onPlaced?: () => void): Promise<void> {
  return storeLock.run(async () => {
    // Rows of files that were removed by hand must not count as earlier imports.
    await reconcile();
    const { name, bins } = await checkValidImport(path);
    Check.do(!heldFiles.has(name), ErrorEnum.ALREADY_IN_USE);
    try {
      await FileUtil.copyLarge(path, MotionFileUtil.path(partialName(name)));
      onPlaced?.();
      checkNewSessions(await sessionsOfCopy(name), await sessionsOf(bins.filter((bin) => bin.name !== name)));
      await motionTransaction(async () => {
        await deleteMetaData(name);
        MotionFileUtil.rename(partialName(name), name);
      });
    } finally {
      MotionFileUtil.delete(partialName(name));
    }
    await reconcile();
  });
}

/** A file takes the place of the stored one of its name only if it goes on where that one ends: no recording is lost. */
async function continues({ name, numberOfSectors, hasHeader }: MotionBinEntity, path: string): Promise<boolean> {
  const end = (numberOfSectors + Number(hasHeader)) * BYTE_IN_SECTOR;
  if (FileUtil._size(path) <= end) return false;
  let offset = 0;
  for await (const chunk of createReadStream(path, { end: end - 1, highWaterMark: COMPARISON_CHUNK })) {
    if (!MotionFileUtil.read(name, offset, chunk.length).equals(chunk)) return false;
    offset += chunk.length;
  }
  return true;
}

async function sessionsOfCopy(name: string): Promise<MotionSessionDto[]> {
  const copy = partialName(name);
  const format = readBinFormat(copy);
  const extent = measure(copy);
  if (!format || !extent) return [];
  return detectSessions({ ...parseName(name), ...extent, format, filePath: MotionFileUtil.path(copy) });
}

/** Only what the list will show counts: nobody would find the rest again. */
function checkNewSessions(found: MotionSessionDto[], earlier: MotionSessionDto[]): void {
  const sessions = found.filter((session) => !isShort(session));
  const spanOf = ({ startDate, endDate }: MotionSessionDto) => `${startDate} ${endDate}`;
  const known = new Set(earlier.map(spanOf));
  Check.do(sessions.length > 0, ErrorEnum.NO_SESSIONS_FOUND);
  Check.do(!sessions.every((session) => known.has(spanOf(session))), ErrorEnum.SESSION_ALREADY_EXISTS);
}
