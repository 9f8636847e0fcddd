/*
 * Drives DeviceConnectionService through a fake shell: a test supplies a device list or emits a
 * shell event, lets things settle, and then checks the signals, the dialogs on screen and the
 * calls the shell received. The closing table checks on its own how device ids are drawn from
 * dialog data, which decides the dialogs that close when a device leaves.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { beforeEach, expect, test, vi } from 'vitest';
import type { DeviceConnection } from '#common/records/devices/connection';
import { checkLocalStorageVersion } from '#web/core/storage/storage-version';
import { eventually, settle, texts } from '#web/shared/testing/screen';
import { connectDevices, connectedCollar, firmware } from '../testing/connected-devices';
import { extractDialogDeviceIds } from './dialog-device-ids';

const outdated = { newestFirmwareVersion: firmware(2) };
const foreign = { read: false, write: false, upload: false };
const dialogs = () => texts('quillmark-dialog-wrapper');

// The opt-out test stores a flag that would silence the firmware offer in a later test.
beforeEach(() => {
  localStorage.clear();
  checkLocalStorageVersion();
});

test('the first list is greeted once, and a device that leaves takes only its own dialog along', async () => {
  // Device 11 is due a firmware offer and 12 a permission request. 13 may not be written to, 14 is
  // a configuration device, and 15 is still being read, so these three open nothing.
  const devices = [
    connectedCollar(11, outdated),
    connectedCollar(12, foreign),
    connectedCollar(13, { ...outdated, write: false }),
    connectedCollar(14, { ...foreign, deviceItem: 'configurationDevice' }),
    connectedCollar(15, { ...foreign, isLoading: true }),
  ];
  const { connections, relist, disconnect } = await connectDevices(devices);
  await relist(devices);
  // Opens no second dialog, because the request made when 12 arrived already counts as the initial
  // one.
  connections.initialPermissionRequest();
  await settle();

  expect(TestBed.inject(Router).url).toBe('/local');
  expect(connections.deviceConnections().map(({ deviceId }) => deviceId)).toEqual([11, 12, 13, 14]);
  expect(dialogs()).toEqual([
    expect.stringContaining('New Firmware available for Collar 11'),
    expect.stringContaining('12'),
  ]);

  await disconnect(devices[1]);
  await eventually(() => expect(dialogs()).toEqual([expect.stringContaining('Collar 11')]));
});

test('a device counts once and is greeted once, however many links and notifications bring it', async () => {
  const devices = [connectedCollar(11, outdated), connectedCollar(12, foreign)];
  const { shell, connections, relist } = await connectDevices(devices);
  const arrive = (device: DeviceConnection) => shell.emit('connection', 'onDeviceConnect', device);
  devices.forEach(arrive);
  // The same ids over a second link. The list keeps the first link of each device, hence the
  // comparison with the original devices below.
  const byRadio = devices.map((device): DeviceConnection => ({ ...device, type: 'UHF' }));
  await relist([...devices, ...byRadio]);
  byRadio.forEach(arrive);
  await settle();
  expect(dialogs()).toHaveLength(2);
  expect(connections.deviceConnections()).toEqual(devices);
});

test('no firmware is offered after the user has opted out', async () => {
  // Set before connecting, because the offer is made while the first list is taken in.
  localStorage.setItem('doNotShowFirmwarePopup', 'true');
  await connectDevices([connectedCollar(11, outdated)]);
  expect(dialogs()).toEqual([]);
});

test('the devices that a Bluetooth stick brings along are listed', async () => {
  const { shell, connections } = await connectDevices([]);
  // Served after the empty first list, so the device can come in only through the refresh that the
  // stick's event starts.
  shell.serve({ connection: { getDevices: () => [connectedCollar(11, { type: 'BLUETOOTH' })] } });
  shell.emit('connection', 'onBluetoothStickConnect', 1);
  await settle();
  expect(connections.deviceConnections()).toHaveLength(1);
  expect(shell.callsTo('connection', 'stopNativeBleScan')).toHaveLength(1);
});

test('a load shows as running through refreshes, and after its failure can be tried again', async () => {
  const heard = connectedCollar(11, { type: 'BLUETOOTH', isNotLoaded: true });
  // Stays pending until rejected, which lets a refresh fall into the middle of the load.
  const load = Promise.withResolvers<never>();
  const { connections, relist } = await connectDevices([heard], { connection: { loadDevice: () => load.promise } });
  const afterLoad = vi.fn();

  connections.loadDevice(heard, afterLoad);
  // The shell's list does not carry the loading mark; the service puts it back for ids that it is
  // still loading.
  await relist([heard]);
  expect([connections.find(11)?.isLoading, connections.reloadingBleCount()]).toEqual([true, 1]);

  load.reject('out of reach');
  // The failure leads to a refresh before the callback runs, and the mark is taken off so that the
  // device can be loaded again.
  await eventually(() => expect(afterLoad).toHaveBeenCalledWith({ ...heard, isLoading: false }));
  expect([connections.reloadingDeviceIds(), connections.reloadingDeviceId()]).toEqual([[], undefined]);
});

// The scan goes on while another native Bluetooth device is listed or the page is one that looks
// for devices.
test.each([
  { address: '/map', others: [], stops: 1 },
  { address: '/map', others: [connectedCollar(12, { type: 'NATIVE_BLUETOOTH' })], stops: 0 },
  { address: '/local', others: [], stops: 0 },
])('a device leaving on $address stops the scan $stops time(s)', async ({ address, others, stops }) => {
  const leaving = connectedCollar(11, { type: 'NATIVE_BLUETOOTH' });
  const { shell, disconnect } = await connectDevices([leaving, ...others]);
  // Comes after connecting, since greeting the first device moves the router to /local.
  await TestBed.inject(Router).navigateByUrl(address);
  await disconnect(leaving);
  expect(shell.callsTo('connection', 'stopNativeBleScan')).toHaveLength(stops);
});

// A deviceId wins over selectedCollarIds, and those win over collars unless the selection is
// empty. Lists are flattened, and a collar without an id is skipped.
test.each([
  { data: undefined, ids: [] },
  { data: 'BLUETOOTH', ids: [] },
  { data: [{ ids: [1, 2] }, { ids: [3] }], ids: [1, 2, 3] },
  { data: { deviceId: 4, selectedCollarIds: [5] }, ids: [4] },
  { data: { selectedCollarIds: [5], collars: [{ id: 6 }] }, ids: [5] },
  { data: { selectedCollarIds: [], collars: [{ id: 6 }, {}] }, ids: [6] },
])('a dialog with $data belongs to $ids', ({ data, ids }) => expect(extractDialogDeviceIds(data)).toEqual(ids));
