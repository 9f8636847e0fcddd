/*
 * Tests the live recording through the real service and component, with the bridge to the collar
 * replaced by a fake shell. The fake calls for the monitor and for the offset are held until a
 * test answers or fails them, which makes late answers and failures reproducible. Samples are
 * emitted as bridge events, independent of the monitor call. The cases cover the inactivity limit,
 * the cooldown, the change of device, the life of a recording beyond its view and the repeated
 * offset fit.
 */
import { TestBed } from '@angular/core/testing';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { LiveMotionSample } from '#common/records/devices/device-data';
import type { MotionOffsetResult } from '#common/records/motion/motion-data';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { fakeCharts } from '#web/motion/testing/fake-charts';
import { click, control, eventually, render, setInputs, settle, texts } from '#web/shared/testing/screen';
import { DataDownloadService } from '../download/data-download.service';
import { connectDevices, connectedCollar } from '../testing/connected-devices';
import { heldCalls } from '../testing/held-calls';
import { valueAxisBounds } from './live-chart-options';
import { LiveMotionComponent } from './live-motion.component';
import { LiveMotionService } from './live-motion.service';

const collar = connectedCollar(1);

async function setUp() {
  const fit = heldCalls<MotionOffsetResult>();
  const monitorCalls = heldCalls<LiveMotionSample[]>();
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  );
  TestBed.configureTestingModule({ providers: [fakeCharts().provider] });
  const { shell } = await connectDevices([collar], {
    connectionCall: { motionMonitor: monitorCalls.handler, cancel: () => {} },
    motion: { getOffset: fit.handler },
  });
  // Emits samples with the times 0 to count - 1 and the time as the second component. A count of
  // 250 therefore gives a smallest component of 0 and a largest of 249.
  const send = (count: number, device = collar) => {
    for (let time = 0; time < count; time++)
      shell.emit('connectionCall', 'onMotionData', { time, xyz: [0, time, 1] }, device, 'ACC');
  };
  return { shell, fit, send, monitorCalls, monitor: TestBed.inject(LiveMotionService) };
}

// Without samples the axis runs from -2 to 2. Otherwise it leaves a margin on both sides, wider on
// the side away from zero: 0.5 to 1 becomes 0.3 to 1.3, and -1 to -0.5 mirrors that.
test.each([
  { min: undefined, max: undefined, bounds: { min: -2, max: 2 } },
  { min: 0.5, max: 1, bounds: { min: 0.3, max: 1.3 } },
  { min: -1, max: -0.5, bounds: { min: -1.3, max: -0.3 } },
])('the value axis holds every sample from $min to $max', ({ min, max, bounds }) => {
  expect(valueAxisBounds(min, max)).toEqual(bounds);
});

test('a silent monitor stops by itself with the whole run, and cannot start again during the cooldown', async () => {
  const { monitor, send, shell } = await setUp();
  // Faked only after the set-up, so connecting the devices still runs on real time.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  monitor.start(collar);
  // Still within the 5500 ms that a run may be silent at its beginning; the samples that follow
  // restart the count.
  await vi.advanceTimersByTimeAsync(5000);
  send(250);
  await vi.advanceTimersByTimeAsync(5499);
  // One millisecond before the limit the run is still live. The live data holds only the newest
  // 200 of the 250 samples, yet the minimum of 0 comes from the dropped ones too.
  expect([monitor.isLive(), monitor.liveData().length, monitor.min(), monitor.max()]).toEqual([true, 200, 0, 249]);

  // Completes the 5500 ms of silence, so the run stops. The start right after it is refused, and
  // the recording with all 250 samples stays in place.
  await vi.advanceTimersByTimeAsync(1);
  monitor.start(collar);
  expect([monitor.isLive(), monitor.fullData()?.length]).toEqual([false, 250]);
  await vi.advanceTimersByTimeAsync(5000);
  // The cooldown of 5000 ms is over and this start goes through. The list of calls then shows ACC
  // and MAG only, with no trace of the refused attempt.
  monitor.start(collar, 'MAG');
  expect(shell.callsTo('connectionCall', 'motionMonitor').map(([, type]) => type)).toEqual(['ACC', 'MAG']);
});

