/*
 * Runs calls through RoadService and desktopInterceptor against fake shells, and checks both what
 * the caller receives and which notices the user sees. Each fake takes handlers by group and
 * channel, and records calls and notices. The failure table covers the notice rules together with
 * the order in which handleError tries them. The remaining tests cover phone wrapping, the choice
 * between shells, and events.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, type Observable, of } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { MobileLogService } from '#web/shell/phone/mobile-log.service';
import { fakeDesktopBridge, type FakeHandlers, fakePhoneBridge } from '#web/testing/fake-bridges';
import type { Bridge } from './bridge.types';
import { desktopInterceptor } from './desktop-interceptor';
import { RoadService } from './road.service';

const road = () => TestBed.inject(RoadService);
/**
 * Rejects with a plain string, standing for the shell's failure text. The desktop caller sees it
 * behind "Error invoking remote method", but the expected notices do not carry that prefix.
 */
const failWith = (error: string) => () => Promise.reject(error);

test.each([
  { ids: [5, 6], text: 'Activated airtime for collars 5,6 successfully.' },
  { ids: [5], text: 'Activated airtime for collar 5 successfully.' },
])('a call is sent once, subscribed or not, and shows "$text"', async ({ ids, text }) => {
  const shell = fakeDesktopBridge({ item: { activateDevices: () => {} } });
  const outcome = road().shell.item.activateDevices('collar', ids);
  // Checked before anything subscribes: the wrapped channel runs at once. The observable comes
  // from one promise, so the two subscriptions below replay its outcome without a second call or a
  // second notice.
  expect(shell.calls).toHaveLength(1);
  await firstValueFrom(outcome);
  await firstValueFrom(outcome);
  expect(shell.callsTo('item', 'activateDevices')).toEqual([['collar', ids]]);
  expect(shell.notices).toEqual([['success', text]]);
});

// Each row holds a title, the failing handler, the call and the exact notices expected.
// handleError tries a permission request first, then info, then a hidden error, then the
// online-only hint, and the plain error last. The hint keeps only the text before "Error:", and is
// undefined when no rule supplied any. Refused ids are listed once in order of appearance, so
// 1234, 99, 1234 gives [1234, 99]. A radio call stays quiet only if the message is exactly the
// cancel word; with a remark after it, the notice is shown.
test.each<[string, FakeHandlers, (bridge: Bridge) => Observable<unknown>, unknown[]]>([
  [
    'the error',
    { item: { delete: failWith('Error: locked') } },
    (bridge) => bridge.item.delete('trap', 7),
    [['error', 'Failed to delete trap 7. Error: locked']],
  ],
  [
    "the shell's own words without a rule",
    { connection: { getDevices: failWith('busy') } },
    (bridge) => bridge.connection.getDevices(),
    [['error', 'busy']],
  ],
  [
    'the online-only hint',
    { deployment: { delete: failWith('need to be online') } },
    (bridge) => bridge.deployment.delete(1),
    [['onlineOnly', 'Failed to delete deployment.']],
  ],
  [
    'the bare online-only hint without a rule',
    { user: { get: failWith('need to be online') } },
    (bridge) => bridge.user.get(),
    [['onlineOnly', undefined]],
  ],
  [
    'the bare online-only hint where a refusal is left to the page',
    { item: { get: failWith('need to be online') } },
    (bridge) => bridge.item.get('collar', 1),
    [['onlineOnly', undefined]],
  ],
  [
    'nothing where the page can do without the cloud',
    { command: { getRemoteSchedules: failWith('need to be online') } },
    (bridge) => bridge.command.getRemoteSchedules([1]),
    [],
  ],
  [
    'what the cloud has said, and none of the request',
    {
      deployment: {
        add: failWith('api add to /user/x failed with error: client. Status: 400 Bad Request. Message: Taken.'),
      },
    },
    (bridge) => bridge.deployment.add({ animalId: 1, collarId: 1, startDate: '' }),
    [['error', 'Failed to add deployment. Error: Taken']],
  ],
  [
    'a time-out, which is no cancelling',
    { motion: { sharepointDownload: failWith('api get to /cancel/x failed with error: abort.  ') } },
    (bridge) => bridge.motion.sharepointDownload('a.bin'),
    [['error', 'Failed to download motion file a.bin. Error: Tarvola Web has not answered']],
  ],
  [
    'nothing when a request was cancelled',
    { app: { sync: failWith('api get to /user/account failed with error: cancel.  ') } },
    (bridge) => bridge.app.sync(),
    [],
  ],
  [
    'which data of a terminal was not read',
    { terminalConnection: { downloadData: failWith('lost connection to the device') } },
    (bridge) => bridge.terminalConnection.downloadData({ deviceId: 901 }, 7, 'POSITION'),
    [['error', 'Failed to read POSITION data of collar 7 from device 901. Error: lost connection to the device']],
  ],
  [
    'nothing when the window of a radio call was closed',
    { connection: { writeVirtualFence: failWith('cancel') } },
    (bridge) => bridge.connection.writeVirtualFence({ deviceId: 7 }, []),
    [],
  ],
  [
    'what a device may have taken before the window of a radio call was closed',
    { connection: { writeVirtualFence: failWith('cancel (the device may have taken the change)') } },
    (bridge) => bridge.connection.writeVirtualFence({ deviceId: 7 }, []),
    [
      [
        'error',
        'Failed to write virtual fence to device 7. Error: the connection was closed (the device may have taken the change)',
      ],
    ],
  ],
  [
    'nothing when cancelled',
    { motion: { csvExport: failWith('Canceled') } },
    (bridge) => bridge.motion.csvExport({ sessions: [], separator: ',', split: 'daily' }),
    [],
  ],
  [
    'nothing when the dialog deals with it',
    { item: { add: failWith('You may request permission from Ann') } },
    (bridge) => bridge.item.add('collar', { id: 1 }),
    [],
  ],
  [
    'nothing when the user is asked whether the animal goes too',
    { deployment: { delete: failWith('Status: 400. Message: please confirm the deletion of animal Bella.') } },
    (bridge) => bridge.deployment.delete(1),
    [],
  ],
  [
    'a permission request',
    { motion: { binImport: failWith('1234 unauthorized, 99 unauthorized, 1234 unauthorized') } },
    (bridge) => bridge.motion.binImport(),
    [['permissionRequest', [1234, 99]]],
  ],
  [
    'information when only the upload failed',
    { connectionCall: { readData: failWith('error: server too many events') } },
    (bridge) => bridge.connectionCall.readData({ deviceId: 1 }, 'POSITION'),
    [['info', 'Data download successful. No data upload to Tarvola Web. Cause: Upload limit for this collar reached.']],
  ],
])('a failure reaches the caller and shows %s', async (_name, handlers, call, notices) => {
  const shell = fakeDesktopBridge(handlers);
  // Even rows that expect no notice must reject, because the interceptor rethrows after handling
  // the failure and the page may still have to react.
  await expect(firstValueFrom(call(road().shell))).rejects.toThrow('Error invoking remote method');
  expect(shell.notices).toEqual(notices);
});

