/*
 * Builds the request frames for a device on the own Bluetooth adapter. The header is laid out
 * first; serialize adds two payload bytes and their CRC, while hello stays a bare header. The
 * answer to a read may come in several packets, and ackCommand turns the request that was sent
 * into the one for a further packet.
 */
import type { ScheduleType } from '#common/records/enumerations/schedule';
import {
  type BleCommand,
  type BleDevice,
  CRC_SIZE,
  FRAME_MARKER,
  HEADER,
  HEADER_SIZE,
  type NativeBleFrame,
  USER_SIDE,
} from './frame';

const HELLO = 0;
const READ = 1;
/**
 * The top bit of the config field selects the user's schedule: GPS gives 1 | 0x8000 = 0x8001, sent
 * as the bytes 01 80.
 */
const USER_SCHEDULE = 0x8000;
const CRC_POLYNOMIAL = 0x1021;

const SCHEDULE_TYPE_IDS: Partial<Record<ScheduleType, number>> = {
  GPS: 1,
  VHF: 2,
  COMMUNICATION: 4,
  PROXIMITY: 6,
  CAMERA: 7,
  VIRTUAL_FENCE: 10,
};

export class BleCommandHardware {
  static hello(device: BleDevice): Required<BleCommand> {
    return { device, buffer: BleCommandHardware.header(device, HELLO, 0), responseLength: HEADER_SIZE };
  }

  static readDeviceTelemetry(device: BleDevice, isUser: boolean): BleCommand {
    // Telemetry marks the user's side in the first payload byte, whereas a schedule marks it in
    // the config field.
    return { device, buffer: BleCommandHardware.serialize(device, READ, 0, [isUser ? USER_SIDE : 0, 0]) };
  }

  static readSchedule(device: BleDevice, type: ScheduleType, isUser: boolean): NativeBleFrame {
    const config = BleCommandHardware.getScheduleTypeId(type) | (isUser ? USER_SCHEDULE : 0);
    return BleCommandHardware.serialize(device, READ, config, [0, 0]);
  }

  static getScheduleTypeId(type: ScheduleType): number {
    const id = SCHEDULE_TYPE_IDS[type];
    if (id === undefined) throw `Unsupported schedule type for BLE: ${type}`;
    return id;
  }

  /** Asks for the packet with that index of the command's answer. */
  static ackCommand(command: NativeBleFrame, packetIndex: number, total: number): NativeBleFrame {
    // Buffer.from copies the bytes, so the original command stays unchanged and can serve for the
    // next packet.
    const frame = Buffer.from(command.subarray(0, HEADER_SIZE));
    frame[HEADER.payloadLength] = 0;
    frame[HEADER.packetIndex] = packetIndex;
    frame[HEADER.packetTotal] = total;
    return frame;
  }

  static serialize(device: BleDevice, command: number, config: number, payload: [number, number]): NativeBleFrame {
    const crc = Buffer.alloc(CRC_SIZE);
    crc.writeUInt16LE(BleCommandHardware.calculateCrc(payload));
    const frame = Buffer.concat([BleCommandHardware.header(device, command, config), Buffer.from(payload), crc]);
    // The length counts the payload without its CRC: 2 here, in a frame of 14 + 2 + 2 = 18 bytes.
    frame[HEADER.payloadLength] = payload.length;
    return frame;
  }

  /** CRC-16/XMODEM. */
  static calculateCrc(bytes: Iterable<number>): number {
    let crc = 0;
    for (const byte of bytes) {
      crc ^= byte << 8;
      // The test of the top bit still sees the value before the shift. The payload 80 00 ends at
      // 0x1B98, and 00 00 stays 0 because the start value is 0.
      for (let bit = 0; bit < 8; bit++) crc = ((crc << 1) & 0xffff) ^ (crc & 0x8000 ? CRC_POLYNOMIAL : 0);
    }
    return crc;
  }

  static header({ id, deviceTypeIdentifier }: BleDevice, command: number, config: number): NativeBleFrame {
    // The buffer starts zeroed, so payload length, packet index and packet total are 0 until a
    // caller fills them in.
    const header = Buffer.alloc(HEADER_SIZE);
    header[HEADER.startMarker] = FRAME_MARKER;
    header.writeUInt32LE(id, HEADER.deviceId);
    header.writeUInt16LE(deviceTypeIdentifier, HEADER.deviceType);
    header[HEADER.command] = command;
    header.writeUInt16LE(config, HEADER.config);
    header[HEADER.endMarker] = FRAME_MARKER;
    return header;
  }
}
