import { appendFile } from 'node:fs/promises';
import { ErrorEnum } from '#common/error.enum';
import type { MotionDataType } from '#common/records/enumerations/motion';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { UtilHardware } from '#desktop/device-facts/util.hardware';
import { FileUtil } from '#desktop/support/file.util';
import { firstSectorPosition } from '../library/sectors/sector-layout';
import { CsvImportMotionHardware } from './csv-import/csv-import-motion.hardware';
import { afterRead, fromType, prepareRead, readVariables, toType } from './device-read';
import { getName, isPartialName, parseName } from './files/file-name';
import { MotionFileUtil } from './files/motion-file.util';
import { BYTE_IN_SECTOR } from './files/sectors';
import { rebuild, scan } from './scan';
import { heldFiles, whileInPlace } from './store-access';
import { compareBin } from './transfer/compare-bin';
import { importBin } from './transfer/file-import';

const SECTORS_PER_EXPORT_SLICE = 100_000;

/** The motion file store: the files of the motion folder, and the rows that are kept in step with them. */
export class MotionHardware {
  static readonly scan = scan;
  static readonly rebuild = rebuild;
  static readonly compareBin = compareBin;

  static readonly isType = UtilHardware.isMotionData;
  static readonly fromType = fromType;
  static readonly toType = toType;
  static readonly prepareRead = prepareRead;
  static readonly readVariables = readVariables;
  static readonly afterRead = afterRead;

  /** Set to stop a running `exportSessions`. */
  static binExportCancel = false;

  /** Deletes what imports and downloads left half-way when the application ended. To be called before any begins. */
  static removeLeftovers(): void {
    if (!MotionFileUtil.access()) return;
    for (const name of MotionFileUtil.getFileNamesInDir().filter(isPartialName)) MotionFileUtil.delete(name);
  }

  /** Gives the file back to the scans. Every request that has called `prepareRead` ends with this, however it ends. */
  static endRead(dataType: MotionDataType, collarId: number): void {
    heldFiles.release(dataType, collarId);
  }

  /** `onPlaced` is called once the file has been copied into the motion folder. */
  static importFile(path: string, onPlaced?: () => void): Promise<void> {
    return /\.csv$/i.test(path) ? CsvImportMotionHardware.do(path, onPlaced) : importBin(path, onPlaced);
  }

  static getExportName([{ binFilePath }]: readonly MotionSessionDto[]): string {
    return getName({ ...parseName(FileUtil.nameFromPath(binFilePath)), readTime: Date.now() }, true);
  }

  /** Copies all sectors from the first session to the last. The sessions are of one file and in its order. */
  static async exportSessions(
    sessions: readonly MotionSessionDto[],
    path: string,
    onProgress: (sector: number, lastSector: number) => void,
  ): Promise<void> {
    MotionHardware.binExportCancel = false;
    const [session] = sessions;
    const { endSector } = sessions[sessions.length - 1];
    const headerSize = firstSectorPosition(session.binFormat);
    const copy = async (offset: number, size: number) =>
      appendFile(path, await whileInPlace(session, ({ binFilePath }) => FileUtil._read(binFilePath, offset, size)));

    await copy(0, headerSize);
    for (let first = session.startSector; first <= endSector; first += SECTORS_PER_EXPORT_SLICE) {
      if (MotionHardware.binExportCancel) throw ErrorEnum.CANCEL;
      const last = Math.min(first + SECTORS_PER_EXPORT_SLICE - 1, endSector);
      await copy(headerSize + first * BYTE_IN_SECTOR, (last - first + 1) * BYTE_IN_SECTOR);
      onProgress(last, endSector);
    }
  }
}
