import os from 'node:os';
import { join } from 'node:path';
import type { PerformanceClass } from '#common/records/desktop';
import type { DriverRequestType } from '#common/records/enumerations/connection';
import type { SuccessResult } from '#common/records/result';
import { Platform } from '#desktop/platform/platform';
import { driverSetupFolder } from '#desktop/platform/program-files';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import type { Proxy } from '#desktop/sync/rest/direct-road';
import { DriverHelp } from './driver.help';
import { runTool } from './run-tool';
import { winHttpProxy, winInetProxy } from './windows-proxy';

const gibibyte = 1024 ** 3;
const driversNotInstalled = '28';

/** PowerShell evaluates nothing between single quotes, and takes the typographic ones for single quotes too. */
const powerShellLiteral = (text: string) => `'${text.replaceAll(/['‘’‚‛]/g, '$&$&')}'`;

/** The shell's dealings with Windows: its proxy, device drivers, and the other program that holds the same devices. */
export class DriverService {
  private static wasTessaryXRunningOnStart?: boolean;
  private static didSendTessaryXWarning = false;

  static isWin(): boolean {
    return Lib.provider.app.isWin();
  }

  static unset(): void {
    DriverService.didSendTessaryXWarning = false;
  }

  static async getWindowsProxy(): Promise<Proxy | undefined> {
    if (!DriverService.isWin()) return undefined;
    try {
      const proxy = (await winInetProxy()) ?? (await winHttpProxy());
      LogUtil.do(proxy ? `Proxy found. host: ${proxy.host}, port: ${proxy.port}` : 'No proxy found.');
      return proxy;
    } catch (failure) {
      LogUtil.do(`Error looking for proxy: ${CatchUtil.errorMessage(failure)}`);
      return undefined;
    }
  }

  /** A process list that cannot be had must not keep the user from signing in. */
  static async checkTessaryX(): Promise<void> {
    const isRunning = await DriverService.isTessaryXRunning().catch(CatchUtil.log('checkTessaryX'));
    DriverService.wasTessaryXRunningOnStart = isRunning;
  }

  static async isTessaryXRunning(): Promise<boolean> {
    return DriverService.isWin() && /Tessary X|KX_UI/.test(await runTool('tasklist'));
  }

  /** True when the warning went out now. */
  static async sendTessaryXWarning(): Promise<boolean> {
    if (DriverService.didSendTessaryXWarning || !(await DriverService.isTessaryXRunning())) return false;
    // Another request may have sent it while the process list was read.
    if (DriverService.didSendTessaryXWarning) return false;
    DriverService.didSendTessaryXWarning = true;
    Lib.provider.send('app', 'onTessaryXWarning');
    return true;
  }

  static async getMissingDrivers(): Promise<DriverRequestType[]> {
    if (!DriverService.isWin()) return [];
    if (DriverService.wasTessaryXRunningOnStart && (await DriverService.sendTessaryXWarning())) return [];
    const listing = await runTool('pnputil', '/enum-devices', '/connected', '/problem', driversNotInstalled);
    const missing = DriverHelp.driversOf(listing);
    if (missing.length > 0) LogUtil.do(`Missing drivers: ${missing.join(', ')}`);
    return missing;
  }

  /** Runs the driver's setup with administrator rights, and restarts the application once it has ended. */
  @CatchUtil.success
  static async installDriver(type: DriverRequestType): Promise<SuccessResult> {
    if (!DriverService.isWin()) return { success: false, error: 'DRIVERS_ONLY_ON_WINDOWS' };
    DriverHelp.checkAvailable(type);
    const setup = join(
      Platform.app.isPackaged ? driverSetupFolder : Lib.provider.driverPath,
      DriverHelp.fileName(type),
    );
    const command = `Start-Process ${powerShellLiteral(setup)} -Verb RunAs -Wait`;
    await runTool('powershell.exe', '-NoProfile', '-NonInteractive', '-WindowStyle', 'Hidden', '-Command', command);
    await Lib.provider.app.restart();
    return { success: true };
  }

  static performance(): PerformanceClass {
    const has = (memory: number, processors: number) =>
      os.totalmem() >= memory * gibibyte && os.cpus().length >= processors;
    if (os.freemem() < gibibyte) return 'LOW';
    if (has(15, 8)) return 'HIGH';
    return has(7, 4) ? 'MEDIUM' : 'LOW';
  }
}
