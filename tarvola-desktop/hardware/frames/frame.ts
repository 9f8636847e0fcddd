import type { DeviceIdentity } from '../device-identity';

/** A header, then a payload and its CRC if there is one. Fields of several bytes are little-endian. */
export type NativeBleFrame = Uint8Array;

export type BleDevice = Pick<DeviceIdentity, 'id' | 'deviceTypeIdentifier'>;

export interface BleCommand {
  device: BleDevice;
  buffer: NativeBleFrame;
  /** For a command that is answered by a single frame. */
  responseLength?: number;
}

export const FRAME_MARKER = 0xdc;
export const HEADER_SIZE = 14;
export const CRC_SIZE = 2;

/** Where each field of the header begins. */
export const HEADER = {
  startMarker: 0,
  payloadLength: 1,
  deviceId: 2,
  deviceType: 6,
  command: 8,
  config: 9,
  packetIndex: 11,
  packetTotal: 12,
  endMarker: 13,
} as const;

/** Marks the user's side in a telemetry request and in the subsystem numbers of its answer. */
export const USER_SIDE = 0x80;
