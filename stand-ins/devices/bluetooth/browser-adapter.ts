/*
 * Gives the real bridge window simulated Bluetooth devices by driving its browser through the
 * debugging port. attach finds browser and page, swaps the computer's adapter for an emulated one
 * and injects the page's script. From then on the page's calls reach DeskAir through simulatedAir,
 * and DeskAir answers by calling simulatedAdapter in the page. Later changes in the adapter's
 * state or in the devices within reach get to the browser's chooser through update, which has to
 * be called after them.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { type CDPSession, connect, type Page } from 'puppeteer-core';
import { folders } from '#desktop/platform/app/folders';
import { profileFolder } from '#desktop/platform/browser/profile';
import { Lock } from '#desktop/support/waiting';
import type { Desk } from '../desk';
import { DeskAir } from './desk-air';
import type { Air } from './fake-peripheral';

const PATIENCE = 30_000;

async function connectToBluetoothBrowser() {
  if (!process.env['TARVOLA_DEBUG_PORT']) throw new Error('The simulated adapter needs TARVOLA_DEBUG_PORT.');
  const portFile = join(`${profileFolder(folders().data)}-headless`, 'DevToolsActivePort');
  // The port file and the browser behind it may not be there yet, so both steps are tried again
  // every 100 milliseconds. After 30 seconds the latest error goes to the caller.
  for (const end = Date.now() + PATIENCE; ; await sleep(100)) {
    try {
      // The file's first line is the port; parseInt stops at the line's end and ignores the rest.
      const port = Number.parseInt(await readFile(portFile, 'utf8'));
      return await connect({ browserURL: `http://127.0.0.1:${port}`, defaultViewport: null });
    } catch (error) {
      if (Date.now() > end) throw error;
    }
  }
}

/** Gives the real Bluetooth window an adapter, through its browser's debugging port. */
export class BrowserAdapter {
  private readonly air: DeskAir;
  private readonly lock = new Lock();
  /**
   * What the browser has been told of since the adapter was last switched off, so that update does
   * not send an address twice.
   */
  private readonly announced = new Set<string>();

  private constructor(
    private readonly desk: Desk,
    private readonly emulation: CDPSession,
    private readonly page: Page,
  ) {
    // The page may be closed or reloading when a device sends something; such a failed call is
    // dropped and does not become an unhandled rejection.
    const ignore = () => undefined;
    this.air = new DeskAir(desk, () => ({
      notify: (...args) => page.evaluate((...given) => simulatedAdapter.notify(...given), ...args).catch(ignore),
      drop: (address) => page.evaluate((given) => simulatedAdapter.drop(given), address).catch(ignore),
    }));
  }

  static async attach(desk: Desk, injectedScript: string): Promise<BrowserAdapter> {
    const browser = await connectToBluetoothBrowser();
    const target = await browser.waitForTarget((open) => open.url().includes('/bleBridge/'), { timeout: PATIENCE });
    const page = await target.asPage();
    await page.waitForSelector('#scanBtn');
    const isAvailable = () => navigator.bluetooth.getAvailability();
    // An answer that is still on its way would bring the computer's own adapter back.
    await page.evaluate(isAvailable);
    const emulation = await browser.target().createCDPSession();
    await emulation.send('BluetoothEmulation.enable', { state: 'powered-on', leSupported: true });
    // The page itself has to see the emulated adapter before the script is put into it.
    await page.waitForFunction(isAvailable);
    const adapter = new BrowserAdapter(desk, emulation, page);
    // The page names the operation, connect, write or disconnect. Arguments cross the port as
    // JSON, which is why bytes travel as plain numbers.
    await page.exposeFunction('simulatedAir', (operation: keyof Air, address: string, bytes: number[]) =>
      adapter.air[operation](address, bytes),
    );
    await page.evaluate(await readFile(injectedScript, 'utf8'));
    return adapter;
  }

  /** Brings the browser up to the desk's state. Its chooser never forgets a device; one out of range does not connect. */
  update(): Promise<void> {
    return this.lock.run(async () => {
      const { adapter } = this.desk;
      if (adapter === 'off') await this.switchOff();
      else await this.emulation.send('BluetoothEmulation.setSimulatedCentralState', { state: 'powered-on' });
      // While the adapter is off or absent the air lists no addresses, so nothing is announced
      // until it is on.
      for (const address of this.air.addresses.filter((heard) => !this.announced.has(heard))) {
        this.announced.add(address);
        const peripheral = { address, name: address, manufacturerData: [], knownServiceUuids: [] };
        await this.emulation.send('BluetoothEmulation.simulatePreconnectedPeripheral', peripheral);
      }
      // Absence is played by the page's script; the emulated adapter stays powered on meanwhile.
      await this.page.evaluate((isPresent) => simulatedAdapter.setPresent(isPresent), adapter !== 'absent');
    });
  }

  /** The browser's own emulation would keep the devices, and go on offering them. */
  private async switchOff(): Promise<void> {
    await this.emulation.send('BluetoothEmulation.disable');
    await this.emulation.send('BluetoothEmulation.enable', { state: 'powered-off', leSupported: true });
    // The new emulation knows no devices, so they have to be announced again once the adapter is
    // back on.
    this.announced.clear();
  }
}
