import type { BluetoothChoice } from '#desktop/platform/interfaces/windows';
import { errorMessage } from '#desktop/support/failures/failure-text';
import { log } from './bridge-log';
import type { BridgeWindow } from './bridge-window';
import type { KnownDevices } from './known-devices';

const CLICK_PAUSE = 500;
const REGULAR_END = 'user cancelled the requestdevice() chooser.';

interface ScanOptions {
  period: number;
  known: KnownDevices;
  window: BridgeWindow;
  /** The open request is kept while somebody waits to pick a device from it. */
  isConnecting(): boolean;
  /** Called at the end of a pass whose chooser has not opened. The browser holds it back while the adapter is off. */
  onSilence(): void;
}

/** Scans pass after pass. A chooser only ever adds devices, so it takes a fresh one to see who has left. */
export class ScanCycle {
  private scanId = 1;
  private scanTimer?: NodeJS.Timeout;
  private scanPromise?: PromiseWithResolvers<void>;
  private choice?: BluetoothChoice;

  constructor(private readonly options: ScanOptions) {}

  /** Completes with the first word from the chooser, or when the scan is stopped. */
  async start(): Promise<void> {
    if (this.scanTimer || this.scanPromise) return this.scanPromise?.promise;
    this.stop();
    this.scanPromise = Promise.withResolvers();
    log('Scanning...');
    void this.begin(++this.scanId);
    return this.scanPromise.promise;
  }

  stop(): void {
    this.scanId++;
    this.settle();
    clearTimeout(this.scanTimer);
    this.scanTimer = undefined;
    this.cancelChooser();
  }

  onChoice(choice: BluetoothChoice): void {
    this.choice = choice;
    this.options.known.update(choice.addresses);
    this.settle();
  }

  /** Answers whether the open chooser had the device. */
  pick(address: string): boolean {
    if (!this.choice?.addresses.includes(address)) return false;
    log(`${address} found... `);
    this.choice.pick(address);
    this.choice = undefined;
    return true;
  }

  cancelChooser(): void {
    this.choice?.pick('');
    this.choice = undefined;
  }

  onPassEnded(scanId: number): void {
    if (this.isStale(scanId)) log(`Stale scan ${scanId} ended.`);
    if (!this.scanTimer) return;
    setTimeout(() => {
      if (this.scanTimer) this.options.window.click().catch((error) => log(`Scan failure: ${errorMessage(error)}`));
    }, CLICK_PAUSE);
  }

  /** Answers whether the failure concerns the current scan. */
  onFailure(error: string, scanId = this.scanId): boolean {
    if (this.isStale(scanId)) {
      log(`Stale scan ${scanId} failed: ${error}`);
      return false;
    }
    if (error !== REGULAR_END) log(`Scan failure: ${error}`);
    this.settle(error);
    return true;
  }

  private isStale(scanId: number): boolean {
    return Boolean(scanId) && scanId !== this.scanId;
  }

  private settle(error?: string): void {
    if (error === undefined) this.scanPromise?.resolve();
    else this.scanPromise?.reject(error);
    this.scanPromise = undefined;
  }

  private async begin(scanId: number): Promise<void> {
    const { window } = this.options;
    try {
      await window.getWindow();
      await window.send('set-scan-id', scanId);
      if (this.isStale(scanId)) return;
      this.scheduleFinish();
      await window.click();
    } catch (error) {
      if (this.onFailure(errorMessage(error), scanId)) this.stop();
    }
  }

  /** With nobody left to connect to there is no hurry. */
  private scheduleFinish(): void {
    const { period, known } = this.options;
    const isIdle = known.devices.size === known.connectedDevices.size;
    this.scanTimer = setTimeout(() => this.finish(), isIdle ? 2 * period : period);
  }

  private finish(): void {
    const { known, isConnecting, onSilence } = this.options;
    this.scheduleFinish();
    if (isConnecting()) return;
    if (this.choice) this.cancelChooser();
    else onSilence();
    known.refresh();
    log(`${known.summary} Scanning...`);
  }
}
