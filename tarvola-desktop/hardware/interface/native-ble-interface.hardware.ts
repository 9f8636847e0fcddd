import type { HardwareDevice } from '#desktop/hardwareInterop/contract/records';
import { DriverCalls } from '#desktop/hardwareInterop/driver-calls';
import { RevertHardware } from '../conversion/revert.hardware';
import type { Subscription } from '../driver-call';
import { BleCommandHardware } from '../frames/ble-command.hardware';
import { type BleCommand, type BleDevice, CRC_SIZE, FRAME_MARKER, HEADER, HEADER_SIZE } from '../frames/frame';

/** The computer's own adapter. It keeps one handler of each kind; a second one replaces the first. */
export class NativeBleInterfaceHardware {
  static startScan(): Promise<void> {
    return DriverCalls.NativeBLE().startScan();
  }

  static stopScan(): void {
    DriverCalls.NativeBLE().stopScan();
  }

  static isAvailable(): boolean {
    return DriverCalls.NativeBLE().getAvailability();
  }

  static onAvailabilityChange(handler: (isAvailable: boolean) => unknown): Subscription {
    return { unsubscribe: DriverCalls.NativeBLE().setOnAvailabilityHandle(handler) };
  }

  static isOn(): boolean {
    return DriverCalls.NativeBLE().isNativeBleOn();
  }

  static onTurned(handler: (isOn: boolean) => unknown): Subscription {
    return { unsubscribe: DriverCalls.NativeBLE().setOnNativeBleTurned(handler) };
  }

  static connect({ id }: BleDevice): Promise<HardwareDevice> {
    return DriverCalls.NativeBLE()._connect(id);
  }

  static readData(device: BleDevice, count: number): Promise<Uint8Array> {
    return DriverCalls.NativeBLE()._readData(RevertHardware.bleDevice(device), count);
  }

  static sendData(device: BleDevice, bytes: Uint8Array): Promise<number> {
    return DriverCalls.NativeBLE()._sendData(RevertHardware.bleDevice(device), bytes);
  }

  static async command({ device, buffer, responseLength }: Required<BleCommand>): Promise<Uint8Array> {
    await NativeBleInterfaceHardware.connect(device);
    await NativeBleInterfaceHardware.sendData(device, buffer);
    return NativeBleInterfaceHardware.readData(device, responseLength);
  }

  /** Collects an answer of several packets from a connected device, asking for each in turn. */
  static async multiCommand({ device, buffer }: BleCommand): Promise<Uint8Array> {
    const { sendData, readData } = NativeBleInterfaceHardware;
    const payloads: Uint8Array[] = [];
    await sendData(device, buffer);
    for (;;) {
      const header = await readData(device, HEADER_SIZE);
      const marker = header.at(HEADER.endMarker);
      if (marker !== 0 && marker !== FRAME_MARKER) {
        throw `Read failed (${marker === undefined ? 'no answer' : `0x${marker.toString(16)}`})`;
      }
      const length = header[HEADER.payloadLength];
      if (length > 0) payloads.push((await readData(device, length + CRC_SIZE)).subarray(0, length));
      const index = header[HEADER.packetIndex];
      const total = header[HEADER.packetTotal];
      if (index >= total) return Buffer.concat(payloads);
      await sendData(device, BleCommandHardware.ackCommand(buffer, index + 1, total));
    }
  }
}
