// The contract with the device driver module. Records cross it as JSON text and bytes as base64 text.
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { DriverEvent } from './driver-result';
import type { DriverDataType, HardwareDevice } from './records';

/**
 * The module may answer at once or through a promise. Awaiting handles both, so a caller that
 * awaits needs no check, while one that reads the value directly may hold a promise.
 */
type Awaitable<Value> = Value | Promise<Value>;
/**
 * Either the record or its JSON text. The shell's callbacks pass it through JSONConvert.identity
 * before a transport sees it, so an implementation must not read fields from it directly.
 */
type Device = HardwareDevice | string;

/** Takes the call's token, and answers a `DriverResult`. */
type Operation<Arguments extends unknown[] = []> = (token: string, ...args: Arguments) => Awaitable<string>;

/** The shell's callbacks; they are the module's only way to a device. */
export interface Imports {
  /**
   * The shell's callback is asynchronous and rejects when no transport serves the commType, so
   * false is not the sole sign of a failure.
   */
  OpenDevice(device: Device): Awaitable<boolean>;
  /**
   * Not awaitable, unlike opening: the module gets the boolean itself, so a transport has to close
   * without making it wait.
   */
  CloseDevice(device: Device): boolean;
  SendData(device: Device, data: string): Awaitable<number>;
  /**
   * Answers base64 text. For a device that is not open the shell's callback rejects, so the module
   * can tell this from a read that brought nothing.
   */
  ReceiveData(device: Device, count: number, timeout: number): Awaitable<string>;
  GetConnectedDevices(): Awaitable<string>;
  LogEvent(text: string): void;
  NotifyEvent(event: DriverEvent | string): void;
  BLENativeCanRetry(serialNumber: string): boolean;
  GetFoundBleDevices(): string;
  /**
   * Null tells that no connection came about; otherwise the answer is the device's JSON text.
   */
  ConnectBleDevice(collarId: number | string): Awaitable<string | null>;
  DisconnectBleDevice(collarId: number | string): void;
}

/**
 * The group and function names here are also the lookup keys of linkAssembly. If a name differs
 * from the module's, nothing fails on linking; the default in Assembly stays in place and answers.
 */
export interface DriverExports {
  DataExports: {
    DataContent: Operation;
    DownloadData: Operation<[type: DriverDataType, asRecords: boolean]>;
    ReadData: Operation<[type: DriverDataType, start: number, count: number, asRecords: boolean]>;
    CalculateDownloadPackets: Operation<[startBlock: number, type: DriverDataType]>;
    DeleteAllCollarData: Operation;
  };
  DevicesExport: {
    /** 0 lists the transports' records, 1 the identified devices. */
    DeviceList: Operation<[depth: 0 | 1]>;
    GetBLEDeviceList: Operation;
    ListenHelloPackets: Operation;
    OpenCommunication: Operation;
    CloseCommunication: Operation;
    SubscribeTopic(topic: string, unsubscribe: boolean): void;
    IdentifyProduct(vendorId: number, productId: number): Awaitable<string>;
  };
  FunctionExports: {
    DataMonitor: Operation<[type: DriverDataType]>;
  };
  FirmwareExports: {
    FlashFirmware: Operation<[firmware: string]>;
  };
  ParameterExports: {
    ReadParameter: Operation<[request: string]>;
    ReadDeviceTelemetry: Operation;
    ReadTelemetry: Operation<[isFactory: boolean]>;
    WriteParameter: Operation<[items: string, validateWritten: boolean]>;
    ResetUserParameter: Operation;
  };
  ScheduleExports: {
    ReadSchedule: Operation<[type: ScheduleType, isUser: boolean]>;
    ClearSchedule: Operation<[type: ScheduleType, isUser: boolean]>;
    WriteSchedule: Operation<[schedule: string]>;
    ReadVFPolygon: Operation;
    WriteVFPolygon: Operation<[rules: string]>;
    ClearVFPolygonSchedule: Operation;
  };
  TerminalExports: {
    GetStoredCollars: Operation;
    AddCollar: Operation<[collarId: number]>;
    RemoveCollar: Operation<[collarId: number]>;
    GetStoredDropOffs: Operation;
    AddDropOff: Operation<[dropOffId: number]>;
    RemoveDropOff: Operation<[dropOffId: number]>;
    DownloadData: Operation<[collarId: number, type: DriverDataType]>;
    ClearDownloadedData: Operation<[collarId: number, type: DriverDataType | null]>;
    ReadDownloadedTelemetry: Operation<[collarId: number]>;
    ClearDownloadedTelemetry: Operation<[collarId: number]>;
    GetRemoteParameterCommand: Operation<[collarId: number]>;
    /**
     * With append the items join the command the terminal holds already: one item set, then one
     * appended, leave two.
     */
    SetRemoteParameterCommand: Operation<[collarId: number, items: string, append: boolean]>;
    ClearSchedules: Operation<[collarId: number, type: ScheduleType | null]>;
    ReadStoredSchedule: Operation<[collarId: number, type: ScheduleType]>;
    WriteStoredSchedule: Operation<[collarId: number, schedule: string]>;
    ReadRawCollarData: Operation<[collarId: number, type: DriverDataType]>;
    WriteRawCollarData: Operation<[collarId: number, type: DriverDataType, data: string]>;
  };
}

export interface DriverTests {
  ReturnASentence(): Awaitable<string>;
  ExecuteDataTest(input: string): Awaitable<string>;
}

export interface InternalExports {
  /** Answers a `CallToken`. */
  RequestCallID(device: string): string;
  /**
   * Wants the bare callID from the parsed token, not the token text that the operations take.
   */
  CancelRequest(callId: number): void;
  DriverSettings(key: string, value: string): void;
  MapMemory(configuration: string): string | null;
  SetLibraryDefaults(access: string, environment: string, isFactoryMode: boolean): void;
  SetMaxTimeout(timeout: number): void;
  RestartHardwareDrivers(): Awaitable<void>;
  ReportBinaryDownloadError(callId: number, type: DriverDataType, pageNumber: number, amount: number): void;
  OnHardwareDeviceChanged(): Awaitable<void>;
}

export interface ModuleExports {
  DriverExports: DriverExports;
  DriverTests: DriverTests;
  DriverInternals: { InternalExports: InternalExports };
  DriverInterop: { Startup: { InitModule(): void } };
}

/** What `loader.js` in the module's folder exports. */
export interface ModuleLoader {
  load(host: { imports: { interop: Imports }; diagnosticTracing: boolean }): Promise<ModuleExports>;
}
