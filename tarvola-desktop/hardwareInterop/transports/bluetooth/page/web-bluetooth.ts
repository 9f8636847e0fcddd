// The part of the browser's Bluetooth interface that the page uses.

export const SERIAL_CHANNEL = {
  service: '20151210-0000-1000-8000-00805f9b34fb',
  /** Notifications from the device. */
  rx: '20151211-0000-1000-8000-00805f9b34fb',
  tx: '20151212-0000-1000-8000-00805f9b34fb',
};

export interface Characteristic extends EventTarget {
  /**
   * Replaced with each notification, so the channel copies the bytes out on every change event.
   */
  readonly value?: DataView;
  startNotifications(): Promise<unknown>;
  writeValue(value: Uint8Array<ArrayBuffer>): Promise<void>;
}

export interface GattServer {
  /**
   * Checked before disconnecting.
   */
  readonly connected: boolean;
  connect(): Promise<unknown>;
  disconnect(): void;
  getPrimaryService(uuid: string): Promise<{ getCharacteristic(uuid: string): Promise<Characteristic> }>;
}

export interface Peripheral extends EventTarget {
  /**
   * Without it, opening a channel fails at once.
   */
  readonly gatt?: GattServer;
}

export interface Adapter extends EventTarget {
  getAvailability(): Promise<boolean>;
  /**
   * Stays pending until a device is picked or the chooser is cancelled. The browser grants access
   * only to services named here, hence `optionalServices`.
   */
  requestDevice(options: { acceptAllDevices: boolean; optionalServices: string[] }): Promise<Peripheral>;
}
