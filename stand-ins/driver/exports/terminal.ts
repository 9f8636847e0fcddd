import type { DriverExports } from '#desktop/hardwareInterop/contract/driver-module';
import { deviceOperation } from '../connection';
import type { Runtime } from '../runtime';
import { downloadRecords } from './data';

export function terminalExports(runtime: Runtime): DriverExports['TerminalExports'] {
  return {
    GetStoredCollars: deviceOperation(runtime, async ({ ask }) => JSON.stringify(await ask('listCollars'))),
    AddCollar: deviceOperation(runtime, ({ ask }, id) => ask('storeCollar', id, true)),
    RemoveCollar: deviceOperation(runtime, ({ ask }, id) => ask('storeCollar', id, false)),
    GetStoredDropOffs: deviceOperation(runtime, async ({ ask }) => JSON.stringify(await ask('listDropOffs'))),
    AddDropOff: deviceOperation(runtime, ({ ask }, id) => ask('storeDropOff', id, true)),
    RemoveDropOff: deviceOperation(runtime, ({ ask }, id) => ask('storeDropOff', id, false)),

    DownloadData: deviceOperation(runtime, (session, id, type) => downloadRecords(runtime, session, type, id)),
    ClearDownloadedData: deviceOperation(runtime, ({ ask }, id, type) => ask('erase', type, id)),
    ReadRawCollarData: deviceOperation(runtime, async ({ ask }, id, type) =>
      JSON.stringify(await ask('readRecords', type, 0, Infinity, id)),
    ),
    WriteRawCollarData: deviceOperation(runtime, ({ ask }, id, type, data) =>
      ask('storeRecords', id, type, JSON.parse(data)),
    ),

    ReadDownloadedTelemetry: deviceOperation(runtime, async ({ ask }, id) => ({
      parameter: await ask('readStoredTelemetry', id),
    })),
    ClearDownloadedTelemetry: deviceOperation(runtime, ({ ask }, id) => ask('clearStoredTelemetry', id)),
    GetRemoteParameterCommand: deviceOperation(runtime, async ({ ask }, id) => ({
      parameter: await ask('readStoredCommand', id),
    })),
    SetRemoteParameterCommand: deviceOperation(runtime, ({ ask }, id, items, append) =>
      ask('writeStoredCommand', id, JSON.parse(items), append),
    ),

    ReadStoredSchedule: deviceOperation(runtime, async ({ ask }, id, type) => ({
      schedule: JSON.stringify(await ask('readStoredSchedule', id, type)),
    })),
    WriteStoredSchedule: deviceOperation(runtime, ({ ask }, id, schedule) =>
      ask('writeStoredSchedule', id, JSON.parse(schedule)),
    ),
    ClearSchedules: deviceOperation(runtime, ({ ask }, id, type) => ask('clearStoredSchedules', id, type)),
  };
}
