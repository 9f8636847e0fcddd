/*
 * Covers how devices become available to the page: by cable, by a radio call that can be
 * cancelled, and with the driver module absent. The tests call `_desktop.connection` inside the
 * page and compare its answers.
 */
import { join } from 'node:path';
import { expect, test } from '../support/fixtures';
import { signIn } from '../support/sign-in';

test.use({ plugged: ['collar', 'radioStick'] });

test('the login lists the cable, and closing the "Connecting" window cancels a radio call', async ({
  mainWindow,
  shell,
  devices,
}) => {
  const listed = () => mainWindow.evaluate(() => _desktop.connection.getDevices());
  expect(await listed()).toMatchObject([{ deviceId: 41001, type: 'USB', write: true }]);

  await devices.steer('setMagnet', { device: 'secondCollar', isOn: false });
  await expect.poll(listed).toMatchObject([{}, { deviceId: 41003, isNotLoaded: true }]);
  await devices.steer('setMagnet', { device: 'secondCollar', isOn: true });
  // The earlier progress window must be gone, or the search below could find it instead of the new
  // one.
  await expect.poll(() => shell.pages.some((page) => page.url().includes('/progress/'))).toBe(false);
  const [, heard] = await listed();
  // Turns a rejection into text, so that a cancelled call can be compared like a result.
  const load = () => mainWindow.evaluate((device) => _desktop.connection.loadDevice(device).catch(String), heard);
  // Not awaited here, because the call settles only once the window is closed.
  const loading = load();
  const window = await shell.window('/progress/');
  await expect(window).toHaveTitle('Connecting');
  await expect(window.getByText(/^Remove magnet from .* 41003 to load device\.$/)).toBeVisible();
  await window.close();
  expect(await loading).toContain('cancel');

  await devices.steer('setMagnet', { device: 'secondCollar', isOn: false });
  expect(await load()).toEqual({ success: true });
});

test('without a driver module the user still signs in', async ({ launch, session, expectedErrors }) => {
  expectedErrors.push(/connection\./);
  const mainWindow = await signIn(await launch({ environment: { TARVOLA_DRIVER_MODULE: join(session.home, 'none') } }));
  expect(await mainWindow.evaluate(() => _desktop.connection.getDevices())).toEqual([]);
});
