import { expect, test, vi } from 'vitest';
import { Lib } from '#desktop/support/lib';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { ReadPipeHardware } from '../../pipes/read-pipe.hardware';
import { hourlyFixes, userValue } from '../../testing/use-pipeline';
import { ConnectionService as service } from '../connection.service';
import { useConnections } from '../testing/use-connections';
import { MagnetGuide } from './magnet-guide';
import { RFConnection } from './rf.connection';

const { cloud, control, windows, find, listed, sent, whenSent } = await useConnections();
const device = 'secondCollar';

function hear() {
  control.plug('radioStick');
  control.setMagnet({ device, isOn: false });
  return listed(device);
}

async function expectListening() {
  RFConnection.connections = [];
  expect(await hear()).toMatchObject({ isNotLoaded: true });
}

test('closing the "Connecting" window cancels the call, and the stick listens again', async () => {
  const heard = await hear();
  expect(heard).toMatchObject({ type: 'UHF', isNotLoaded: true });
  control.setMagnet({ device, isOn: true });
  const prompts = vi.spyOn(ProgressWindowService, 'rfConnection');
  const loading = service.loadDevice(heard);
  await expect.poll(() => windows.at(-1)?.title).toBe('Connecting');
  expect(prompts.mock.calls[0][0]).toBe(`Remove magnet from ${heard.deviceType?.name} 41003 to load device.`);
  expect(await service.connectRfDevice()).toEqual({ success: false, error: 'RFConnection already in use' });
  windows.at(-1)?.close();
  expect(await loading).toEqual({ success: false, error: 'cancel' });
  await expectListening();
});

test('whoever asks again for the next collar shares the call, and its window ends it for all', async () => {
  await hear();
  control.setMagnet({ device, isOn: true });
  const calls = [service.connectRfDevice(), service.connectRfDevice()];
  await expect.poll(() => ProgressWindowService.isOpen('Connecting')).toBe(true);
  ProgressWindowService.close();
  const cancelled = { success: false, error: 'cancel' };
  expect(await Promise.all(calls)).toEqual([cancelled, cancelled]);
});

test('a call that waits for its collar ends with the login, also without its window', async () => {
  const heard = await hear();
  control.setMagnet({ device, isOn: true });
  const loading = service.loadDevice(heard);
  await expect.poll(() => ProgressWindowService.isOpen('Connecting')).toBe(true);
  ProgressWindowService.sync({ text: 'Synchronizing' });
  await service.unset();
  expect(await loading).toEqual({ success: false, error: 'cancel' });
  ProgressWindowService.close();
});

test('a loaded collar is written and read, and a refused value does not leave the stick deaf', async () => {
  const heard = await hear();
  expect(await service.loadDevice(heard)).toEqual({ success: true });
  expect(sent('onDeviceReload')).toMatchObject([[{ deviceId: 41003, write: true }]]);
  expect(await service.loadDevice(heard)).toEqual({ success: false, error: 'invalid input' });
  expect(await service.writeParameter(heard, [userValue(2, 4, '3')])).toEqual({ success: true });
  expect(await service.readData(heard, 'POSITION')).toMatchObject({ type: 'POSITION' });
  expect(await service.deleteData(heard)).toMatchObject({ success: false });
  await expect(service.writeParameter(heard, [userValue(4, 1, '110000000')])).rejects.toMatch('Beacon Frequency');
  await expectListening();

  control.unplug('radioStick');
  await whenSent('onRFStickDisconnect');
  expect(find(device)).toBeUndefined();
  expect(ProgressWindowService.isOpen()).toBe(false);
});

