import { closeSync, openSync, readSync } from 'node:fs';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { CalibrationState } from '../calibration/calibration-state';
import { DataTypeEnum, ErrorEnum } from '../foundation/enums';
import { TimeUtil } from '../foundation/time.util';
import { toImportSession, type ImportSession } from './import-session';
import { firstSectorPosition } from './sector-layout';
import type { BinDescriptor, HeaderRecord } from './sector-records';

function calibrationSession(dataType: DataTypeEnum): MotionSessionDto {
  const isMag = dataType === DataTypeEnum.MAG;
  const session = isMag ? CalibrationState.result?.magSession : CalibrationState.result?.accSession;
  if (!session) throw isMag ? ErrorEnum.NO_MAG_DATA_SESSION : ErrorEnum.NO_ACC_DATA_SESSION;
  return session;
}

/** The one motion file that this thread has open, and the recording being read from it. */
export class ImportService {
  private static file?: { handle: number; firstSectorPosition: number };
  private static importSession?: ImportSession;

  static get session(): ImportSession {
    if (!ImportService.importSession) throw ErrorEnum.NO_IMPORT_DATA;
    return ImportService.importSession;
  }

  static get hasBinHeader(): boolean {
    return Boolean(ImportService.file?.firstSectorPosition);
  }

  /** Opens one of the two recordings of the current calibration. */
  static open(dataType: DataTypeEnum): void {
    ImportService.openRecording(calibrationSession(dataType));
  }

  static openSession(dataType: DataTypeEnum): void {
    ImportService.importSession = toImportSession(calibrationSession(dataType));
  }

  static openRecording(session: MotionSessionDto): void {
    ImportService.importSession = toImportSession(session);
    ImportService.openBin({ filePath: session.binFilePath, format: session.binFormat });
  }

  /** Leaves the import session as it is. */
  static openBin({ filePath, format }: Pick<BinDescriptor, 'filePath' | 'format'>): void {
    ImportService.close();
    ImportService.file = { handle: openSync(filePath, 'r'), firstSectorPosition: firstSectorPosition(format) };
  }

  static setSessionForSector(header: HeaderRecord, bin: BinDescriptor, doNotFlip = false): void {
    const date = TimeUtil.toIsoString(header.time);
    const bounds = { startSector: header.index, endSector: header.index, startDate: date, endDate: date };
    const session = toImportSession({ ...header, ...bounds, binFilePath: bin.filePath, collarId: bin.collarId });
    ImportService.importSession = { ...session, isFlip: session.isFlip && !doNotFlip };
  }

  static close(): void {
    const { file } = ImportService;
    ImportService.file = undefined;
    if (file) closeSync(file.handle);
  }

  /** Runs `work` on the open file and closes it, however the work ends. */
  static closeAfter<T>(work: () => T): T {
    try {
      return work();
    } finally {
      ImportService.close();
    }
  }

  /** Runs `work` on a recording without disturbing whatever else this thread is reading. */
  static withRecording<T>(session: MotionSessionDto, work: () => T): T {
    const { file, importSession } = ImportService;
    ImportService.file = undefined;
    try {
      ImportService.openRecording(session);
      return ImportService.closeAfter(work);
    } finally {
      ImportService.file = file;
      ImportService.importSession = importSession;
    }
  }

  /** `position` counts from the first sector. Bytes beyond the end of the file are 0. */
  static read(size: number, position = 0): Uint8Array {
    return ImportService.readInto(new Uint8Array(size), position);
  }

  static readInto(target: Uint8Array, position: number): Uint8Array {
    const { file } = ImportService;
    if (!file) throw ErrorEnum.NO_IMPORT_DATA;
    let filled = 0;
    // To the file system a position of -1 means "go on reading", which would answer some other sector.
    while (position >= 0 && filled < target.length) {
      const count = readSync(
        file.handle,
        target,
        filled,
        target.length - filled,
        file.firstSectorPosition + position + filled,
      );
      if (count === 0) break;
      filled += count;
    }
    return target.fill(0, filled);
  }
}
