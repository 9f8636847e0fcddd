/*
 * Makes a read of the shared transports throw before init has filled them, so callers get a value
 * without checking for undefined themselves.
 */
import type { BleHandle } from '../transports/bluetooth/ble-handle';
import type { Dispatcher } from '../transports/transport';

/** The transports of the process, from `init` on. */
export const handles: { DriverHandle?: Dispatcher; ble?: BleHandle } = {};

function started<Value>(handle: Value | undefined): Value {
  if (!handle) throw new Error('The device drivers have not been started');
  return handle;
}

export const getDriverHandle = () => started(handles.DriverHandle);
export const getBleHandle = () => started(handles.ble);
