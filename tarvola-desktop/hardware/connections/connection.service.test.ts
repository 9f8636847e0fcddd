/*
 * Drives the connection service through its requests while `control` plays the devices and
 * `cloud.control` the server. A typical test plugs a collar, sets a delay or a fault or pulls the
 * cable, and then compares the answer of the request with the messages in `sent`, the device list,
 * the local database and the state inside the simulated collar. Many steps depend on timing: a
 * promise is kept without awaiting it, so that a cancel, an unplug or a logout can fall into the
 * middle of the request. `expect.poll` and `whenSent` wait for work that goes on after a request
 * has answered.
 */
import { expect, test, vi } from 'vitest';
import { Check } from '#desktop/database/checks/check';
import { ItemDao } from '#desktop/database/dao/item.dao';
import { SyncDao } from '#desktop/database/dao/sync.dao';
import { PositionEntity } from '#desktop/database/entities/events/position.entity';
import { DeleteQuery } from '#desktop/database/queries/delete.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { Lib } from '#desktop/support/lib';
import { parameterValue } from '#stand-ins/demo/catalogue/parameters';
import { ServiceHardware } from '../service.hardware';
import { hourlyFixes, userValue } from '../testing/use-pipeline';
import { ConnectionService as service } from './connection.service';
import { useConnections } from './testing/use-connections';

const { cloud, control, awake, find, listed, plug, run, sent, whenSent } = await useConnections();
const success = { success: true };
/**
 * Most device requests resolve to this shape when they fail. `writeParameter` and `readData`
 * reject with the bare message instead, which is why the tests below use `rejects` for those two.
 */
const failure = (error: string) => ({ success: false, error });
const point = (latitude: number, longitude: number) => ({ latitude, longitude });

test('a plugged collar is announced, read, set to the right time, reported to the cloud, and goes with its cable', async () => {
  control.skewClock({ device: 'collar', seconds: 300 });
  const collar = await plug('collar');
  expect(sent('onDeviceLoading')).toEqual([[{ deviceId: 41001, type: 'USB', isLoading: true }]]);
  expect(sent('onDeviceConnect')).toEqual([[collar]]);
  expect(collar).toMatchObject({ read: true, write: true, mainVoltage: expect.any(Number) });
  expect(Math.abs(control.inspect('collar').clockSkew)).toBeLessThan(60_000);
  // Polled, because nothing awaited so far covers the report to the cloud, which may arrive after
  // the connect message.
  await expect.poll(() => cloud.control.requests('commands/offline')).toHaveLength(1);

  await SyncDao.disableCollarSync(41001);
  // `collar` was fetched before the call, so this also proves that the live record is changed in
  // place and not replaced by a copy.
  expect(collar.device?.disableSync).toBe(true);
  control.unplug('collar');
  await whenSent('onDeviceDisconnect');
  expect(service.getDevices()).toEqual([]);
});

test('a device that cannot be read hides no other', async () => {
  // 99 refusals outlast the repeated attempts to read, so this collar never reaches the list. That
  // is also why it is plugged through `control`, without waiting for a connection.
  control.addFault({ device: 'collar', kind: 'refused', command: 'readTelemetry', times: 99 });
  control.plug('collar');
  control.plug('unsupported');
  await plug('secondCollar');
  // Each entry of `sent` is the argument list of one message. An empty one names no device, which
  // tells the pages that nothing is being loaded any more.
  expect(sent('onDeviceLoading')).toContainEqual([]);
  // The unsupported device is listed with id 0 and the second collar with 41003, while 41001 is
  // missing. Sorting makes the check independent of which device was ready first.
  await expect
    .poll(() =>
      service
        .getDevices()
        .map(({ deviceId }) => deviceId)
        .sort(),
    )
    .toEqual([0, 41003]);
});

