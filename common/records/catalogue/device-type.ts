import type { ComType } from '../enumerations/airtime';
import type { DeviceClassWithOwnIdPool } from '../enumerations/catalogue';
import type { ActivityChannel } from '../enumerations/event';
import type { CameraScheduleRuleType } from '../enumerations/schedule';
import type { CatalogueEntryDto } from './catalogue-entry';
import type { ParameterConfigDto } from './parameter';

export type DeviceClassDto = CatalogueEntryDto;

/** Which activity channel carries each axis. */
export interface ActivityChannelOrientations {
  x?: ActivityChannel;
  y?: ActivityChannel;
  z?: ActivityChannel;
}

export interface DeviceTypeDto extends CatalogueEntryDto {
  deviceClassId?: string;
  deviceClassWithOwnIdPool?: DeviceClassWithOwnIdPool;
  customerName?: string;
  comType?: ComType;
  /** The links over which the type can be configured: "USB", "BLUETOOTH", "UHF" … */
  configurationOptions?: string[];
  availableParameters?: ParameterConfigDto[];
  /** The name under which some answers of the cloud carry `availableParameters`. */
  deviceTypeParameterConfigs?: ParameterConfigDto[];
  activityChannelOrientations?: ActivityChannelOrientations;
  articleNumbers?: string[];
  /** Camera types only. An absent bound leaves that side of the range open. */
  minCameraId?: number;
  maxCameraId?: number;
  cameraFormats?: CameraFormatDto[];
}

export interface CameraTypeDto extends DeviceTypeDto {
  cameraFormats: CameraFormatDto[];
}

export interface CameraFormatDto {
  formatId: number;
  cameraScheduleRuleType: CameraScheduleRuleType;
  information: string;
  currentPhaseOne?: number;
  currentPhaseTwoHQ?: number;
  currentPhaseTwoMQ?: number;
  currentPhaseTwoLQ?: number;
  dataRateHQ?: number;
  dataRateMQ?: number;
  dataRateLQ?: number;
  dataStorage?: number;
}

/** The four numbers that a board reports about itself. */
export interface PcbIdentity {
  deviceClassIdentifier: number;
  deviceTypeIdentifier: number;
  major: number;
  minor: number;
}

export interface PcbTypeDto extends PcbIdentity {
  id: string;
  rfId?: string;
  comment?: string;
  possibleDeviceTypeIds?: string[];
  isDeleted?: boolean;
}
