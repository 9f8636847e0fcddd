import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeWindow, useFakeWindows } from '#desktop/platform/testing/fake-windows';
import { baseConfig } from '#desktop/support/config/base-config';
import { useTestHome } from '#desktop/support/testing/use-test-home';
import { WindowService } from './window.service';

vi.mock('./stored-bounds', () => ({ loadBounds: async () => undefined, saveBounds: async () => undefined }));

useTestHome();
const windows = useFakeWindows();
const openWindows = () => windows.filter((window) => !window.isDestroyed).map((window) => window.title);

beforeEach(() => WindowService.set(baseConfig().win));
afterEach(() => void vi.useRealTimers());

test('the hidden windows last through login and logout', async () => {
  vi.useFakeTimers();
  await WindowService.start();
  await WindowService.login();
  WindowService.send('app.onReload');
  await vi.runAllTimersAsync();
  expect(openWindows()).toEqual(['Fetch Handler', 'Bluetooth', 'Tarvola Desktop']);
  expect(windows.map((window) => window.sent.length)).toEqual([0, 0, 0, 1]);

  await Promise.all([WindowService.logout(), vi.runAllTimersAsync()]);
  expect(openWindows()).toEqual(['Fetch Handler', 'Bluetooth', 'Sign in']);
});

test('callers share the load of the fetch window, and a failed load is tried again', async () => {
  WindowService.fetchWindow?.close();
  const loading = Promise.withResolvers<void>();
  vi.spyOn(FakeWindow.prototype, 'load').mockReturnValueOnce(loading.promise);
  const callers = Promise.allSettled([WindowService.loadFetchWindow(), WindowService.loadFetchWindow()]);
  loading.reject('no page');
  expect((await callers).map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  await expect(WindowService.loadFetchWindow()).resolves.toBeDefined();
});

test.each([
  ['http://tarvola.localhost/_shell/assets/loginForm/verifyEmail.html?email=a', true],
  ['http://tarvola.localhost/current', true],
  ['http://tarvola.localhost/signUp.html', false],
  ['https://foreign.example/_shell/assets/loginForm/signIn.html', false],
])('going to %s is allowed: %s', async (target, isAllowed) => {
  await WindowService.start();
  expect(windows.at(-1)?.options.allowNavigation?.(target, 'http://tarvola.localhost/current')).toBe(isAllowed);
});

test('zooming stays between 0.5 and 3', async () => {
  await WindowService.login();
  const window = WindowService.tarvola;
  for (const [direction, limit] of [
    ['in', 3],
    ['out', 0.5],
  ] as const) {
    for (let step = 0; step < 30; step++) window?.events.emit('zoom', direction);
    expect(window?.zoomFactor).toBe(limit);
  }
});
