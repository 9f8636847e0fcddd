/*
 * Optional last-known values that the animal, collar and trap records mix in, built on two
 * unexported bases for reception and position statistics. The animal nests a whole position,
 * whereas the collar spreads a few of its values over flat fields and the trap carries none.
 */
import type { LastReceptionDataEventType, MortalityStatus } from '../enumerations/event';
import type { PositionDto } from '../events/position';

interface LastReception {
  lastReception?: string;
  lastReceptionDataEventType?: LastReceptionDataEventType;
}

interface PositionStatistics {
  /** Metres. */
  distanceLastPosition?: number;
  positionCount?: number;
}

export interface AnimalLastDataDto extends LastReception, PositionStatistics {
  lastPosition?: PositionDto;
}

export interface CollarLastDataDto extends LastReception, PositionStatistics {
  lastPositionAcquisitionTime?: string;
  lastPositionLatitude?: number;
  lastPositionLongitude?: number;
  lastPositionBackupVoltage?: number;
  lastPositionMainVoltage?: number;
  lastPositionMortalityStatus?: MortalityStatus;
}

export interface TrapLastDataDto extends LastReception {
  lastEventTriggered?: boolean;
  trapEventCount?: number;
}