test('a collar that is unplugged while it is read again stays away, and is read afresh when it returns', async () => {
  const collar = await plug('collar');
  // Holds a report to the cloud open for 1.5 seconds, which leaves time to pull the cable before
  // the reload has ended.
  cloud.control.addFault({ path: 'commands/offline', delayMs: 1500 });
  const reload = service.reloadDevice(collar);
  await expect.poll(() => cloud.control.requests('commands/offline').length).toBeGreaterThan(0);
  control.unplug('collar');
  await whenSent('onDeviceDisconnect');
  await reload;
  expect(service.getDevices()).toEqual([]);
  expect(sent('onDeviceReload')).toEqual([]);
  // A new object is expected, so nothing that the interrupted reload left in the old connection
  // can carry over.
  expect(await plug('collar')).not.toBe(collar);
});

test('a collar that is unplugged while its schedules are read leaves once', async () => {
  const collar = await plug('collar');
  const { schedule } = ServiceHardware.read;
  // Pulls the cable from inside the read and then lets the real read run into the missing device.
  // The loss is thus noticed twice, by the link and by the failing read, yet the pages may be told
  // once.
  vi.spyOn(ServiceHardware.read, 'schedule').mockImplementationOnce(async (...request) => {
    control.unplug('collar');
    await whenSent('onDeviceDisconnect');
    return schedule(...request);
  });
  expect(await service.reloadDevice(collar)).toMatchObject({ success: false });
  expect(service.getDevices()).toEqual([]);
  expect(sent('onDeviceDisconnect')).toEqual([[collar]]);
});

test('what a collar takes while the links end is stored', async () => {
  const collar = await plug('collar');
  control.setDelay({ device: 'collar', milliseconds: 300 });
  const power = userValue(4, 2, '3');
  // Not awaited: with 300 ms of delay the write is still under way when the logout begins.
  const write = service.writeParameter(collar, [power]);
  await service.unset();
  const { parameterDataList } = await ItemDao.get('collar', 41001);
  // Both places are compared in one assertion, the collar itself and the local database, since a
  // logout must not leave them with different values.
  expect([control.inspect('collar').parameters['132:2'], parameterDataList]).toEqual([
    '3',
    expect.arrayContaining([expect.objectContaining(power)]),
  ]);
  // Awaited last on purpose. Had the write been awaited before the checks above, they would no
  // longer prove that `unset` itself waits for it.
  expect(await write).toEqual(success);
});

test('writes reach the device, and lock only their own collar', async () => {
  const [collar, other] = [await plug('collar'), await plug('secondCollar')];
  // The inside point must lie within the fence. At latitude 60.5 this triangle reaches from
  // longitude 10.25 to 10.75, so 10.5 is well inside.
  const fence = [{ insidePoint: point(60.5, 10.5), fencePoints: [point(60, 10), point(61, 10.5), point(60, 11)] }];
  // All three start together. The first takes the lock of `collar`, so the second is turned away
  // at once instead of being queued, while the third uses another collar and is not affected.
  expect(
    await Promise.all([
      service.writeParameter(collar, [userValue(4, 1, '150123000')]),
      service.writeSchedule(collar, hourlyFixes()),
      service.writeSchedule(other, hourlyFixes()),
    ]),
  ).toEqual([success, failure('UsbConnection already in use'), success]);
  expect(await service.writeVirtualFence(collar, fence)).toEqual(success);
  expect(await service.reloadDevice(collar)).toEqual(success);
  expect(sent('onDeviceReload')).toEqual([[find('collar')]]);
  expect(parameterValue(find('collar')?.device?.parameterDataList, 4, 1)).toBe('150123000');
  expect(find('collar')?.device?.virtualFenceConstructionRules).toMatchObject(fence);

  // An empty list of rules takes the reset path of the same method, so this is how a fence is
  // removed.
  expect(await service.writeVirtualFence(collar, [])).toEqual(success);
  expect(await service.deleteData(collar)).toEqual(success);
  expect(find('collar')?.device?.virtualFenceConstructionRules ?? []).toEqual([]);
  await expect(service.readData(collar, 'POSITION')).rejects.toBe('not found');
});

