/*
 * Gives the application one entry point to USB, FTDI and native BLE devices. The platform decides
 * once, on construction, which USB and FTDI transports are used; the BLE one is handed in and may
 * be absent. Opening, closing, sending and reading pick their transport by the record's
 * `commType`, while listing and hot-plug events go to fixed transports.
 */
import type { HardwareDevice } from '../contract/records';
import type { BleHandle } from './bluetooth/ble-handle';
import { FtdiHandle } from './ftdi/ftdi-handle';
import { FtdiHandleMac } from './ftdi/ftdi-handle-mac';
import type { CableTransport, HotPlugHandler, Transport, UsbTransport } from './transport';
import { UsbHandle } from './usb/usb-handle';
import { UsbHandleMac } from './usb/usb-handle-mac';

/** Hands each call to the transport of the device's communication type. */
export class Handle implements UsbTransport {
  private readonly usb: UsbTransport;
  private readonly ftdi: CableTransport;

  constructor(
    private readonly ble?: BleHandle,
    isMac = process.platform === 'darwin',
  ) {
    this.usb = isMac ? new UsbHandleMac() : new UsbHandle();
    this.ftdi = isMac ? new FtdiHandleMac() : new FtdiHandle();
  }

  /**
   * Being async, this turns an error from `route` into a rejection; `closeDevice` is not, and
   * throws it directly.
   */
  async openDevice(device: HardwareDevice): Promise<boolean> {
    return this.route('openDevice', device).openDevice(device);
  }

  closeDevice(device: HardwareDevice): boolean {
    return this.route('closeDevice', device).closeDevice(device);
  }

  async sendData(device: HardwareDevice, data: Uint8Array): Promise<number> {
    return this.route('sendData', device).sendData(device, data);
  }

  async readData(device: HardwareDevice, amount: number, timeout: number): Promise<Uint8Array | undefined> {
    return this.route('readData', device).readData(device, amount, timeout);
  }

  /**
   * The USB listing finishes before the FTDI one starts, and a failure of either fails the whole.
   * BLE devices have their own method.
   */
  async getDevices(): Promise<HardwareDevice[]> {
    return [...(await this.usb.getDevices()), ...(await this.ftdi.getDevices())];
  }

  /** The sticks are USB devices too, so this covers them. */
  setEventHandler(handler: HotPlugHandler): () => void {
    return this.usb.setEventHandler(handler);
  }

  getNativeBleDevices(): HardwareDevice[] {
    return this.ble?.getDevices() ?? [];
  }

  setNativeBleEventHandler(handler: HotPlugHandler): (() => void) | undefined {
    return this.ble?.setOnConnectHandler(handler);
  }

  /**
   * The operation's name serves only the error text. An unknown type throws here, as does BLE
   * without its bridge, instead of being answered like an ordinary failure.
   */
  private route(operation: keyof Transport, { commType }: HardwareDevice): Transport {
    if (commType === 'USB') return this.usb;
    if (commType === 'FTDI') return this.ftdi;
    if (commType !== 'nBLE') throw new Error(`${operation} is not available for this commType: ${commType}`);
    if (!this.ble) throw new Error('BLE not available (no bridge)');
    return this.ble;
  }
}
