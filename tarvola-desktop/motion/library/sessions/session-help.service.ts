import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { ImportConfig } from '../config/import.config';
import { ErrorEnum, ThreadTypeEnum } from '../foundation/enums';
import { TimeUtil } from '../foundation/time.util';
import { ImportService } from '../sectors/import.service';
import { SectorImportService } from '../sectors/sector-import.service';
import { samplesPerSector, SECTOR_IN_BLOCK } from '../sectors/sector-layout';
import {
  type BinDescriptor,
  ERASED,
  type HeaderRecord,
  type RecordingProperties,
  type SectorPoint,
} from '../sectors/sector-records';
import type { SessionJob } from '../thread/job-records';

/** Fewer sectors than this are not worth a second worker. */
const MIN_SECTORS_TO_SPLIT = 1000;

/** The pause between the end of `a`'s last sector and the start of `b`. */
function gap(a: MotionSessionDto, b: MotionSessionDto): number {
  return TimeUtil._duration(a.endDate, b.startDate) - SessionHelpService.deltaT(a);
}

/** A medium pause is bridged inside a long recording, but a short session that stands apart stays alone. */
function belongsToNext(sessions: MotionSessionDto[], index: number): boolean {
  const { isSmall, isSmallGap, isBigGap, sameProperties } = SessionHelpService;
  const [a, b] = [sessions[index], sessions[index + 1]];
  // Two searches have found the same recording.
  if (a.endSector === b.startSector) return true;
  if (!sameProperties(a, b)) return false;
  if (isSmallGap(a, b)) return true;
  if (isBigGap(a, b) || (isSmall(a) && isSmall(b))) return false;
  if (isSmall(a)) return index > 0 && !isBigGap(sessions[index - 1], a);
  if (isSmall(b)) return index + 2 < sessions.length && !isBigGap(b, sessions[index + 2]);
  return true;
}

/** Lost sectors may lie between them, and such as were recorded between them, but none that holds something else. */
function isNextTo(a: MotionSessionDto, b: MotionSessionDto): boolean {
  const amount = b.startSector - a.endSector - 1;
  if (amount <= 0) return true;
  const between = ImportService.withRecording(a, () => SectorImportService.times(a.endSector + 1, amount));
  const [start, end] = [a.endDate, b.startDate].map(TimeUtil.fromString);
  return between.every((time) => time === ERASED || (time && time > start && time < end));
}

export class SessionHelpService {
  /** The session from its first and last sector; a single sector is none. */
  static fromImport(bin: BinDescriptor, start: HeaderRecord, end: SectorPoint): MotionSessionDto | undefined {
    if (start.index === end.index) return undefined;
    const { dataType, binFormat, sampleRate, sensorRange, isFullResolution, isMagXShift } = start;
    if (dataType !== bin.dataType) throw `${ErrorEnum.INVALID_DATATYPE}: ${dataType} is not ${bin.dataType}`;
    if (binFormat !== bin.format) throw `${ErrorEnum.INVALID_DEVICETYPE}: ${binFormat} is not ${bin.format}`;
    return {
      binFilePath: bin.filePath,
      collarId: bin.collarId,
      dataType,
      binFormat,
      startSector: start.index,
      endSector: end.index,
      startDate: TimeUtil.toIsoString(start.time),
      endDate: TimeUtil.toIsoString(end.time),
      sampleRate,
      sensorRange,
      isFullResolution,
      isMagXShift,
    };
  }

  /**
   * Jobs over the ranges from `startSector` to the file's last sector. Each also searches the sector before its range:
   * a recording of which a range holds only one sector would not be found there.
   */
  static splitData(bin: BinDescriptor, threads: number, startSector = 0, sessionGap?: number): SessionJob[] {
    const last = bin.numberOfSectors - 1;
    const remaining = bin.numberOfSectors - startSector;
    const count = remaining < MIN_SECTORS_TO_SPLIT ? 1 : Math.max(1, threads);
    const size = Math.round(remaining / count);
    const jobs: SessionJob[] = [];
    for (let start = startSector; ; start += size) {
      const isLast = size <= 0 || jobs.length >= count - 1 || start + size > last;
      const endSector = isLast ? last : start + size - 1;
      jobs.push({ type: ThreadTypeEnum.SESSION, bin, startSector: Math.max(0, start - 1), endSector, sessionGap });
      if (isLast) return jobs;
    }
  }

  /** How long one sector lasts. */
  static deltaT({ isFullResolution, sampleRate }: RecordingProperties): number {
    return (samplesPerSector(isFullResolution) / sampleRate) * 1000;
  }

  /** The pause that ends even a long session. */
  static bigGap(recording: RecordingProperties): number {
    const { doSectorGap, sectorGap, bigGap } = ImportConfig.sessionQualifier;
    return doSectorGap ? SECTOR_IN_BLOCK * sectorGap * SessionHelpService.deltaT(recording) : bigGap;
  }

  static isSmall({ startDate, endDate }: MotionSessionDto): boolean {
    return TimeUtil._duration(startDate, endDate) < ImportConfig.sessionQualifier.bigQualifier;
  }

  static isSmallGap(a: MotionSessionDto, b: MotionSessionDto): boolean {
    return gap(a, b) <= ImportConfig.sessionQualifier.smallGap;
  }

  static isBigGap(a: MotionSessionDto, b: MotionSessionDto): boolean {
    return gap(a, b) >= SessionHelpService.bigGap(a);
  }

  /** Whether `b` can continue `a`. A stored session may hold null or false where a new one holds nothing. */
  static sameProperties(a: MotionSessionDto, b: MotionSessionDto): boolean {
    return (
      Boolean(a.isFullResolution) === Boolean(b.isFullResolution) &&
      Boolean(a.isMagXShift) === Boolean(b.isMagXShift) &&
      a.sampleRate === b.sampleRate &&
      (a.sensorRange ?? 0) === (b.sensorRange ?? 0) &&
      b.startDate > a.endDate
    );
  }

  /** Merges neighbours that belong together. The earlier one grows in place and so keeps its id. */
  static fuse(lists: MotionSessionDto[][]): MotionSessionDto[] {
    const sessions = lists.flat();
    let index = 0;
    while (index < sessions.length - 1) {
      if (!belongsToNext(sessions, index) || !isNextTo(sessions[index], sessions[index + 1])) {
        index++;
        continue;
      }
      const [{ endDate, endSector }] = sessions.splice(index + 1, 1);
      Object.assign(sessions[index], { endDate, endSector });
      // The grown session may no longer be short, which can change the verdict on the pair before it.
      index = Math.max(0, index - 1);
    }
    return sessions;
  }
}