test('after a change without an answer nobody claims to know what the collar holds', async () => {
  const heard = await hear();
  await service.loadDevice(heard);
  const write = () => service.writeParameter(heard, [userValue(4, 2, '3')]);

  control.setMagnet({ device, isOn: true });
  const cancelled = write();
  await expect.poll(() => ProgressWindowService.isOpen('Connecting')).toBe(true);
  ProgressWindowService.close();
  await expect(cancelled).rejects.toBe('cancel');
  expect(find(device)).not.toHaveProperty('isNotLoaded');

  control.setMagnet({ device, isOn: false });
  control.addFault({ device, kind: 'refused', command: 'writeParameters' });
  await expect(write()).rejects.toBe('Device error: The device refused the command.');
  expect(find(device)).not.toHaveProperty('isNotLoaded');
  control.addFault({ device, kind: 'silence', after: 1 });
  await expect(write()).rejects.toBe('lost connection to the device (the device may have taken the change)');
  expect(await listed(device)).toHaveProperty('isNotLoaded', true);
});

test('closing the window ends a read that has lost its collar half-way, and the stick listens again', async () => {
  const heard = await hear();
  const { deviceSchedules } = ReadPipeHardware;
  vi.spyOn(ReadPipeHardware, 'deviceSchedules').mockImplementationOnce(async (connection) => {
    await control.setRange({ device, link: 'radio', inRange: false });
    setTimeout(() => ProgressWindowService.close(), 100);
    return deviceSchedules(connection);
  });
  expect(await service.loadDevice(heard)).toEqual({ success: false, error: 'cancel' });
  await control.setRange({ device, link: 'radio', inRange: true });
  await expectListening();
});

test('closing the window of a write that the cloud has yet to hear of ends the call, and the stick listens again', async () => {
  const heard = await hear();
  await service.loadDevice(heard);
  cloud.control.clearRequests();
  cloud.control.addFault({ delayMs: 10_000 });
  const write = service.writeParameter(heard, [userValue(4, 2, '3')]);
  await expect.poll(() => cloud.control.requests('')).not.toHaveLength(0);
  ProgressWindowService.close();
  await expect(write).rejects.toMatch('cancel');
  await expectListening();
});

test('whichever collar wakes up is connected, and takes a schedule and new firmware over the radio', async () => {
  await hear();
  expect(await service.connectRfDevice()).toEqual({ success: true });
  const collar = await listed(device);
  expect(await service.writeSchedule(collar, hourlyFixes())).toEqual({ success: true });
  Lib.appType = 'dev';
  expect(await service.downgradeFirmwareDev(collar)).toEqual({ success: true });
  expect(find(device)?.firmwareVersion?.id).toBe(collar.availableFirmwareVersions?.[1].id);
  expect(await service.updateFirmware(collar)).toEqual({ success: true });
  expect(find(device)?.firmwareVersion?.id).toBe(collar.availableFirmwareVersions?.[0].id);
  expect(find(device)?.device?.schedules).toContainEqual(
    expect.objectContaining({ scheduleType: 'GPS', rules: [expect.objectContaining({ periodLength: 1440 })] }),
  );
  await expectListening();
});

test("a download's window closes after the connection, unless the link breaks first", async () => {
  ProgressWindowService.close();
  vi.useFakeTimers();
  const [cancel, texts] = [vi.fn(), vi.spyOn(ProgressWindowService, 'text')];
  const { onStatus } = new MagnetGuide(
    { connectingText: 'read', connectedText: 'Read started.', isProgress: true },
    cancel,
  );
  ['MagnetRequired', 'MagnetRequired', 'Connected', 'MagnetRequired'].forEach(onStatus);
  vi.advanceTimersByTime(5000);
  const wasOpen = ProgressWindowService.isOpen();
  onStatus('Connected');
  vi.advanceTimersByTime(2000);
  vi.useRealTimers();
  expect(texts.mock.calls.flat()).toEqual([
    'Connected! Read started.',
    'Connection lost. Please remove magnet to read.',
    'Connected! Read continued.',
  ]);
  expect(wasOpen).toBe(true);
  expect(ProgressWindowService.isOpen()).toBe(false);
  expect(cancel).not.toHaveBeenCalled();
});
