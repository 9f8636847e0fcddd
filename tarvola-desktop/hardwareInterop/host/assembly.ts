/*
 * Keeps the functions that shell and driver module call on each other in one shared table. The
 * table is complete from the beginning, so an early call finds a function rather than undefined.
 * The shell's callbacks are written into Imports by init, and linkAssembly then writes the
 * module's functions over the defaults. Entries are replaced in place and the group objects stay
 * the same, so code should look a function up when it calls it: one taken out earlier remains the
 * default.
 */
import type { DriverExports, DriverTests, Imports, InternalExports, ModuleExports } from '../contract/driver-module';

interface AssemblyTables {
  Imports: Imports;
  Exports: DriverExports & { Tests: DriverTests };
  Internals: InternalExports & ModuleExports['DriverInterop']['Startup'];
}

const empty = () => '';
const nothing = () => undefined;
const never = () => false;

/** Everything that passes between the shell and the driver module. Harmless defaults answer until it is linked. */
export const Assembly: AssemblyTables = {
  Imports: {
    OpenDevice: never,
    CloseDevice: never,
    SendData: () => 0,
    ReceiveData: empty,
    GetConnectedDevices: empty,
    LogEvent: nothing,
    NotifyEvent: nothing,
    BLENativeCanRetry: never,
    GetFoundBleDevices: empty,
    ConnectBleDevice: empty,
    DisconnectBleDevice: nothing,
  },
  Exports: {
    DataExports: {
      DataContent: empty,
      DownloadData: empty,
      ReadData: empty,
      CalculateDownloadPackets: empty,
      DeleteAllCollarData: empty,
    },
    DevicesExport: {
      DeviceList: empty,
      GetBLEDeviceList: empty,
      ListenHelloPackets: empty,
      OpenCommunication: empty,
      CloseCommunication: empty,
      SubscribeTopic: nothing,
      IdentifyProduct: empty,
    },
    FunctionExports: { DataMonitor: empty },
    FirmwareExports: { FlashFirmware: empty },
    ParameterExports: {
      ReadParameter: empty,
      ReadDeviceTelemetry: empty,
      ReadTelemetry: empty,
      WriteParameter: empty,
      ResetUserParameter: empty,
    },
    ScheduleExports: {
      ReadSchedule: empty,
      ClearSchedule: empty,
      WriteSchedule: empty,
      ReadVFPolygon: empty,
      WriteVFPolygon: empty,
      ClearVFPolygonSchedule: empty,
    },
    TerminalExports: {
      GetStoredCollars: empty,
      AddCollar: empty,
      RemoveCollar: empty,
      GetStoredDropOffs: empty,
      AddDropOff: empty,
      RemoveDropOff: empty,
      DownloadData: empty,
      ClearDownloadedData: empty,
      ReadDownloadedTelemetry: empty,
      ClearDownloadedTelemetry: empty,
      GetRemoteParameterCommand: empty,
      SetRemoteParameterCommand: empty,
      ClearSchedules: empty,
      ReadStoredSchedule: empty,
      WriteStoredSchedule: empty,
      ReadRawCollarData: empty,
      WriteRawCollarData: empty,
    },
    Tests: { ReturnASentence: empty, ExecuteDataTest: empty },
  },
  Internals: {
    RequestCallID: empty,
    CancelRequest: nothing,
    DriverSettings: nothing,
    MapMemory: empty,
    SetLibraryDefaults: nothing,
    SetMaxTimeout: nothing,
    RestartHardwareDrivers: nothing,
    ReportBinaryDownloadError: nothing,
    OnHardwareDeviceChanged: nothing,
    InitModule: nothing,
  },
};

/** A function that the module lacks keeps its default. */
function link(table: object, source: object = {}): void {
  // Goes by the table's own names, so what the module exports beyond the contract is left out. A
  // group that the module lacks arrives as undefined, becomes an empty object and changes nothing.
  for (const name of Object.keys(table)) {
    const linked: unknown = Reflect.get(source, name);
    // Bound to its group, because callers reach it through this table and would otherwise pass the
    // table as its receiver.
    if (typeof linked === 'function') Reflect.set(table, name, linked.bind(source));
  }
}

export function linkAssembly(exported: ModuleExports): AssemblyTables {
  // Brings the tests under the key they have in Assembly.Exports, so one loop can pair the groups
  // by name.
  const groups: Record<string, object> = { ...exported.DriverExports, Tests: exported.DriverTests };
  for (const [name, table] of Object.entries(Assembly.Exports)) link(table, groups[name]);
  link(Assembly.Internals, exported.DriverInternals.InternalExports);
  // Shares the table with the line above. Each pass skips names its source lacks, so InitModule is
  // added without disturbing the rest.
  link(Assembly.Internals, exported.DriverInterop.Startup);
  return Assembly;
}
