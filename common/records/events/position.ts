import type { FixType, LightCondition, MortalityStatus } from '../enumerations/event';
import type { EventDto } from './event';

export const SATELLITE_CHANNELS = ['01', '02', '03', '04', '05', '06', '07', '08', '09', '10', '11', '12'] as const;

/** `ch01SatId`, `ch01SatCnr` … `ch12SatCnr`: the satellite and its carrier-to-noise ratio on each receiver channel. */
export type SatelliteChannelField = `ch${(typeof SATELLITE_CHANNELS)[number]}Sat${'Id' | 'Cnr'}`;

export interface PositionDto extends EventDto, Partial<Record<SatelliteChannelField, number>> {
  ecefX?: number;
  ecefY?: number;
  ecefZ?: number;
  latitude?: number;
  longitude?: number;
  altitude?: number;
  dop?: number;
  fixType?: FixType;
  positionError?: number;
  mortalityStatus?: MortalityStatus;
  activity?: number;
  mainVoltage?: number;
  backupVoltage?: number;
  temperature?: number;
  lightCondition?: LightCondition;
  utmEasting?: number;
  utmNorthing?: number;
  utmZone?: number;
  utmLetter?: string;
  isValid?: boolean;
  satCount?: number;
}

/** A position that is known to have a time and coordinates. */
export interface FixDto extends PositionDto {
  acquisitionTime: string;
  latitude: number;
  longitude: number;
}

/** The positions of one animal or collar on the map. */
export interface MapPositionsDto {
  id: number;
  name?: string;
  color?: string;
  positions: PositionDto[];
}

export interface PositionSummaryDto {
  count: number;
  startDate?: string;
  endDate?: string;
  minLat?: number;
  maxLat?: number;
  minLon?: number;
  maxLon?: number;
}
