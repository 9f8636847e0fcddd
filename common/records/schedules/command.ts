import type { ParameterConfigDto, ParameterDataEntry } from '../catalogue/parameter';
import type { DeviceClassWithOwnIdPool } from '../enumerations/catalogue';
import type { CommandState, DeviceCommandType, DeviceResponse } from '../enumerations/command';
import type { OriginCode } from '../enumerations/event';
import type { ScheduleType } from '../enumerations/schedule';
import type { PageRequest } from '../paging';
import type { ScheduleDto } from './schedule';
import type { VirtualFenceConstructionRuleDto } from './virtual-fence';

export interface DeviceCommandDto {
  deviceCommandType: DeviceCommandType;
  /** The drop-off's number as decimal text. */
  data: string;
}

/** One remote command for one device. What stays as it is, is absent. */
export interface CustomerNewRemoteCommandDto {
  deviceClassWithOwnIdPool: DeviceClassWithOwnIdPool;
  idDevice: number;
  schedules?: ScheduleDto[];
  parameterDataList?: ParameterDataEntry[];
  /** An empty list removes the fence. */
  virtualFenceConstructionRules?: VirtualFenceConstructionRuleDto[];
  deviceCommand?: DeviceCommandDto;
}

/** What was read from or written to a device at the desk, reported to the cloud as a finished command. */
export interface OfflineCommandDto extends CustomerNewRemoteCommandDto {
  commandState: CommandState;
  readoutCommand?: boolean;
  originCode?: OriginCode;
  sendToDeviceTime?: string;
  receivedResponseTime?: string;
}

/** A command as the cloud keeps it. Its times are UTC, with or without the closing "Z". */
export interface CustomerCommandDto extends OfflineCommandDto {
  idCommand: number;
  insertTs?: string;
  creator?: string;
  createdBy?: number;
  remoteSendAttempts?: number;
  remoteLastSendAttempt?: string;
  deviceResponses?: DeviceResponse[];
}

export interface CommandRequestDto extends PageRequest {
  deviceIds: number[];
  deviceClassWithOwnIdPool?: DeviceClassWithOwnIdPool;
  commandStateFilter?: CommandState[];
}

/** For each schedule type, those of the requested collars that accept it. */
export type RemoteSchedulesDto = Partial<Record<ScheduleType, number[]>>;

/** For each device command, those of the requested collars that accept it. */
export type RemoteDeviceCommandsDto = Partial<Record<DeviceCommandType, number[]>>;

export interface RemoteParameterDto extends ParameterConfigDto {
  availableForDevices: number[];
}
