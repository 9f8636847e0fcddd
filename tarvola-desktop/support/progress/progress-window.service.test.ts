/*
 * Drives the progress service against fake windows and fake timers, so that delayed closes run at
 * once. The cases cover which callbacks a closing window runs, how reports of an earlier operation
 * are kept from a later window, and what reaches the window, its parent or the phone page.
 * `Lib.isMobile` is shared state, so it is reset after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeWindow, useFakeWindows } from '#desktop/platform/testing/fake-windows';
import { Lib } from '../lib';
import { FakeProvider } from '../testing/fake-provider';
import { closeProgressAfter } from './close-after';
import { ProgressWindowService as Progress } from './progress-window.service';

const windows = useFakeWindows();
beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  Lib.isMobile = false;
});

// Completion is what separates the first two rows: from 100 on, closing no longer counts as
// cancelling. The last two rows stay silent because the operation is marked before its window
// closes.
test.each([
  { when: 'closed at 99', act: () => (Progress.progress(99), Progress.close()), calls: ['cancel', 'close'] },
  { when: 'closed at 100', act: () => (Progress.progress(100), Progress.close()), calls: ['close'] },
  { when: 'closed by the user', act: () => windows[0].close(), calls: ['cancel', 'close'] },
  { when: 'replaced', act: () => Progress.motionImport(), calls: [] },
  { when: 'closed silently', act: () => Progress.silentClose(2000), calls: [] },
])('a window $when calls $calls', async ({ act, calls }) => {
  const seen: string[] = [];
  const onCancel = () => {
    // The failure shows that a broken `onCancel` does not keep `onClose` from running.
    seen.push('cancel');
    throw new Error('ignored');
  };
  Progress.create({ title: 'Work', text: '', onCancel, onClose: () => seen.push('close') });
  act();
  await vi.runAllTimersAsync();
  expect(windows[0].isDestroyed).toBe(true);
  expect(seen).toEqual(calls);
});

// `create` clears the pending timer; without that, the close due after 800 ms would hit the
// export's window.
test('a successor outlives the delayed close of the window before it', async () => {
  Progress.motionImport();
  Progress.close(800);
  Progress.deadReckoningExport();
  await vi.runAllTimersAsync();
  expect(Progress.isOpen()).toBe(true);
});

test('an operation without its window neither writes into the next one nor closes it', async () => {
  Progress.sync({ text: 'Starting' });
  const onProgress = Progress.whileOpen(Progress.progress);
  const work = closeProgressAfter(Promise.resolve());
  Progress.rfConnection('Remove magnet');
  // Lets the second window finish loading, so that the messages it sends on load are already
  // counted in `earlier`.
  await vi.advanceTimersByTimeAsync(0);
  const earlier = windows[1].sent.length;
  onProgress(100);
  Progress.eventProgress(1, 2);
  Progress.startPositionDownload();
  await work;
  await vi.runAllTimersAsync();
  expect(windows[1].sent).toHaveLength(earlier);
  expect(Progress.isOpen('Connecting')).toBe(true);
});

// The lengths sit at the limits: 70 characters still fit the base height, 71 add 20 and 141 add
// 40.
test.each([
  [70, 140],
  [71, 160],
  [141, 180],
])('a text of %i characters makes the window %i high', (length, height) => {
  Progress.motionImport();
  Progress.text('x'.repeat(length));
  expect(windows[0].normalBounds).toMatchObject({ width: 500, height });
});

test('progress shows in the window and on its parent', () => {
  const parent = new FakeWindow({ name: 'Main' });
  Progress.getParent = () => parent;
  Progress.sync({ text: 'Starting' });
  Progress.eventProgress(1, 2);
  expect(windows[0].sent).toContainEqual(['progress', 61]);
  expect(parent.progress).toBe(0.61);
  Progress.close();
  expect(parent.progress).toBe(-1);
});

test('a radio connection reuses its window', () => {
  Progress.rfConnection('Searching');
  Progress.rfConnection('Found');
  expect(windows).toHaveLength(1);
  expect(windows[0].sent).toContainEqual(['text', 'Found']);
});

test('the phone shell gets notifications in place of a window', () => {
  const provider = new FakeProvider();
  Lib.provider = provider;
  Lib.isMobile = true;
  Progress.sync({ text: 'Starting' });
  Progress.progress(100);
  Progress.close();
  expect(windows).toEqual([]);
  // `toEqual` passes over the undefined `text` of the progress notification. The single call with
  // 100 accounts for the three notifications in the middle.
  expect(provider.notifications.flatMap(({ args }) => args)).toEqual([
    { type: 'create', title: 'Synchronizing', text: 'Starting', indeterminate: false },
    { type: 'progress', value: 100 },
    { type: 'completed' },
    { type: 'text', value: 'Completed.' },
    { type: 'close' },
  ]);
});
