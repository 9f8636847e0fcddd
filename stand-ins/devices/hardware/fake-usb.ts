/*
 * Presents the desk's cables in the shape of the USB library, with one device object per cable
 * that has a single interface and one bulk endpoint in each direction. Transfers go through the
 * cable's wire: an out transfer writes the caller's buffer to it, and an in transfer waits for
 * bytes and copies them into that buffer. The interface has to be claimed before a transfer is
 * submitted, and a device cannot be closed while one is pending. Results reach the callbacks in a
 * later turn of the event loop, not inside the call that asked for them.
 */
import { EventEmitter } from 'node:events';
import { setImmediate as nextTurn } from 'node:timers/promises';
import {
  BULK,
  type Done,
  TRANSFER_TIMED_OUT,
  type UsbDevice,
  type UsbEndpoint,
  type UsbError,
  type UsbInterface,
  type UsbStack,
} from '#desktop/hardwareInterop/transports/usb/usb-stack';
import type { Cable, Desk } from '../desk';

const SERIAL_DESCRIPTOR = 3;

export class FakeUsbDevice implements UsbDevice {
  readonly deviceDescriptor;
  readonly deviceAddress;
  readonly allConfigDescriptors = [{ bConfigurationValue: 1, bNumInterfaces: 1 }];
  configDescriptor: UsbDevice['configDescriptor'] = this.allConfigDescriptors[0];
  timeout = 1000;
  isOpen = false;
  private isClaimed = false;
  private transfers = 0;

  /**
   * This initialiser runs before the constructor's body. That works because `endpoint` touches
   * `cable` only inside the functions it returns.
   */
  readonly usbInterface: UsbInterface = {
    interfaceNumber: 0,
    endpoints: [this.endpoint('in'), this.endpoint('out')],
    claim: () => void (this.isClaimed = true),
    releaseAsync: async () => void (this.isClaimed = false),
    isKernelDriverActive: () => false,
    detachKernelDriver() {
      throw new Error('LIBUSB_ERROR_NOT_FOUND');
    },
  };

  constructor(readonly cable: Cable) {
    this.deviceDescriptor = { idVendor: cable.vendorId, idProduct: cable.productId };
    this.deviceAddress = cable.address;
  }

  /**
   * Undefined while the device is closed. On an open device the list is empty if
   * `setConfiguration` was given a value that no configuration has, such as 2.
   */
  get interfaces(): UsbInterface[] | undefined {
    if (!this.isOpen) return undefined;
    return this.configDescriptor ? [this.usbInterface] : [];
  }

  open(): void {
    if (this.cable.wire.isCut) throw new Error('LIBUSB_ERROR_NO_DEVICE');
    this.isOpen = true;
  }

  /**
   * A cancelled transfer still counts as pending until its promise has settled, so cancelling and
   * closing in the same turn throws.
   */
  close(): void {
    if (this.transfers > 0) throw new Error("Can't close device with a pending request");
    this.isOpen = this.isClaimed = false;
  }

  setConfiguration(value: number, done: Done): void {
    this.configDescriptor = this.allConfigDescriptors.find(({ bConfigurationValue }) => bConfigurationValue === value);
    setImmediate(done);
  }

  getStringDescriptor(index: number, done: (error?: UsbError, text?: string) => void): void {
    if (!this.isOpen) setImmediate(done, new Error('Device is not open'));
    else setImmediate(done, undefined, index === SERIAL_DESCRIPTOR ? this.cable.serialNumber : '');
  }

  private endpoint(direction: UsbEndpoint['direction']): UsbEndpoint {
    return {
      direction,
      transferType: BULK,
      descriptor: { wMaxPacketSize: 64 },
      clearHalt: (done) => void setImmediate(done),
      makeTransfer: (timeout, done) => ({
        submit: (buffer) => {
          if (!this.isClaimed) throw new Error('LIBUSB_ERROR_NOT_FOUND');
          this.transfers++;
          // The count falls before `done` runs, so a callback may close the device at once. After
          // a failure the callback gets the buffer with length 0.
          void this.move(direction, buffer, timeout)
            .finally(() => this.transfers--)
            .then(
              (length) => done(undefined, buffer, length),
              (error) => done(error, buffer, 0),
            );
        },
        // Wakes the waiting read, which then has no bytes.
        cancel: () => this.cable.wire.send([]),
      }),
    };
  }

  private async move(direction: UsbEndpoint['direction'], buffer: Buffer, timeout: number): Promise<number> {
    const { wire } = this.cable;
    // Lets `submit` return before any byte moves.
    await nextTurn();
    const bytes = direction === 'in' ? await wire.read(buffer.length, timeout) : buffer;
    // Comes after the wait because the cable can be pulled during it. A cut wakes the read with no
    // bytes, which would otherwise be reported as a time-out.
    if (wire.isCut) throw new Error('LIBUSB_TRANSFER_NO_DEVICE');
    if (direction === 'out') wire.write(bytes);
    else if (bytes.length > 0) buffer.set(bytes);
    else throw Object.assign(new Error('LIBUSB_TRANSFER_TIMED_OUT'), { errno: TRANSFER_TIMED_OUT });
    return bytes.length;
  }
}

/** Takes the place of libusb. It lists the sticks too, as the real one does. */
export class FakeUsbStack extends EventEmitter implements UsbStack {
  /**
   * One object per cable, so that `attach`, `detach` and the device list all speak of the same
   * device and its state.
   */
  private readonly devices = new WeakMap<Cable, FakeUsbDevice>();

  constructor(private readonly desk: Desk) {
    super();
    desk.events.on('plugged', (cable) => this.emit('attach', this.deviceOn(cable)));
    desk.events.on('unplugged', (cable) => this.emit('detach', this.deviceOn(cable)));
  }

  getDeviceList(): FakeUsbDevice[] {
    return [...this.desk.cables.values()].map((cable) => this.deviceOn(cable));
  }

  private deviceOn(cable: Cable): FakeUsbDevice {
    const device = this.devices.get(cable) ?? new FakeUsbDevice(cable);
    this.devices.set(cable, device);
    return device;
  }
}
