/*
 * Reaches one simulated collar over the USB cable and a Bluetooth stick at the same time, which
 * gives two live records of the same device. The tests change the collar over the cable and expect
 * the record behind the stick to follow, also when its read began before the change or the cable
 * is pulled. Stalled cloud requests, spies and device faults fix the moment at which the two links
 * get in each other's way.
 */
import { expect, test, vi } from 'vitest';
import type { OfflineCommandDto } from '#common/records/schedules/command';
import { ItemDao } from '#desktop/database/dao/item.dao';
import { UtilHardware } from '#desktop/device-facts/util.hardware';
import { parameterValue } from '#stand-ins/demo/catalogue/parameters';
import { ReadInterfaceHardware } from '../interface/read-interface.hardware';
import { hourlyFixes, userValue } from '../testing/use-pipeline';
import { ConnectionService as service } from './connection.service';
import { BluetoothConnection } from './managers/bluetooth.connection';
import { useConnections } from './testing/use-connections';

const { cloud, control, plug } = await useConnections();

/**
 * A record that is still loading is left out, so an empty list can also mean that a link has not
 * finished its read.
 */
const recordsOf = (id: number) =>
  service.getDevices().filter(({ deviceId, isLoading }) => deviceId === id && !isLoading);

/** What the records of both links say of the device. */
function told(id: number) {
  // Type and time belong to the link and differ by nature. The rest has to be equal, with the
  // mortality entry taken out of the amounts.
  const [first, second] = recordsOf(id).map(({ type: _type, time: _time, availableData, ...facts }) => ({
    ...facts,
    amounts: availableData?.filter(({ type }) => type !== 'MORTALITY'),
  }));
  return { first, second };
}

async function reachOverBoth() {
  await control.setRange({ device: 'collar', link: 'stick', inRange: true });
  const collar = await plug('collar');
  control.plug('bluetoothStick');
  // The cable comes first in the list and the stick second; told and the last test pick the
  // records by this order.
  await expect.poll(() => recordsOf(41001).map(({ type }) => type)).toEqual(['USB', 'BLUETOOTH']);
  return collar;
}

test('what a collar takes, loses or tells over the cable is also known of it behind the stick', async () => {
  const collar = await reachOverBoth();
  const steps: [string, () => Promise<unknown>][] = [
    ['parameters', () => service.writeParameter(collar, [userValue(4, 2, '3'), userValue(14, 1, '0')])],
    ['a schedule', () => service.writeSchedule(collar, hourlyFixes())],
    ['no fence', () => service.resetVirtualFence(collar)],
    ['a download', () => service.readData(collar, 'POSITION')],
    ['factory values', () => service.resetParameter(collar)],
    ['a deletion', () => service.deleteData(collar)],
  ];
  // The steps run on the same collar, so each starts from what the one before has left. The name
  // in expect tells which step failed.
  for (const [name, step] of steps) {
    await step();
    const { first, second } = told(41001);
    expect(second, name).toEqual(first);
  }
});

test('what a collar takes over the cable is known behind the stick, whose read still waits for the cloud', async () => {
  await control.setRange({ device: 'collar', link: 'stick', inRange: true });
  const collar = await plug('collar');
  // Drops the requests of the cable's read, so that the poll below sees only the one that the
  // stick's read sends.
  cloud.control.clearRequests();
  cloud.control.addFault({ path: 'commands/offline', stall: true, times: 1 });
  control.plug('bluetoothStick');
  const told = () => cloud.control.requests('commands/offline').map(({ body }) => JSON.parse(body).idDevice);
  // Once this request has arrived, the stick's read is held at the cloud, and the changes that
  // follow are newer than what it has read.
  await expect.poll(told).toEqual([41001]);
  const [power, schedule] = [userValue(4, 2, '3'), hourlyFixes()];
  await service.writeParameter(collar, [power]);
  await service.writeSchedule(collar, schedule);
  control.unplug('collar');
  // The cable's record is gone and the stick's is still loading, so neither is listed.
  await expect.poll(() => recordsOf(41001)).toEqual([]);
  // Lets the held request go on. The record that appears must know both changes, although the
  // cable is no longer there to tell them.
  cloud.control.clearFaults();
  await expect.poll(() => recordsOf(41001).map(({ type }) => type)).toEqual(['BLUETOOTH']);
  const [{ device }] = recordsOf(41001);
  expect(device?.parameterDataList).toContainEqual(power);
  expect(device?.schedules).toContainEqual(schedule);
});