// The user's value counts before the factory's, and the factory's applies when the user has set
// none. Start is the label when no magnetometer is switched on.
test.each([
  { factory: '0', user: '1', offered: 'MAG' },
  { factory: '1', user: '0', offered: 'Start' },
  { factory: '1', user: undefined, offered: 'MAG' },
])(
  'a magnetometer switch of $factory that the user set to $user offers $offered',
  async ({ factory, user, offered }) => {
    await setUp();
    vi.spyOn(TestBed.inject(DesktopFrontendProviderService), 'parameters').mockReturnValue([
      { id: 'switch', name: 'Magnetometer', subsystemId: 'magnetometer', subsystemIdentifier: 20, identifier: 1 },
    ]);
    const parameterDataList = [
      { parameterId: 'switch', data: factory, isUserData: false },
      { parameterId: 'switch', data: user, isUserData: true },
    ];
    await render(LiveMotionComponent, {
      deviceConnection: connectedCollar(1, { device: { id: 1, parameterDataList } }),
    });
    expect(control(offered)).toHaveProperty('disabled', false);
  },
);

test('another device in the view stops the monitor of the first and clears its samples', async () => {
  const { monitor, send, shell } = await setUp();
  const cancels = heldCalls<void>();
  // The cancel call stays unanswered, so the first collar remains in the stopping state until the
  // test ends.
  shell.serve({ connectionCall: { cancel: cancels.handler } });
  const view = await render(LiveMotionComponent, { deviceConnection: collar });
  await click('Start');
  send(6);
  // A new object with the same id must not be taken for another collar.
  await setInputs(view, { deviceConnection: { ...collar } });
  expect(monitor.liveData()).toHaveLength(6);

  await setInputs(view, { deviceConnection: connectedCollar(2) });
  // This late sample comes from the first collar, which is still stopping. It must not begin a new
  // run.
  send(1);
  expect([monitor.liveData(), monitor.fullData()]).toEqual([[], undefined]);
  expect(control('Start')).toHaveProperty('disabled', false);
  // Going back causes no second cancel, as the reset has already removed the run.
  await setInputs(view, { deviceConnection: collar });
  expect(shell.callsTo('connectionCall', 'cancel').map(([{ deviceId }]) => deviceId)).toEqual([1]);
});

test.each(['a look at another tab', 'the end of the link'])('a recording outlasts %s', async (end) => {
  const { monitorCalls, send } = await setUp();
  const view = await render(LiveMotionComponent, { deviceConnection: collar });
  await click('Start');
  send(6);
  // In this case the run has ended before the view goes; in the other one, destroying the view
  // stops it. Either way the recording has to be there for the next view.
  if (end === 'the end of the link') await monitorCalls.answer([]);
  view.destroy();
  await render(LiveMotionComponent, { deviceConnection: collar });
  expect(texts('[role=tab]')).toEqual(['Graph', 'Scatter', 'Table']);
});

test('nothing else is asked of a collar while it is monitored', async () => {
  const { monitor } = await setUp();
  const objection = () => TestBed.inject(DataDownloadService).objection([collar.deviceId]);
  monitor.start(collar);
  expect(objection()).toBe('Not while the live data runs');
  monitor.stop();
  expect(objection()).toBeUndefined();
});

test('a monitor that ends late leaves that of another device alone', async () => {
  const { monitor, monitorCalls, send } = await setUp();
  const other = connectedCollar(2);
  monitor.start(collar);
  monitor.stop();
  // Lets the cancel call of the first collar answer before the second one starts.
  await settle();
  monitor.start(other);
  await monitorCalls.answer([]);
  send(3, other);
  expect([monitor.isLive(), monitor.liveData().length]).toEqual([true, 3]);
});

test('a monitor that has outlasted its page goes on for its own device only', async () => {
  const { monitor, send, shell } = await setUp();
  // Nobody has called start here: the first sample begins the run by itself.
  send(3);
  expect([monitor.isLive(), monitor.liveData().length]).toEqual([true, 3]);
  await render(LiveMotionComponent, { deviceConnection: connectedCollar(2) });
  expect(shell.callsTo('connectionCall', 'cancel').map(([{ deviceId }]) => deviceId)).toEqual([1]);
  expect(monitor.liveData()).toEqual([]);
});

test('the offset can be fitted again after a failure', async () => {
  const { fit, send, shell } = await setUp();
  await render(LiveMotionComponent, { deviceConnection: collar });
  await click('Start');
  // Four samples are the least for which a fit is requested.
  send(4);
  await click('Stop');
  await settle();
  expect(texts('[role=tab]')).toEqual(['Graph', 'Scatter', 'Table']);
  await click('Scatter');
  await click(await eventually(() => control('Offset')));
  // The failure has to take back the estimating state and leave no offset behind, so that the
  // second click sends a second request.
  await fit.fail('thread error');
  await click('Offset');
  expect(shell.callsTo('motion', 'getOffset')).toHaveLength(2);
});
