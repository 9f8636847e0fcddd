import type {
  ActivityModeCode,
  DataUploadSource,
  ExtendedMessageType,
  LogType,
  MortalityEventStatus,
  OriginCode,
} from '../enumerations/event';

/** What every event has. Times are ISO-8601 texts. A query that names its columns answers only those. */
export interface EventDto {
  /** The cloud's number of the event. A record that has this key at all came from the cloud. */
  idData?: number;
  idDevice: number;
  idSensor?: number;
  rawMessageId?: number;
  acquisitionTime?: string;
  /** When the service centre received the event; for an event read from a device, when it was read. */
  scts?: string;
  /** When the cloud stored the event, to the microsecond. */
  insertTs?: string;
  originCode?: OriginCode;
  dataUploadSource?: DataUploadSource;
  extendedMessageType?: ExtendedMessageType;
  /** Desktop only: false while a local event waits for its upload. */
  isSynced?: boolean;
  /** Desktop only: when the event was read from the device. */
  downloadTs?: string;
}

export interface ActivityDto extends EventDto {
  activity1?: number;
  activity2?: number;
  activity3?: number;
  activityModeCode?: ActivityModeCode;
  activityModeDt?: number;
  temperature?: number;
}

export interface CollarLogDto extends EventDto {
  logType?: LogType;
  value?: number;
}

export interface MortalityDto extends EventDto {
  status?: MortalityEventStatus;
}

export interface MortalityImplantDto extends EventDto {
  /** 0 means mortality. */
  heartRate?: number;
  temperature?: number;
  reserved?: number;
  /** What a device reports in place of `heartRate`. */
  alive?: boolean;
  /** What a device reports in place of `reserved`. */
  activity?: number;
}

export interface ProximityDto extends EventDto {
  rssi?: number;
  alive?: boolean;
}

export interface SeparationDto extends EventDto {
  received?: boolean;
  alive?: boolean;
}

export interface TrapEventDto extends EventDto {
  sequenceNumber?: number;
  triggered?: boolean;
  /** Seconds. */
  timeSinceTrigger?: number;
  /** Seconds of standby. */
  remainingLifetime?: number;
}

export interface VaginalImplantDto extends EventDto {
  activityLevel?: number;
  temperature?: number;
  expelled?: boolean;
  /** What a device reports in place of `activityLevel`. */
  activity?: number;
}

export interface VirtualFenceEventDto extends EventDto {
  /** True within the fence. */
  vfEntered?: boolean;
  latitude?: number;
  longitude?: number;
}
