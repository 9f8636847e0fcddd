import type { ParameterDto } from '../catalogue/parameter';
import type { DeviceDataType } from '../enumerations/connection';
import type { Vector3 } from '../geometry';

/** How much data of one type a device holds. */
export interface AvailableDataEntry {
  type: DeviceDataType;
  /** In `unit`; NaN or null for mortality events, which devices do not count. */
  amount: number | null;
  unit?: string;
  /** Bytes, where the unit is one of bytes. */
  rawAmount?: number;
  parameter?: ParameterDto;
  /** When the last download on this computer ended. */
  latestRead?: string;
  /** Milliseconds. */
  latestReadDuration?: number;
}

export interface ActiveDownload {
  deviceId: number;
  dataType: DeviceDataType;
}

export interface LiveMotionSample {
  xyz: Vector3;
  /** Milliseconds since 1970, by the shell's clock. */
  time: number;
}
