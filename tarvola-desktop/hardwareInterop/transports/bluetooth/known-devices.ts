/*
 * Tracks which devices are listed, heard in the latest scan list and connected, and tells others
 * when the list changes. `update` only adds devices while a chooser is open; `refresh` removes
 * those that have left. `announce` reaches both the handler and whoever awaits `nextChange`.
 */
import { EventEmitter, once } from 'node:events';
import type { DeviceContext } from '../../contract/records';
import { hexToDevice, isQuillmarkDevice } from './address';
import { HandlerSlot } from './handler-slot';

/** The maker's devices in range of the adapter, by address. */
export class KnownDevices {
  readonly onChange = new HandlerSlot();
  readonly devices = new Set<string>();
  readonly connectedDevices = new Set<string>();
  private scannedDevices = new Set<string>();
  private allDevicesCount = 0;
  private readonly signals = new EventEmitter();

  get summary(): string {
    // With 12 addresses found, 3 of them Quillmark devices, the rest is 9.
    return `${this.devices.size} Quillmark devices (${this.allDevicesCount - this.scannedDevices.size} other).`;
  }

  list(): DeviceContext[] {
    // Sorting keeps the order independent of discovery; an address that yields no device is left
    // out.
    return [...this.devices].sort().flatMap((address) => hexToDevice(address) ?? []);
  }

  addressOf(deviceId: number | string): string | undefined {
    return [...this.devices, ...this.connectedDevices].find(
      (address) => hexToDevice(address)?.deviceID === Number(deviceId),
    );
  }

  nextChange(): Promise<unknown> {
    return once(this.signals, 'change');
  }

  /** Takes what the chooser has found so far. */
  update(addresses: string[]): void {
    this.allDevicesCount = addresses.length;
    this.scannedDevices = new Set(addresses.filter(isQuillmarkDevice));
    if (this.addScanned()) this.announce();
  }

  /** At the end of a pass: whoever was not heard in it and is not connected has left. */
  refresh(): void {
    if (this.devices.size === 0) return;
    const gone = [...this.devices].filter(
      (address) => !this.scannedDevices.has(address) && !this.connectedDevices.has(address),
    );
    for (const address of gone) this.devices.delete(address);
    // `addScanned` stands first because it must run even when devices have gone.
    if (this.addScanned() || gone.length > 0) this.announce();
  }

  removeDevice(address: string): void {
    // Only the handler hears of this. The address stays in `scannedDevices`, so the next refresh
    // can list it again, unlike after `forget`.
    if (this.devices.delete(address)) this.onChange.call();
  }

  /** Without telling anybody. */
  forget(address: string): void {
    for (const addresses of [this.devices, this.scannedDevices, this.connectedDevices]) addresses.delete(address);
  }

  clear(): void {
    for (const addresses of [this.devices, this.scannedDevices, this.connectedDevices]) addresses.clear();
    this.allDevicesCount = 0;
  }

  announce(): void {
    this.onChange.call();
    this.signals.emit('change');
  }

  private addScanned(): boolean {
    const { size } = this.devices;
    for (const address of this.scannedDevices) this.devices.add(address);
    // The set ignores duplicates, so growth means that something new was added.
    return this.devices.size > size;
  }
}