// A phone may answer { success: false, error } instead of rejecting; the interceptor throws the
// error member, so the caller gets the bare 'no network'. init replaces the phone's channels in
// place, so it must skip a bridge it has already wrapped: a second layer would handle the same
// failure again and show two notices.
test('a phone bridge is wrapped once, and a failed envelope is a failure', async () => {
  const shell = fakePhoneBridge({ app: { sync: () => ({ success: false, error: 'no network' }) } });
  desktopInterceptor.init();
  await expect(firstValueFrom(road().shell.app.sync())).rejects.toBe('no network');
  expect(shell.notices).toEqual([['error', 'Synchronization failed. Error: no network']]);
});

// The bridges are added one by one, and the answer moves from 'rest' to 'phone' to 'desktop'. The
// shell is therefore chosen at the time of each call, and the phone bridge is still present when
// the desktop wins.
test('the desktop comes before the phone, and the phone before REST', async () => {
  const ask = () =>
    firstValueFrom(
      road().call(
        (bridge) => bridge.app.getLatestSyncTimestamp(),
        () => of('rest'),
      ),
    );
  expect(await ask()).toBe('rest');
  fakePhoneBridge({ app: { getLatestSyncTimestamp: () => 'phone' } });
  expect(await ask()).toBe('phone');
  fakeDesktopBridge({ app: { getLatestSyncTimestamp: () => 'desktop' } });
  expect(await ask()).toBe('desktop');
});

test('subscribers can leave a notification', () => {
  const shell = fakeDesktopBridge();
  const [staying, leaving] = [vi.fn(), vi.fn()];
  // Leaves before the event is emitted, so its mock must record no call, while the later
  // subscriber gets 'line' exactly once.
  road().on('app', 'onLog').subscribe(leaving).unsubscribe();
  road().on('app', 'onLog').subscribe(staying);
  shell.emit('app', 'onLog', 'line');
  expect([staying.mock.calls, leaving.mock.calls]).toEqual([[[['line']]], []]);
});

test("the phone's log keeps its last thousand lines", () => {
  const shell = fakePhoneBridge();
  const log = TestBed.inject(MobileLogService);
  log.subscribe();
  for (let line = 1; line <= 1001; line++) shell.emit('app', 'onLog', `${line}`);
  expect([log.logs().length, log.logs()[0]]).toEqual([1000, '2']);
});
