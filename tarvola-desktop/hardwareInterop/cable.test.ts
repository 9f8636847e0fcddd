/*
 * Exercises the driver's calls against simulated devices, once as on Windows and once as on macOS.
 * It covers telemetry, the device list, the sticks, and downloads of records and of binary motion
 * data. Each system initialises the driver once with its own handle and stops its watcher at the
 * end, while the simulated devices are created once for both.
 */
import { afterAll, afterEach, beforeAll, describe, expect, test, vi } from 'vitest';
import type { Fault } from '#stand-ins/devices/faults';
import { MotionImage } from '#stand-ins/motion/motion-image';
import { useSimulatedDevices } from '#stand-ins/testing/use-simulated-devices';
import type { DeviceReference, DownloadProgress } from './contract/records';
import { DriverCalls } from './driver-calls';
import { Assembly } from './host/assembly';
import { init } from './host/init';
import { DriverConfig } from './host/settings';
import { dataOf } from './testing/data-of';
import { Handle } from './transports/handle';

const { control, contextOf, desk, ftdi, getBleWindow } = await useSimulatedDevices();
const { Parameter, Devices, Data } = DriverCalls;
const collar = contextOf('collar');

afterEach(() => vi.restoreAllMocks());

describe.each([
  { system: 'Windows', isMac: false },
  { system: 'macOS', isMac: true },
])('on $system', ({ isMac }) => {
  const handle = new Handle(undefined, isMac);
  let stopWatching: () => void;

  beforeAll(async () => {
    // The function that stops the watching is what setEventHandler returns. The spy still calls
    // through and makes that result available, so it has to be in place before init runs.
    const watch = vi.spyOn(handle, 'setEventHandler');
    await init(handle, undefined, getBleWindow);
    stopWatching = watch.mock.results[0].value;
    // The packet counts and positions expected further down depend on these chunk sizes.
    DriverConfig.binDownloadBlockAmount(2);
    DriverConfig.serializedDownloadBlockAmount(1);
  });
  afterAll(() => stopWatching());

  test('telemetry is read over the cable; pulling it fails the call and changes the device list', async () => {
    const lists: DeviceReference[][] = [];
    const unsubscribe = Devices.subscribeDeviceList((list) => lists.push(list));
    control.plug('collar');
    await expect.poll(() => lists.at(-1)).toEqual([{ deviceContext: collar }]);
    const { factory, user } = await dataOf(Parameter.readDeviceTelemetry(collar));
    expect(factory).toContainEqual({ subsystem: 1, parameter: 4, value: [0x29, 0xa0, 0, 0], isInvalid: false });
    expect(user).toContainEqual({ subsystem: 129, parameter: 6, value: [132], isInvalid: false });

    // Pulling the cable from within the progress callback makes sure that the download has already
    // begun. The call then resolves with a failure instead of rejecting.
    const download = Data.downloadData(collar, 'GPS', () => control.unplug('collar'));
    expect(await download.call()).toMatchObject({ failed: true, error: { message: 'Unexpected Data length' } });
    await expect.poll(() => lists.at(-1)).toEqual([]);
    unsubscribe();
  });

  test('the sticks open at their speeds, stay listed while open and are no USB devices', async () => {
    for (const name of ['bluetoothStick', 'radioStick', 'unsupported'] as const) control.plug(name);
    // The entries are sorted so that the comparison does not depend on the order in which the
    // driver lists them.
    const listed = async () =>
      (await dataOf(Devices.getConnectedHardware()))
        .map(({ commType, productType }) => `${commType} ${productType}`)
        .sort();
    const all = ['FTDI Bluetooth_Stick', 'FTDI RF_Remote_Stick', 'USB Programming_Adapter'];
    await expect.poll(listed).toEqual(all);
    const open = vi.spyOn(ftdi, 'openDevice');
    expect(await dataOf(Devices.getBLEDeviceList())).toContainEqual(contextOf('bluetoothCollar', 'BLE'));
    // The device is opened by a numeric location on macOS, and otherwise by a text that starts
    // with zeros and a 7.
    expect(open).toHaveBeenLastCalledWith(isMac ? { usb_loc_id: expect.any(Number) } : expect.stringMatching(/^0+7/));

    control.setMagnet({ device: 'radioCollar', isOn: false });
    const heard = vi.fn();
    const listening = Devices.listenHelloPackets(undefined, heard);
    // Listening goes on until it is cancelled, so awaiting it here would block the test. The
    // promise is kept to check the ending.
    const ended = listening.call();
    await expect.poll(() => heard.mock.lastCall).toEqual([contextOf('radioCollar', 'UHF')]);
    expect(await listed()).toEqual(all);
    // The speeds follow the order in which the three were plugged in. The unsupported device has
    // no open handle here, hence undefined.
    expect([...desk.cables.values()].map((cable) => ftdi.handles.get(cable)?.baudRate)).toEqual([
      750_000,
      115_200,
      undefined,
    ]);
    listening.cancel();
    expect((await ended).error?.kind).toBe('Canceled');
  });

  describe('a motion download', () => {
    const runs = [{ sectors: 64 * 6 + 10 }];
    // The expected bytes come from a separate image built from the same runs that are put into the
    // collar's flash.
    const flash = new MotionImage({ runs }).read(64, 64 * 6);

    async function download(fault?: Fault, cancelAt?: number) {
      control.plug('collar');
      control.setFlash({ device: 'collar', type: 'ACC', runs });
      if (fault) control.addFault({ device: 'collar', ...fault });
      const report = vi.spyOn(Assembly.Internals, 'ReportBinaryDownloadError');
      const packets: DownloadProgress<Uint8Array>[] = [];
      // push answers the new length, so a cancelAt of 1 cancels during the first packet. If it is
      // undefined, no length equals it and the download runs on.
      const access = Data.downloadBinaryData(
        collar,
        'ACC',
        (packet) => packets.push(packet) === cancelAt && access.cancel(),
        1,
      );
      const { error } = await access.call();
      // Only a communication that was closed leaves the device free.
      await dataOf(Parameter.readDeviceTelemetry(collar));
      // The first argument of each report is left out of what the tests compare.
      return { error, packets, reports: report.mock.calls.map(([, ...details]) => details) };
    }

    // A split packet has to go unnoticed: with and without the fault, the same progress and the
    // same bytes are expected.
    test.each([undefined, { kind: 'splitPacket', after: 1 } as const])(
      'delivers the flash byte for byte, with the fault %j',
      async (fault) => {
        const { error, packets } = await download(fault);
        expect(error).toBeUndefined();
        // The middle number runs from 0 up to and including the end, so an end of 2 means three
        // packets.
        expect(packets.map(({ start, current, end }) => [start, current, end].join())).toEqual([
          '0,0,2',
          '0,1,2',
          '0,2,2',
        ]);
        expect(Buffer.concat(packets.map(({ data }) => data)).equals(flash)).toBe(true);
      },
    );

    test.each([
      ['badAcknowledgement', 'ACK Error'],
      ['shortPacket', 'Invalid packet at 3'],
      ['emptyPacket', 'Invalid packet at 3'],
      [undefined, 'Download Canceled by user'],
    ] as const)('after %s ends with "%s" and reports the packet', async (kind, message) => {
      // The case without a kind has no fault and cancels in the first packet instead. In all cases
      // one packet is delivered first, and the position in the report depends on the binary chunk
      // size of 2.
      const { error, packets, reports } = await (kind ? download({ kind, after: 1 }) : download(undefined, 1));
      expect({ error, packets: packets.length, reports }).toEqual({
        error: { message },
        packets: 1,
        reports: [['ACC', 3, 2]],
      });
    });
  });

  test('two record downloads keep their events apart, and one can be cancelled', async () => {
    control.plug('collar');
    control.plug('secondCollar');
    const counts = { cancelled: 0, finished: 0 };
    const cancelled = Data.downloadData(collar, 'GPS', ({ data }) => {
      counts.cancelled += data.length;
      cancelled.cancel();
    });
    const finished = Data.downloadData(
      contextOf('secondCollar'),
      'GPS',
      ({ data }) => (counts.finished += data.length),
    );
    // Both calls are started before either is awaited, so the two downloads run side by side and
    // mixed-up events would show in the counts.
    const results = await Promise.all([cancelled.call(), finished.call()]);
    expect(results.map(({ error }) => error?.kind)).toEqual(['Canceled', undefined]);
    // The count of 8 shows that nothing more was counted for the first download after its cancel,
    // while the second has to deliver every record its device holds.
    expect(counts).toEqual({ cancelled: 8, finished: control.inspect('secondCollar').records['GPS'] });
  });
});
