import type { MotionBinDto } from '#common/records/motion/motion-file';
import type { XYZ } from '../foundation/types';
import type { SectorType } from './sector-layout';

/** What the library reads of a stored file's row. */
export type BinDescriptor = Pick<MotionBinDto, 'filePath' | 'format' | 'dataType' | 'collarId' | 'numberOfSectors'>;

/** The time of an erased sector, as opposed to a sector without a time. */
export const ERASED = 'erased';
export type SectorTime = number | typeof ERASED | undefined;

export interface SectorPoint {
  index: number;
  /** Motion time of the sector's first sample. */
  time: number;
}

/** The first three sample bytes are all 0xFF, or all 0. */
export interface StartMarkers {
  isFFStart: boolean;
  is0Start: boolean;
}

export interface RecordingProperties extends SectorType {
  sampleRate: number;
  sensorRange?: number;
  isFullResolution?: boolean;
}

export interface HeaderRecord extends SectorPoint, RecordingProperties, Partial<StartMarkers> {
  lastResetTime?: number;
  temperature?: number;
  firmware?: number;
}

/** The undecoded header bytes that stay the same throughout a session. */
export interface HeaderCodes {
  _rate: number;
  _type: number;
  _resolution: number;
}

export interface CompactHeader extends SectorPoint, HeaderCodes, StartMarkers {}

export interface SectorRecord extends SectorPoint {
  data: XYZ;
  /** Only a temperature in a collar's sector; the other formats keep something else in that byte. */
  temperature: number;
}

export interface ListedSector extends Omit<SectorRecord, 'data'> {
  /** Where its samples lie in the lists of the run; `end` is the first that is not its own. */
  start: number;
  end: number;
  /** Milliseconds between the samples. */
  dt: number;
}

/** Consecutive sectors whose samples lie side by side in one list for each axis. */
export interface SectorRun {
  sectors: ListedSector[];
  data: XYZ;
}

export type SingleSample = [time: number, x: number, y: number, z: number, temperature: number];
