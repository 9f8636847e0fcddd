/*
 * Puts the USB and FTDI transports, in their general and macOS forms, through failures and
 * hot-plugging without any hardware. A test plugs a device into a simulated desk, hands a fake
 * library built on that desk to a transport, and replaces single library calls to bring a failure
 * about. It then checks the answers of the transport's public methods, sometimes with the logged
 * messages or the state of the fake device. The custom logger is shared by the whole module, so
 * the USB tests redirect it through their common set-up.
 */
import type { usb as realUsb } from 'usb';
import type * as realFtdi from 'ftdi-d2xx';
import { expect, expectTypeOf, test, vi } from 'vitest';
import { Desk } from '#stand-ins/devices/desk';
import { FakeFtdiDevice, FakeFtdiLibrary } from '#stand-ins/devices/hardware/fake-ftdi';
import { FakeUsbStack } from '#stand-ins/devices/hardware/fake-usb';
import type { HardwareDevice } from '../contract/records';
import { FtdiHandle } from './ftdi/ftdi-handle';
import { FtdiHandleMac } from './ftdi/ftdi-handle-mac';
import type { FtdiLibrary } from './ftdi/ftdi-library';
import { normalizeSerial } from './ftdi/mac-scan';
import { setCustomHandleLogger } from './handle-log';
import { trimSerialNumber } from './usb/usb-devices';
import { UsbHandle } from './usb/usb-handle';
import { UsbHandleMac } from './usb/usb-handle-mac';
import type { UsbStack } from './usb/usb-stack';

const collar: HardwareDevice = { commType: 'USB', vendorID: 0x274e, productID: 0xc050, serialNumber: '41001' };

/**
 * Each call points the shared logger at a new array, so messages of an earlier test do not mix in.
 * The device is looked up after the plug, when the list has it.
 */
function plugCollar() {
  const desk = new Desk();
  const stack = new FakeUsbStack(desk);
  const messages: string[] = [];
  setCustomHandleLogger((message) => messages.push(message));
  desk.plug('collar');
  return { desk, stack, messages, device: stack.getDeviceList()[0] };
}

// A check for the type checker: it fails when a package's types drift from the narrow interfaces
// that the fakes and transports share.
test('the real libraries have what the transports use', () => {
  expectTypeOf<typeof realUsb>().toExtend<UsbStack>();
  expectTypeOf<typeof realFtdi>().toExtend<FtdiLibrary>();
});

// The two rules differ in order and in what they strip. For '000 ' USB ends with an empty text,
// while FTDI trims first and keeps one zero; for ' 01' the leading space stays on USB and shields
// the zero.
test.each([
  ['007', '7', '7'],
  ['0000', '0', '0'],
  ['12 \0', '12', '12'],
  ['000 ', '', '0'],
  [' 01', ' 01', '1'],
  ['', undefined, undefined],
])('the serial number %j is %j on USB and %j on FTDI for macOS', (text, trimmed, normalised) => {
  expect([trimSerialNumber(text), normalizeSerial(text)]).toEqual([trimmed, normalised]);
});

test('a stalled device is recovered, and its serial number is read only once', async () => {
  const { stack, device, messages } = plugCollar();
  const request = vi
    .spyOn(device, 'getStringDescriptor')
    .mockImplementationOnce((_, done) => done(new Error('LIBUSB_TRANSFER_STALL')));
  const clearHalt = vi.spyOn(device.usbInterface.endpoints[1], 'clearHalt');
  const handle = new UsbHandle(stack);
  expect([await handle.getDevices(), await handle.getDevices()]).toEqual([[collar], [collar]]);
  // The stalled request and its repeat make two, with one halt cleared between them. The second
  // listing adds no request, which proves that the serial number was remembered.
  expect([request.mock.calls.length, clearHalt.mock.calls.length]).toEqual([2, 1]);
  expect(messages[0]).toBe('[usbHandle] readSerialNumber error: LIBUSB_TRANSFER_STALL');
});

