import type { NotificationRuleDto } from '../account/notification';
import type { ActivityChannelOrientations } from '../catalogue/device-type';
import type { ParameterDataEntry } from '../catalogue/parameter';
import type { ComType, DataPlan, NetworkStatus } from '../enumerations/airtime';
import type { DropOffKind, ForwardingStatus, ReleaseTimeMode } from '../enumerations/item';
import type { ScheduleDto } from '../schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '../schedules/virtual-fence';
import type { DeploymentDto } from './deployment';
import type { ItemDto } from './item';
import type { CollarLastDataDto, TrapLastDataDto } from './last-data';

/** What a device is built from and how it is set. */
export interface DeviceHardwareDto {
  deviceTypeId?: string;
  deviceTypeCustomerName?: string;
  deviceTypeActivityChannelOrientations?: ActivityChannelOrientations;
  pcbTypeId?: string;
  firmwareVersionId?: string;
  bootloaderVersionId?: string;
  parameterDataList?: ParameterDataEntry[];
  beaconFrequency?: number;
  updateTs?: string;
}

/** The whole record of cameras, configuration devices, data loggers and sensors; the other kinds add to it. */
export interface DeviceDto extends ItemDto, DeviceHardwareDto {}

/** The satellite or cellular link of a collar or trap, with its air-time contract. */
export interface AirtimeDto {
  comId?: string;
  comType?: ComType;
  blacklisted?: boolean;
  dataPlan?: DataPlan;
  networkStatus?: NetworkStatus;
  airtimeNetworkStatusChangeRequested?: NetworkStatus;
  airtimeOwnerEmails?: string[];
  airtimeOwnerNames?: string[];
}

export interface LongRangeDeviceDto extends DeviceDto, AirtimeDto {
  notifications?: NotificationRuleDto[];
}

export interface TrapDto extends LongRangeDeviceDto, TrapLastDataDto {}

export interface CollarDto extends LongRangeDeviceDto, CollarLastDataDto {
  colorRgbCode?: string;
  /** The customer's own name or number for the collar. */
  customerRefNo?: string;
  deployments?: DeploymentDto[];
  schedules?: ScheduleDto[];
  virtualFenceConstructionRules?: VirtualFenceConstructionRuleDto[];
  internalDropOffId?: number;
  externalDropOffId?: number;
  internalDropOffRadioFiringParameterData?: string;
  externalDropOffRadioFiringParameterData?: string;
  vhfBeaconTransmitterId?: number;
  cameraId?: number;
  /** The two implant numbers are taken from the parameter values on the way into the database and never come back. */
  vitId?: number;
  mitId?: number;
  /** Desktop only: the collar's local data is not uploaded by itself. */
  disableSync?: boolean;
  availableEventUploadCount?: number;
  movebankForwardingStatus?: ForwardingStatus;
  esriForwardingStatus?: ForwardingStatus;
}

export interface DropOffReleaseDto {
  radioFiring?: boolean;
  releaseTimeMode?: ReleaseTimeMode;
  releaseTime?: number;
}

export interface DropOffDto extends DeviceDto, DropOffReleaseDto {
  type?: DropOffKind;
  /** The collar that carries the drop-off; an update without it detaches the drop-off. */
  collarId?: number;
}

/** A device of any kind. It can be passed wherever one kind is expected, and the other way round. */
export interface DeviceItemDto extends CollarDto, TrapDto, DropOffDto {}
