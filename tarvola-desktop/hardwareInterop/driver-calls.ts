import { dataCalls } from './calls/operations/data-calls';
import { deviceCalls } from './calls/operations/device-calls';
import { parameterCalls } from './calls/operations/parameter-calls';
import { scheduleCalls } from './calls/operations/schedule-calls';
import { terminalCalls } from './calls/operations/terminal-calls';
import { getBleHandle } from './host/handles';

/** The typed face of the driver module. An operation only builds its call; the caller runs it. */
export const DriverCalls = {
  Parameter: parameterCalls,
  Devices: deviceCalls,
  Data: dataCalls,
  Schedules: scheduleCalls,
  Terminal: terminalCalls,
  NativeBLE: getBleHandle,
};