test('a deletion that fails half-way leaves no old amounts behind', async () => {
  const collar = await plug('collar');
  // Lets five erase commands through before one is refused, so the collar is left partly erased.
  control.addFault({ device: 'collar', kind: 'refused', command: 'erase', after: 5 });
  expect(await service.deleteData(collar)).toMatchObject({ success: false });
  // The request has already answered with a failure. The new reading follows on its own and
  // replaces the amounts known from before the deletion.
  await expect.poll(() => sent('onDeviceReload')).toEqual([[find('collar')]]);
  // The `MIT` records are still there while the positions are gone, which shows that the deletion
  // really stopped half-way.
  expect(control.inspect('collar').records).toMatchObject({ MIT: expect.any(Number) });
  await expect(service.readData(collar, 'POSITION')).rejects.toBe('not found');
});

test.each([
  { change: 'a deletion', faults: [{ kind: 'refused', command: 'readTelemetry', times: 2 }] },
  { change: 'a write without an answer', faults: [{ kind: 'silence', command: 'readTelemetry', times: 2 }] },
] as const)('after $change, a collar that cannot be read at once is read later', async ({ change, faults }) => {
  const collar = await plug('collar');
  // Added after the plug, so that the first reading succeeds and the faults hit the readings that
  // follow the change.
  for (const fault of faults) control.addFault({ device: 'collar', ...fault });
  if (change === 'a deletion') expect(await service.deleteData(collar)).toEqual(success);
  else await expect(service.writeParameter(collar, [userValue(4, 2, '3')])).rejects.toMatch(/lost connection/);
  // Nothing has been announced when the request ends, because the readings made at once have
  // failed. The message awaited next comes from a later attempt, and the checks after it depend on
  // that one.
  expect(sent('onDeviceReload')).toEqual([]);
  await whenSent('onDeviceReload');
  if (change === 'a deletion') await expect(service.readData(collar, 'POSITION')).rejects.toBe('not found');
  else expect(parameterValue(find('collar')?.device?.parameterDataList, 4, 2)).toBe('3');
});

test('a deletion that loses its collar on the way may have erased it', async () => {
  const collar = await plug('collar');
  const recorded = Object.keys(control.inspect('collar').records);
  control.setDelay({ device: 'collar', milliseconds: 120 });
  const deletion = service.deleteData(collar);
  // Waits until at least one kind of record has vanished. Unplugging earlier would test a deletion
  // that has changed nothing.
  await expect.poll(() => Object.keys(control.inspect('collar').records)).not.toEqual(recorded);
  control.unplug('collar');
  expect(await deletion).toEqual(failure('lost connection to the device (the device may have taken the change)'));
});

