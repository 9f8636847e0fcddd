import type { MotionBinFormat, MotionDataType } from '../enumerations/motion';

/** A file in the motion folder. Times are milliseconds since 1970. */
export interface MotionBinDto {
  name: string;
  filePath: string;
  collarId: number;
  dataType: MotionDataType;
  format: MotionBinFormat;
  readTime: number;
  numberOfSectors: number;
  numberOfBlocks: number;
  latestSectorTime: number;
  firstTimestamp?: number;
  hasHeader?: boolean;
  isV2: boolean;
  exported?: boolean;
  /** Absent while the file waits for a scan. */
  scanTimestamp?: number;
  uploadTimestamp?: number;
  compressedSize?: number;
  isLocal?: boolean;
}

/** A motion file that the cloud shares with the user. */
export interface SharedMotionFileDto extends Partial<
  Pick<MotionBinDto, 'dataType' | 'firstTimestamp' | 'numberOfSectors' | 'latestSectorTime'>
> {
  name: string;
  collarId: number;
  /** Bytes. */
  size?: number;
  createdDateTime?: string;
  /** Added by the shell: a local file already covers this one. */
  isLocal?: boolean;
}

export interface DownloadUrlDto {
  downloadUrl: string;
}

/** One continuous recording inside a motion file. */
export interface MotionSessionDto {
  /** Absent until the session is stored. */
  id?: number;
  binFilePath: string;
  binFormat: MotionBinFormat;
  collarId: number;
  dataType: MotionDataType;
  startSector: number;
  /** Included. */
  endSector: number;
  startDate: string;
  /** The time of the last sector's first sample. */
  endDate: string;
  /** Samples in one second. */
  sampleRate: number;
  /** Full scale in g; acceleration only. */
  sensorRange?: number;
  isFullResolution?: boolean;
  isMagXShift?: boolean;
}

export interface MotionSessionFilter {
  collarIds?: number[];
  dataType?: MotionDataType;
}

export interface MotionCsvExportOptions {
  sessions: MotionSessionDto[];
  /** Both absent to export all data. */
  startDate?: string;
  endDate?: string;
  /** "Tab" stands for a tab character. */
  separator: string;
  split: 'single file' | 'daily' | 'monthly' | 'yearly';
  excelOptimized?: boolean;
  withTemperature?: boolean;
  doOnlyTemperature?: boolean;
}