test('what was read behind the stick before a change over the cable does not undo it', async () => {
  await control.setRange({ device: 'collar', link: 'stick', inRange: true });
  const collar = await plug('collar');
  const [power, schedule] = [userValue(4, 2, '3'), hourlyFixes()];
  const { device } = ReadInterfaceHardware;
  // The collar is already connected over the cable, so the one replaced read is that of the stick.
  // It takes the telemetry first, then changes the collar over the cable, and only then hands over
  // what has become outdated.
  vi.spyOn(ReadInterfaceHardware, 'device').mockImplementationOnce((reference) => {
    const reading = device(reference);
    const { call } = reading;
    return Object.assign(reading, {
      async call() {
        const telemetry = await call();
        await service.writeParameter(collar, [power]);
        await service.writeSchedule(collar, schedule);
        await service.deleteData(collar);
        return telemetry;
      },
    });
  });
  control.plug('bluetoothStick');
  await expect.poll(() => recordsOf(41001).map(({ type }) => type)).toEqual(['USB', 'BLUETOOTH']);
  const stored = await ItemDao.get('collar', 41001);
  // Three places are compared: the stored collar and the record of each link.
  for (const settings of [stored, ...recordsOf(41001).map((record) => record.device)]) {
    expect(settings?.parameterDataList).toContainEqual(expect.objectContaining(power));
    expect(settings?.schedules).toContainEqual(expect.objectContaining({ scheduleType: 'GPS', userDefined: true }));
  }
  const reports: OfflineCommandDto[] = cloud.control.requests('commands/offline').map(({ body }) => JSON.parse(body));
  // An earlier report may still hold the old value; the last one has to carry the new.
  expect(parameterValue(reports.at(-1)?.parameterDataList, 4, 2)).toBe('3');
  const amounts = recordsOf(41001).map((record) => UtilHardware.hasData(record, 'POSITION'));
  expect(amounts).toEqual([false, false]);
});

test('when the cable is pulled in the middle of a change, the collar is read anew behind the stick', async () => {
  const collar = await reachOverBoth();
  const power = userValue(4, 2, '3');
  control.addFault({ device: 'collar', kind: 'silence', after: 1 });
  const write = service.writeParameter(collar, [power]);
  const held = () => control.inspect('collar').parameters['132:2'];
  // Waits until the collar itself holds the value, so the cable is pulled after the change was
  // taken but before the write has ended.
  await expect.poll(held).toBe('3');
  control.unplug('collar');
  // On a busy computer the cable goes before the collar has fallen silent.
  control.clearFaults('collar');
  await expect(write).rejects.toBe('lost connection to the device (the device may have taken the change)');
  // The write failed, so the value can be known only from the collar. The single entry is the
  // record behind the stick.
  const known = () => recordsOf(41001).map(({ device }) => parameterValue(device?.parameterDataList, 4, 2));
  await expect.poll(known).toEqual(['3']);
});

test('a download over the cable goes on when the stick loses its collar', async () => {
  const collar = await reachOverBoth();
  // Slows the collar down, so that the download is still under way when the stick loses it.
  control.setDelay({ device: 'collar', milliseconds: 100 });
  const read = service.readData(collar, 'POSITION');
  // Index 1 is the stick's record. OpenCalls.cancelOver compares the type of the link besides the
  // device, so a call over the cable is not among those it ends.
  BluetoothConnection.disconnectDevice(recordsOf(41001)[1]);
  expect(await read).toMatchObject({ type: 'POSITION' });
});
