import type { DriverError, ErrorKind } from '#desktop/hardwareInterop/contract/driver-result';
import type { Refusal } from './protocol';

type Reason = Refusal | 'notConnected' | 'lost' | 'noSchedule' | 'notWritten' | 'noAnswer' | 'canceled';

const failures: Record<Reason, [kind: ErrorKind, message: string, userMessage: string]> = {
  absent: ['NoDevice', 'The device is not present on any Bluetooth stick', 'The device is out of range.'],
  stickGone: ['ControlDeviceMissing', 'FTDI device not found', 'The stick is not plugged in.'],
  busy: ['DeviceInUse', 'The device is already in use', 'The device is busy.'],
  noBootloader: ['NoBootloader', 'Bootloader missing', 'The device did not start its bootloader.'],
  handshake: ['ConnectError', 'The handshake failed', 'The connection could not be made.'],
  refused: ['DeviceResponseError', 'The device answered with an error', 'The device refused the command.'],
  notSupported: ['NotSupported', 'Unknown command', 'The device does not support this.'],
  invalid: ['Validation', 'Invalid argument', 'The device did not accept the value.'],
  unreadable: ['Serialization', 'The answer cannot be read', 'The device holds something unknown.'],
  badFirmware: ['FirmwareValidation', 'The image has no valid signature', 'This is no firmware for the device.'],
  notConnected: ['NoDevice', 'No such device is connected', 'The device is not connected.'],
  lost: ['DeviceLost', 'Unexpected Data length', 'The connection to the device was lost.'],
  noSchedule: ['EmptyData', 'No such schedule is stored', 'The device holds no such schedule.'],
  notWritten: ['WriteValidation', 'A value reads back differently', 'The device did not store the value.'],
  noAnswer: ['ConnectError', 'No device answered on the radio', 'No device answered in time.'],
  canceled: ['Canceled', 'The call was canceled', 'Canceled.'],
};

export class DriverFailure extends Error {
  constructor(readonly reason: Reason) {
    super(failures[reason][1]);
  }
}

export function toDriverError(error: unknown): DriverError {
  if (!(error instanceof DriverFailure)) return { kind: 'Runtime', name: 'Runtime', message: String(error) };
  const [kind, message, userMessage] = failures[error.reason];
  return { kind, name: kind, message, userMessage };
}
