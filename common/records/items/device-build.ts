import type { BeltEdge, BeltShape, BeltThickness, ElasticBeltType, GrowingBeltType } from '../enumerations/production';

export interface BeltDto {
  /** The three lengths are in centimetres. */
  length?: number;
  minimalLength?: number;
  maximalLength?: number;
  /** In millimetres. */
  width?: number;
  shape?: BeltShape;
  color?: string;
  thickness?: BeltThickness;
  edge?: BeltEdge;
  cottonLayer?: number;
  paintedLabel?: string;
  protective?: boolean | string;
  reflectiveStripe?: boolean | string;
  punchingScrewSize?: number | string;
  punchingSpace?: number | string;
  labelPlate?: boolean | string;
  growingBeltType?: GrowingBeltType;
  elasticBeltType?: ElasticBeltType;
}

export interface DeviceBuildDto {
  uhfCommunication?: boolean;
  antenna?: string;
  /** In grams. */
  weight?: number;
  housingLabel?: string;
  belt?: BeltDto;
}

/** What the cloud may add to a device's record; the local database does not keep it. */
export interface DeviceProductionDto {
  idDevice?: number;
  currentBuild?: DeviceBuildDto;
  buildInProduction?: DeviceBuildDto;
  deviceMetaInformation?: { gpsPositionCount?: number };
}
