import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { ImportConfig } from '../config/import.config';
import { BinFormatEnum, DataTypeEnum } from '../foundation/enums';
import { TimeUtil } from '../foundation/time.util';
import { samplesPerSector } from './sector-layout';
import type { RecordingProperties } from './sector-records';

/** What it takes to decode the sectors of one recording and to search among them. */
export interface ImportSession extends RecordingProperties {
  binFilePath: string;
  collarId: number;
  startSector: number;
  endSector: number;
  startTime: number;
  endTime: number;
  isMag: boolean;
  isCollar: boolean;
  /** g or gauss for one count. */
  dataFactor: number;
  dataAmountInSector: number;
  /** The decoders exchange x and y. */
  isFlip: boolean;
}

/** A range that the recording does not state, or states with an unknown code, converts like the default one. */
export function dataFactor({ dataType, sensorRange, isFullResolution }: RecordingProperties): number {
  if (dataType === DataTypeEnum.MAG) return isFullResolution ? 0.0015 : 0.3825;
  // The sensor's widest range is nominal: its counts are 1.5 times as large as 16 g would make them.
  return (sensorRange === 16 ? 24 : Math.round(sensorRange ?? ImportConfig.defaultSensorRange)) / 128;
}

export function isFlipped({ dataType, binFormat }: RecordingProperties): boolean {
  return dataType === DataTypeEnum.ACC && binFormat !== BinFormatEnum.MOTION && ImportConfig.doFlipAxis;
}

export function toImportSession(session: MotionSessionDto): ImportSession {
  return {
    ...session,
    startTime: TimeUtil.fromString(session.startDate),
    endTime: TimeUtil.fromString(session.endDate),
    isMag: session.dataType === DataTypeEnum.MAG,
    isCollar: session.binFormat !== BinFormatEnum.MOTION,
    dataFactor: dataFactor(session),
    dataAmountInSector: samplesPerSector(session.isFullResolution),
    isFlip: isFlipped(session),
  };
}
