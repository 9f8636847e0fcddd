// Stands in for the maker's device driver module. It reaches the simulated devices only through the shell's callbacks.
import type { InternalExports, ModuleLoader } from '#desktop/hardwareInterop/contract/driver-module';
import { Lock } from '#desktop/support/waiting';
import { dataExports, functionExports } from './exports/data';
import { devicesExport, listDevices } from './exports/devices';
import { firmwareExports, parameterExports, scheduleExports } from './exports/settings';
import { terminalExports } from './exports/terminal';
import { Runtime } from './runtime';

function internalExports(runtime: Runtime): InternalExports {
  const listing = new Lock();
  return {
    RequestCallID: (device) => runtime.newToken(device),
    CancelRequest: (callId) => runtime.cancel(callId),
    DriverSettings: (key, value) => void runtime.settings.set(key, value),
    MapMemory: () => null,
    SetLibraryDefaults: (access) => runtime.log(`Access: ${access}`),
    SetMaxTimeout: (timeout) => runtime.log(`Longest time-out: ${timeout}`),
    RestartHardwareDrivers: () => runtime.discovery.restart(),
    ReportBinaryDownloadError: (callId, type, pageNumber, amount) =>
      runtime.log(`The ${type} download of call ${callId} failed at ${amount} blocks from ${pageNumber}.`),
    OnHardwareDeviceChanged: () =>
      listing.run(async () =>
        runtime.shell.NotifyEvent({ topic: 'DeviceList', message: JSON.stringify(await listDevices(runtime)) }),
      ),
  };
}

export const load: ModuleLoader['load'] = async ({ imports }) => {
  const runtime = new Runtime(imports.interop);
  return {
    DriverExports: {
      DataExports: dataExports(runtime),
      DevicesExport: devicesExport(runtime),
      FunctionExports: functionExports(runtime),
      FirmwareExports: firmwareExports(runtime),
      ParameterExports: parameterExports(runtime),
      ScheduleExports: scheduleExports(runtime),
      TerminalExports: terminalExports(runtime),
    },
    DriverTests: { ReturnASentence: () => 'This is the stand-in driver module.', ExecuteDataTest: (input) => input },
    DriverInternals: { InternalExports: internalExports(runtime) },
    DriverInterop: { Startup: { InitModule: () => runtime.discovery.restart() } },
  };
};
