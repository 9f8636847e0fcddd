import type { CoordinateDto } from '../geometry';
import type { DeploymentDto } from '../items/deployment';
import type { DrCalibrationDto } from './calibration';
import type { MotionSessionDto } from './motion-file';

/** An acceleration session and a magnetic-field session of one collar that overlap in time. */
export interface DrSessionDto {
  collarId: number;
  accSession: MotionSessionDto;
  magSession: MotionSessionDto;
  deployment?: DeploymentDto;
  numberOfPositions: number;
  /** The times of the first and the last fix inside the overlap. */
  startDate: string;
  endDate: string;
  calibrations: DrCalibrationDto[];
}

export type DrStage = 'ready' | 'calibrating' | 'refining' | 'deadReckoning';

export interface DrStatusDto {
  stage: DrStage;
  session?: DrSessionDto;
  calibrationId?: number;
  error?: string;
}

export interface DrPositionDto extends CoordinateDto {
  acquisitionTime: string;
}

/** The estimated path between two consecutive fixes. */
export interface DrPathDto {
  calibrationId: number;
  startPosition: DrPositionDto;
  endPosition: DrPositionDto;
  /** Little-endian 64-bit floats: latitude, longitude and time of each point, then eight statistics where asked for. */
  coordinates: Uint8Array;
}

export interface DrResolution {
  /** Milliseconds. */
  time: number;
  /** Metres. */
  distance: number;
}

export interface DrCsvExportRequest {
  session: DrSessionDto;
  columns: { headerName: string; fieldName: string }[];
  /** "Tab" stands for a tab character. */
  separator: string;
  resolution: DrResolution;
  /** Both absent to export the whole session. */
  startDate?: string;
  endDate?: string;
}