test.each([UsbHandle, UsbHandleMac])(
  '$name leaves a silent device out, and closes one that it cannot claim',
  async (Transport) => {
    const { stack, device, messages } = plugCollar();
    const handle = new Transport(stack);
    // The callback is not called this once, so the listing has to give up by itself.
    vi.spyOn(device, 'getStringDescriptor').mockReturnValueOnce();
    expect(await handle.getDevices()).toEqual([]);
    vi.spyOn(device.usbInterface, 'claim').mockImplementationOnce(() => {
      throw new Error('LIBUSB_ERROR_BUSY');
    });
    expect([await handle.openDevice(collar), device.isOpen]).toEqual([false, false]);
    expect(messages).toEqual([expect.stringContaining('Failed to claim interface: LIBUSB_ERROR_BUSY')]);
    // The failing claim was used up above, so this open succeeds; the next answers false because
    // the device is already open.
    expect([await handle.openDevice(collar), await handle.openDevice(collar)]).toEqual([true, false]);
  },
);

test('macOS configures the device, drains all stale bytes and keeps surplus ones for the next read', async () => {
  const { desk, stack, device, messages } = plugCollar();
  const { wire } = device.cable;
  const handle = new UsbHandleMac(stack);
  const read = async (amount: number) => (await handle.readData(collar, amount, 5000))?.join();
  device.configDescriptor = undefined;
  vi.spyOn(device.usbInterface.endpoints[0], 'clearHalt').mockReturnValue();
  // Of these 8292 bytes the message below names 8192, two blocks of 4096. The first read then
  // answers 1, so the other 100 are gone as well.
  wire.send([new Uint8Array(2 * 4096 + 100)]);
  expect(await handle.openDevice(collar)).toBe(true);
  expect(messages).toEqual(['[usbHandleMac] Bytes drained: 8192']);

  wire.send([Uint8Array.of(1, 2, 3), Uint8Array.of(4, 5)]);
  // The first read takes 1 and leaves four bytes. They are too few for the 9 asked next, so that
  // read comes back empty but loses nothing, and the read of 4 gets them all.
  expect([await read(1), await read(9), await read(4)]).toEqual(['1', '', '2,3,4,5']);
  desk.unplug('collar');
  expect([await read(1), await read(1)]).toEqual(['', undefined]);
});

test('macOS notices a device without a notification, and never runs the handler twice at once', async () => {
  const { desk, stack } = plugCollar();
  const first = Promise.withResolvers<void>();
  const handler = vi.fn(() => first.promise);
  const remove = new UsbHandleMac(stack).setEventHandler(handler);
  // The first run hangs on its promise while five events arrive. They merge into one further run,
  // hence two calls and not six.
  for (let count = 0; count < 5; count++) stack.emit('attach');
  first.resolve();
  await expect.poll(() => handler.mock.calls.length).toBe(2);
  // Without attach listeners, the third call can only come from polling the device list.
  stack.removeAllListeners('attach');
  desk.plug('secondCollar');
  await expect.poll(() => handler.mock.calls.length).toBe(3);
  remove();
});

test.each([FtdiHandle, FtdiHandleMac])(
  '$name frees a stick that it cannot set up, reopens it and drops a dead handle',
  async (Transport) => {
    const desk = new Desk();
    desk.plug('radioStick');
    const handle = new Transport(new FakeFtdiLibrary(desk));
    const [stick] = await handle.getDevices();
    // The spy sits on the prototype because the device object is created only during the open, and
    // it stays for every attempt, as `FtdiHandle` makes several.
    const setUp = vi.spyOn(FakeFtdiDevice.prototype, 'setBaudRate').mockImplementation(() => {
      throw new Error('FT_IO_ERROR');
    });
    expect(await handle.openDevice(stick)).toBe(false);
    setUp.mockRestore();
    expect([await handle.openDevice(stick), await handle.openDevice(stick)]).toEqual([true, false]);
    // The close answers at once and finishes later, so the open right after it has to wait for it.
    expect([handle.closeDevice(stick), await handle.openDevice(stick)]).toEqual([true, true]);

    desk.unplug('radioStick');
    // The first read reports the dead handle and drops it, so later calls find no open device.
    await expect(handle.readData(stick, 1, 10)).rejects.toThrow('FT_NOT_SUPPORTED');
    expect([await handle.readData(stick, 1, 10), await handle.sendData(stick, Uint8Array.of(1))]).toEqual([
      undefined,
      0,
    ]);
  },
);
