import os from 'node:os';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DriverRequestType } from '#common/records/enumerations/connection';
import { Platform } from '#desktop/platform/platform';
import { useTestHome } from '#desktop/support/testing/use-test-home';
import { DriverService } from './driver.service';

const home = useTestHome();
beforeEach(() => {
  home.provider.isWindows = true;
  DriverService.unset();
});
afterEach(() => void vi.restoreAllMocks());

/** Each key is a word of a command line; a command that has none of them fails. */
function useTools(outputs: Record<string, string | undefined>) {
  return vi.spyOn(Platform.commands, 'run').mockImplementation(async (program, args) => {
    const stdout = [program, ...args].map((word) => outputs[word]).find((output) => output !== undefined);
    return stdout === undefined
      ? { exitCode: 1, stdout: '', stderr: 'Refused.\r\n' }
      : { exitCode: 0, stdout, stderr: '' };
  });
}

const direct = 'Current WinHTTP proxy settings:\r\n\r\n    Direct access (no proxy server).\r\n';
const systemWide = 'Current WinHTTP proxy settings:\r\n    Proxy Server(s) :  system:8080\r\n    Bypass List : (none)';

test.each([
  { enabled: '0x1', server: 'https=b:8443; HTTP=a:8080', netsh: direct, proxy: { host: 'a', port: 8080 } },
  { enabled: '0x1', server: 'squid:3128', netsh: systemWide, proxy: { host: 'squid', port: 3128 } },
  { enabled: '0x0', server: 'squid:3128', netsh: systemWide, proxy: { host: 'system', port: 8080 } },
  { enabled: '0x1', server: 'squid', netsh: direct, proxy: undefined },
  { enabled: '0x1', server: 'squid:high', netsh: direct, proxy: undefined },
  { enabled: '0x1', server: undefined, netsh: systemWide, proxy: undefined },
])('ProxyEnable $enabled and ProxyServer $server give $proxy', async ({ enabled, server, netsh, proxy }) => {
  const ProxyServer = server && `\r\n    ProxyServer    REG_SZ    ${server}\r\n`;
  useTools({ ProxyEnable: `\r\n    ProxyEnable    REG_DWORD    ${enabled}\r\n`, ProxyServer, netsh });
  expect(await DriverService.getWindowsProxy()).toEqual(proxy);
});

test('the other program is warned of once, and after that the drivers are checked', async () => {
  const pnputil = String.raw`USB\VID_274E&PID_C020\1 FTDIBUS\VID_0403+PID_6001 usb\vid_274e&pid_c050`;
  useTools({ tasklist: 'explorer.exe 4\r\nKX_UI.exe 812', pnputil });
  await DriverService.checkTessaryX();
  expect(await DriverService.getMissingDrivers()).toEqual([]);
  expect(await DriverService.getMissingDrivers()).toEqual(['OrbethCollar', 'BluetoothStick']);
  expect(home.provider.notifications.filter(({ channel }) => channel === 'app.onTessaryXWarning')).toHaveLength(1);
});

test('a setup is started by its literal path, and only one that ran restarts the application', async () => {
  home.provider.driverPath = "/O'Neil/$(calc)";
  const run = useTools({});
  const unknown: DriverRequestType = JSON.parse('"../x"');
  expect(await DriverService.installDriver(unknown)).toEqual({ success: false, error: 'driver is not available' });
  expect(run).not.toHaveBeenCalled();
  expect(await DriverService.installDriver('Ftdi')).toEqual({ success: false, error: 'Refused.' });
  expect(run.mock.calls[0][1].at(-1)).toBe("Start-Process '/O''Neil/$(calc)/FtdiDriverSetup.exe' -Verb RunAs -Wait");
  expect(home.provider.appCalls).toEqual([]);

  useTools({ 'powershell.exe': '' });
  expect(await DriverService.installDriver('Ftdi')).toEqual({ success: true });
  expect(home.provider.appCalls).toEqual(['restart']);
});

test('no tool runs on other systems', async () => {
  home.provider.isWindows = false;
  const run = useTools({});
  await DriverService.checkTessaryX();
  expect([await DriverService.getWindowsProxy(), await DriverService.getMissingDrivers()]).toEqual([undefined, []]);
  expect(await DriverService.installDriver('Ftdi')).toEqual({ success: false, error: 'DRIVERS_ONLY_ON_WINDOWS' });
  expect(run).not.toHaveBeenCalled();
});

test.each([
  { total: 16, processors: 12, free: 0.8, rating: 'LOW' },
  { total: 16, processors: 8, free: 4, rating: 'HIGH' },
  { total: 8, processors: 4, free: 2, rating: 'MEDIUM' },
  { total: 8, processors: 2, free: 2, rating: 'LOW' },
])('$total GiB, $processors processors and $free GiB free are $rating', ({ total, processors, free, rating }) => {
  const [processor] = os.cpus();
  vi.spyOn(os, 'totalmem').mockReturnValue(total * 1024 ** 3);
  vi.spyOn(os, 'freemem').mockReturnValue(free * 1024 ** 3);
  vi.spyOn(os, 'cpus').mockReturnValue(Array.from({ length: processors }, () => processor));
  expect(DriverService.performance()).toBe(rating);
});
