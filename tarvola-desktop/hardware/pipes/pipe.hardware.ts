import type { SuccessResult } from '#common/records/result';
import type { DeviceContext, DeviceReference } from '#desktop/hardwareInterop/contract/records';
import { ConvertHardware } from '../conversion/convert.hardware';
import { ReadPipeHardware } from './read-pipe.hardware';
import { ResetPipeHardware } from './reset-pipe.hardware';
import { TerminalPipeHardware } from './terminal-pipe.hardware';
import { WritePipeHardware } from './write-pipe.hardware';

const isOnOwnAdapter = ({ deviceContext }: DeviceReference) => deviceContext.commType === 'nBLE';

/** Makes the pipes: the functions that run on the data of a successful driver call and give the operation's answer. */
export class PipeHardware {
  // A getter, because a read can start further reads, so that these two modules import each other.
  static get read() {
    return ReadPipeHardware;
  }
  static readonly write = WritePipeHardware;
  static readonly reset = ResetPipeHardware;
  static readonly terminal = TerminalPipeHardware;

  static usbDevices() {
    return (devices: DeviceReference[]) => ConvertHardware.devices(devices.filter((one) => !isOnOwnAdapter(one)));
  }

  static nativeBleDevices() {
    return (devices: DeviceReference[]) => ConvertHardware.devices(devices.filter(isOnOwnAdapter));
  }

  static deviceInfos() {
    return (contexts: DeviceContext[]) => ConvertHardware.devices(contexts.map((deviceContext) => ({ deviceContext })));
  }

  static unsupportedDevices() {
    return ConvertHardware.unsupportedDevices;
  }

  static toBuffer() {
    return (bytes: Uint8Array): Buffer => Buffer.from(bytes);
  }

  static empty() {
    return (): void => undefined;
  }

  static success() {
    return (): SuccessResult => ({ success: true });
  }
}
