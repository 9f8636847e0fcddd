import type { AnyEventDto } from '#common/records/events/any-event';
import type { ScheduleDto } from '#common/records/schedules/schedule';

/** "BLE" and "UHF" devices lie behind a stick, which is itself an "FTDI" device. "nBLE" is the own adapter. */
export type CommType = 'USB' | 'FTDI' | 'BLE' | 'UHF' | 'nBLE';

export type DriverMotionType = 'ACC' | 'MAG';
export type DriverRecordType =
  'GPS' | 'Activity' | 'Proximity' | 'MIT' | 'Separation' | 'VIT' | 'CollarLog' | 'Mortality';
export type DriverDataType = DriverMotionType | DriverRecordType;

/** One physical device as a transport sees it. */
export interface HardwareDevice {
  commType: CommType;
  /** For "nBLE" the device type identifier. */
  vendorID: number;
  /** For "nBLE" the device id. */
  productID: number;
  serialNumber?: string;
  productType?: string;
}

/** One device as the driver module names it. */
export interface DeviceContext {
  deviceID: number;
  category: [deviceClassIdentifier: number, deviceTypeIdentifier: number];
  commType?: CommType;
  /** The name of the product type. */
  type?: string;
}

/** Whom a call is for. A stick, or whichever device answers on the radio, is named by less than a whole context. */
export type DeviceTarget = Partial<DeviceContext>;

export interface DeviceReference {
  deviceContext: DeviceContext;
}

export interface ParameterRequest {
  /** For a user value 128 more than the factory's subsystem. */
  subsystem: number;
  parameter: number;
}

/** The bytes of one parameter, as read or as to be written. */
export interface TelemetryItem extends ParameterRequest {
  value: number[];
  /** The device has no usable value. */
  isInvalid?: boolean;
}

export interface DeviceTelemetry {
  factory: TelemetryItem[];
  user: TelemetryItem[];
}

/** What a terminal holds for a collar; factory and user items are mixed. */
export interface StoredParameters {
  parameter: TelemetryItem[];
}

export interface StoredCollar {
  collarID: number;
  isLegacy: boolean;
  /** Amounts in units of 512 bytes, by the driver's name of the data type. */
  storedData?: { type: string; value: number }[];
}

export interface StoredSchedule {
  schedule?: ScheduleDto;
}

/** An event as a device stores it. */
export type DeviceRecord = Omit<AnyEventDto, 'idDevice'>;

export interface Progress {
  start: number;
  current: number;
  end: number;
}

export interface DownloadProgress<Chunk> extends Progress {
  data: Chunk;
}

export interface DeviceStatus {
  deviceID?: number;
  /** On the radio: "MagnetRequired", "Connected" or "MagnetReapply". */
  status: string;
}

/** Thousandths. 32767 or -32768 on an axis marks a sample out of range. */
export interface MonitorSample {
  x: number;
  y: number;
  z: number;
}

export interface DownloadPacket {
  /** Base64. */
  command: string;
  packetSize: number;
  pageNumber: number;
  amount: number;
}

export interface PacketPlan {
  resumeIndex?: number;
  packets?: DownloadPacket[];
}
