// What the stand-in driver module and the simulated devices say to each other. A frame is the length of its body in
// four bytes, then the serialised request or reply.
import { deserialize, serialize } from 'node:v8';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import type {
  DeviceContext,
  DeviceRecord,
  DeviceTelemetry,
  DriverDataType,
  MonitorSample,
  StoredCollar,
  TelemetryItem,
} from '#desktop/hardwareInterop/contract/records';

export const HEADER_BYTES = 4;
export const SECTORS_PER_BLOCK = 64;
export const BLOCK_BYTES = 512 * SECTORS_PER_BLOCK;

export const PRODUCT_IDS = {
  OrbethCollar: 0xc050,
  Bluetooth_Stick: 0xc020,
  RF_Remote_Stick: 0xc000,
  Handheld_Terminal: 0xc011,
  Release_Transmitter: 0xc012,
  Programming_Adapter: 0xc030,
};

/** All that a device with nothing but its bootloader understands. */
export interface BootloaderCommands {
  identify(): DeviceContext;
  readTelemetry(): DeviceTelemetry;
  writeFirmware(offset: number, bytes: Uint8Array): void;
  startFirmware(): void;
}

export interface SettingCommands {
  writeParameters(items: TelemetryItem[]): void;
  resetUserParameters(): void;
  readSchedule(type: ScheduleType, isUser: boolean): ScheduleDto | undefined;
  writeSchedule(schedule: ScheduleDto): void;
  clearSchedule(type: ScheduleType, isUser: boolean): void;
  readFence(): VirtualFenceConstructionRuleDto[];
  writeFence(rules: VirtualFenceConstructionRuleDto[]): void;
}

/** With a collar id a terminal answers from what it holds for that collar. */
export interface DataCommands {
  /** Records, or blocks of a motion recording. */
  count(type: DriverDataType, collarId?: number): number;
  readRecords(type: DriverDataType, first: number, count: number, collarId?: number): DeviceRecord[];
  readSectors(type: DriverDataType, first: number, count: number): Uint8Array;
  /** Not answered with a frame, but with the request's own frame, a status byte and the bare bytes. */
  streamBlocks(type: DriverDataType, first: number, count: number): Uint8Array;
  readSensor(type: DriverDataType): MonitorSample[];
  erase(type: DriverDataType | null, collarId?: number): void;
}

export interface TerminalCommands {
  listCollars(): StoredCollar[];
  storeCollar(collarId: number, isStored: boolean): void;
  listDropOffs(): number[];
  storeDropOff(dropOffId: number, isStored: boolean): void;
  storeRecords(collarId: number, type: DriverDataType, records: DeviceRecord[]): void;
  readStoredTelemetry(collarId: number): TelemetryItem[];
  clearStoredTelemetry(collarId: number): void;
  readStoredCommand(collarId: number): TelemetryItem[];
  writeStoredCommand(collarId: number, items: TelemetryItem[], append: boolean): void;
  readStoredSchedule(collarId: number, type: ScheduleType): ScheduleDto | undefined;
  writeStoredSchedule(collarId: number, schedule: ScheduleDto): void;
  clearStoredSchedules(collarId: number, type: ScheduleType | null): void;
}

export interface StickCommands {
  listInRange(): DeviceContext[];
}

export type Commands = BootloaderCommands & SettingCommands & DataCommands & TerminalCommands & StickCommands;

export interface Request {
  command: keyof Commands;
  args: unknown[];
  /** A stick passes the request on to the device with this id. */
  to?: number;
}

export type Refusal =
  | 'absent'
  | 'stickGone'
  | 'busy'
  | 'noBootloader'
  | 'handshake'
  | 'refused'
  | 'notSupported'
  | 'invalid'
  | 'unreadable'
  | 'badFirmware';

export interface Reply<Value = unknown> {
  value: Value;
  refusal?: Refusal;
}

export function toFrame(message: Request | Reply): Buffer {
  const body = serialize(message);
  const header = Buffer.alloc(HEADER_BYTES);
  header.writeUInt32LE(body.length);
  return Buffer.concat([header, body]);
}

export const bodyLength = (header: Buffer) => header.readUInt32LE();
export const fromBody = <Message>(body: Buffer): Message => deserialize(body);