test('a change that the codec or only the cloud refuses leaves no doubt', async () => {
  const collar = await plug('collar');
  const write = (data: string) => service.writeParameter(collar, [userValue(4, 1, data)]);
  // `[^(]*$` allows no opening bracket after the matched text, so the addition "(the device may
  // have taken the change)" must be absent. The value is refused before it reaches the collar.
  await expect(write('110000000')).rejects.toMatch(/Beacon Frequency[^(]*$/);
  cloud.control.addFault({ path: 'commands/offline', status: 400 });
  await expect(write('150123000')).rejects.toMatch(/400[^(]*$/);
  expect([sent('onDeviceReload'), sent('onDeviceDisconnect')]).toEqual([[], []]);
  // The cloud refused the report, but the collar had already taken the value, so the connection
  // must show it although the write was rejected.
  expect(parameterValue(find('collar')?.device?.parameterDataList, 4, 1)).toBe('150123000');
});

test.each([
  ['refused', 'Device error: The device refused the command.'],
  ['silence', 'lost connection to the device (the device may have taken the change)'],
] as const)('a change that ends with "%s" after the collar has taken it becomes known', async (kind, failure) => {
  const collar = await plug('collar');
  // Drops what was reported when the collar connected, so that the first report found below
  // belongs to the change.
  cloud.control.clearRequests();
  // The fault hits the reading that follows the write and not the write itself, so the collar
  // holds the new value although the request fails.
  control.addFault({ device: 'collar', kind, command: 'readTelemetry' });
  await expect(service.writeParameter(collar, [userValue(4, 2, '3')])).rejects.toBe(failure);
  await expect.poll(() => sent('onDeviceReload')).toEqual([[collar]]);
  const [report] = cloud.control.requests('commands/offline').map(({ body }) => JSON.parse(body));
  const settings = [collar.device, await ItemDao.get('collar', 41001), report];
  // Three holders must agree on the new value: the live connection, the local database and the
  // report to the cloud.
  expect(settings.map((told) => parameterValue(told?.parameterDataList, 4, 2))).toEqual(['3', '3', '3']);
  expect(sent('onDeviceDisconnect')).toEqual([]);
});

test('a refused request leaves neither lock nor power-save block behind', async () => {
  const [collar, inBootloader] = [await plug('collar'), await plug('bootloaderCollar')];
  // Starts from one user value and overrides single fields, so that each refusal below has one
  // cause.
  const write = (value: object) => service.writeParameter(collar, [{ ...userValue(2, 4, '3'), ...value }]);
  await expect(write({ isUserData: false })).rejects.toBe('cannot write factory parameter');
  await expect(write({ parameterId: 'other' })).rejects.toBe('parameter is not writeable');
  await expect(write(userValue(14, 2, '3555'))).rejects.toBe('Need at least device manager permission to Camera 3555.');
  // A schedule without rules counts as a reset, and this type cannot be reset, hence a message
  // about resetting in answer to a write.
  expect(await service.writeSchedule(collar, { scheduleType: 'GPS', rules: [] })).toEqual(
    failure('cannot reset this schedule type'),
  );
  expect(await service.resetParameter(inBootloader)).toEqual(failure('unauthorized'));
  expect(await service.loadDevice(collar)).toEqual(failure('unauthorized'));
  // No listed device has the id 7, so the request is answered as if the device had gone.
  expect(await service.reloadDevice({ ...collar, deviceId: 7 })).toEqual(failure('lost connection to the device'));
  Lib.appType = 'prod';
  expect(await service.downgradeFirmwareDev(collar)).toEqual(failure('unauthorized'));
  expect(() => service.cancel(collar)).toThrow('not found');
  expect(awake.size).toBe(0);
  // Proves that the lock is free: had one of the refused requests on this collar kept it, this one
  // would be told that the connection is in use.
  expect(await service.resetParameter(collar)).toEqual(success);
});

test('a download is listed while it runs, and a cancelled one frees the lock', async () => {
  const collar = await plug('collar');
  // Empties the table, so that the count at the end covers this collar's download alone.
  await DeleteQuery.all(PositionEntity);
  control.setDelay({ device: 'collar', milliseconds: 300 });
  const download = service.readData(collar, 'POSITION');
  await whenSent('onProgress');
  expect(service.getActiveDownloads()).toEqual([{ deviceId: 41001, dataType: 'POSITION' }]);
  expect(awake.size).toBe(1);
  service.cancel(collar);
  await expect(download).rejects.toBe('cancel');

  control.setDelay({ device: 'collar', milliseconds: 0 });
  expect(await service.readData(collar, 'POSITION')).toMatchObject({ latestRead: expect.any(String) });
  expect(sent('onProgress').at(-1)?.slice(0, 2)).toEqual([{ deviceId: 41001, deviceType: collar.deviceType }, 100]);
  // The cancelled attempt came first, so equal numbers show that it left no doubled positions and
  // caused no gaps.
  expect(await SelectQuery.count.all(PositionEntity)).toBe(control.inspect('collar').records['GPS']);
});

test('a motion download can be cancelled while it is prepared, and a second one fetches nothing', async () => {
  const collar = await plug('secondCollar');
  const cancelled = service.readData(collar, 'ACCELERATION');
  // Follows in the same tick, before the download has had a chance to ask the device for anything.
  service.cancel(collar);
  await expect(cancelled).rejects.toBe('cancel');
  await service.readData(collar, 'ACCELERATION');
  const reports = sent('onProgress').length;
  expect(reports).toBeGreaterThan(1);
  expect(await service.readData(collar, 'ACCELERATION')).toMatchObject({ latestRead: expect.any(String) });
  // One report, 100 percent with both amounts at 0, is all that the second download sends, since
  // everything is already stored.
  expect(sent('onProgress').slice(reports)).toMatchObject([[{ deviceId: 41003 }, 100, 0, 0]]);
  expect(service.getActiveDownloads()).toEqual([]);
});

test('the live monitor sends samples until it is cancelled, and is no download', async () => {
  const collar = await plug('collar');
  const monitor = service.motionMonitor(collar, 'ACC');
  await whenSent('onMotionData');
  expect(service.getActiveDownloads()).toEqual([]);
  service.cancel(collar);
  // Cancelling is the normal end of the monitor, so it resolves with its samples, whereas a
  // cancelled download rejects.
  expect(await monitor).not.toHaveLength(0);
});

test('a logout cancels the download, and the next login lists each device once', async () => {
  const collar = await plug('collar');
  control.setDelay({ device: 'collar', milliseconds: 300 });
  const download = service.readData(collar, 'POSITION');
  await whenSent('onProgress');
  // Not awaited: the download must be cancelled and the list emptied without the caller waiting
  // for the logout.
  service.unset();
  await expect(download).rejects.toBe('cancel');
  expect(service.getDevices()).toEqual([]);

  control.setDelay({ device: 'collar', milliseconds: 0 });
  // Two callers at once must share one start. The first collar stayed plugged in, so the start has
  // to find it without a new plug event.
  await Promise.all([service.start(), service.start()]);
  await plug('secondCollar');
  expect(service.getDevices().map(({ deviceId }) => deviceId)).toEqual([41001, 41003]);
  expect(sent('onDeviceConnect')).toMatchObject([[{ deviceId: 41001 }], [{ deviceId: 41003 }]]);
});

test('a logout also cancels a download that has not reached its device yet', async () => {
  const collar = await plug('collar');
  const download = service.readData(collar, 'POSITION');
  service.unset();
  await expect(download).rejects.toBe('cancel');
});

test('a firmware update asks for the magnet, and ends with the device read again', async () => {
  const collar = await plug('collar');
  control.setMagnet({ device: 'collar', isOn: false });
  expect(await service.updateFirmware(collar)).toEqual(
    failure('Please attach the magnet to Collar 41001 when loading firmware.'),
  );
  control.setMagnet({ device: 'collar', isOn: true });
  // The same request succeeds once the magnet is on, so the refusal before has also given the lock
  // back.
  expect(await service.updateFirmware(collar)).toEqual(success);
  expect(sent('onProgress').at(-1)?.[1]).toBe(100);
  expect(find('collar')?.firmwareVersion?.id).toBe(Check.found(collar.newestFirmwareVersion).id);
});

test('after a synchronisation only a device whose rights have changed is read again', async () => {
  const [collar, other] = [await plug('collar'), await plug('secondCollar')];
  // Falsifies the rights, so that the synchronisation finds a difference and reads this collar
  // again. The other one merely lacks its newest version, which is filled in without a reading.
  collar.write = false;
  other.newestFirmwareVersion = undefined;
  await service.reloadSync();
  expect(sent('onDeviceReload')).toMatchObject([[{ deviceId: 41001, write: true }]]);
  expect((await listed('secondCollar')).newestFirmwareVersion).toBeDefined();
});

test('a synchronisation changes what is shown of a connected collar, but not the settings that the collar holds', async () => {
  const collar = await plug('collar');
  // A deep copy, because the synchronisation may change the live record in place and the
  // comparison would then be made with itself.
  const held = structuredClone(collar.device);
  const [value, ...others] = Check.found(held?.parameterDataList);
  const parameterDataList = [{ ...value, data: '7' }, ...others];
  // Differs from the collar in its name and in its settings: one changed parameter, no schedules
  // and no fence. The name alone may come through.
  const record = { id: 41001, name: 'Luna', parameterDataList, schedules: [], virtualFenceConstructionRules: [] };
  cloud.control.putItem({ kind: 'collar', record });
  await run();
  await service.reloadSync();
  const { schedules, virtualFenceConstructionRules } = Check.found(held);
  expect(find('collar')?.device).toMatchObject({
    name: 'Luna',
    parameterDataList: held?.parameterDataList,
    schedules,
    virtualFenceConstructionRules,
  });
});
