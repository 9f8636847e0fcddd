/*
 * Turns connect, read and write calls into messages to a hidden page, and the page's notices back
 * into settled promises. Such a call first registers a waiter under its kind and address and then
 * sends; `deliver` hands the result to that waiter unless the time limit ends the wait first.
 * Connecting also depends on the scan: the page must know its target before the device is picked
 * from the open chooser. `KnownDevices` is shared with `ScanCycle`, which fills and prunes it
 * while this class records the connections.
 */
import type { BluetoothChoice } from '#desktop/platform/interfaces/windows';
import { within } from '#desktop/support/waiting';
import type { DeviceContext, DeviceTarget } from '../../contract/records';
import { deviceToHex } from './address';
import { log } from './bridge-log';
import { BridgeWindow, type WindowSource } from './bridge-window';
import { HandlerSlot } from './handler-slot';
import { KnownDevices } from './known-devices';
import type { Listeners, PageNotices, PageResult } from './messages';
import { ScanCycle } from './scan-cycle';

const CONNECT_TIMEOUT = 15_000;
const TRANSFER_TIMEOUT = 5000;
const TURN_OFF_SPACING = 5000;
/**
 * The page lower-cases its scan failures, so lower-case patterns are enough. The regular end of a
 * pass matches as well, through "cancelled", and that is what resets `hadScanSuccess` between
 * passes.
 */
const MAY_BE_OFF = /cancelled|adapter|not available|disabled|powered off/;

type ResultKind = 'connect' | 'read' | 'write';

interface ConnectAttempt {
  address: string;
  /** The page knows its target, and the chooser has not yielded it yet. */
  isWanted: boolean;
  result: Promise<true>;
}

/**
 * Throws a plain text, not an Error. Inside the async callers it becomes a rejection.
 */
function requireAddress(device: DeviceTarget): string {
  const address = deviceToHex(device);
  if (!address) throw 'invalid device';
  return address;
}

/** The shell's side of the computer's own Bluetooth adapter. Failures are plain texts. */
export class BleBridge {
  private readonly known = new KnownDevices();
  private readonly window: BridgeWindow;
  private readonly cycle: ScanCycle;
  private readonly onAvailability = new HandlerSlot<[boolean]>();
  private readonly onTurned = new HandlerSlot<[boolean]>();
  /** By kind and address: a device has one read and one write outstanding at most. */
  private readonly waiters = new Map<string, (result: PageResult) => void>();
  private connecting?: ConnectAttempt;
  private hadScanSuccess = false;
  private isTurnedOn = true;
  private available = false;
  /**
   * Minus infinity makes the first switch-off pass the spacing check at any clock time.
   */
  private turnedOffAt = -Infinity;

  constructor(getWindow?: WindowSource, period = 6000) {
    this.window = new BridgeWindow(
      { notices: this.notices(), onChoice: (choice) => this.onChoice(choice), onClosed: () => this.onClosed() },
      getWindow,
    );
    this.cycle = new ScanCycle({
      period,
      known: this.known,
      window: this.window,
      // Asked anew at the end of each pass, so the cycle sees an attempt that began or ended
      // since.
      isConnecting: () => this.connecting !== undefined,
      onSilence: () => this.onScanFailure('no chooser: is the adapter powered off?'),
    });
  }

  getDevices(): DeviceContext[] {
    return this.known.list();
  }

  getAvailability(): boolean {
    return this.available;
  }

  /**
   * Inferred from the chooser's behaviour during scans, whereas `getAvailability` repeats what the
   * page last reported.
   */
  isNativeBleOn(): boolean {
    return this.isTurnedOn;
  }

  /** The handler runs whenever the device list changes. */
  setOnConnectHandle(handler: () => unknown): () => void {
    return this.known.onChange.set(handler);
  }

  setOnAvailabilityHandle(handler: (isAvailable: boolean) => unknown): () => void {
    return this.onAvailability.set(handler);
  }

  setOnNativeBleTurned(handler: (isOn: boolean) => unknown): () => void {
    return this.onTurned.set(handler);
  }

  startScan(): Promise<void> {
    return this.cycle.start();
  }

  stopScan(): void {
    this.cycle.stop();
  }

  /** Needs a running scan, since a device can only be picked from an open chooser. */
  async connect(device: DeviceTarget, timeout = CONNECT_TIMEOUT): Promise<true> {
    const address = requireAddress(device);
    if (this.known.connectedDevices.has(address)) {
      log(`${address} already connected`);
      return true;
    }
    // A second caller for the same address shares the running attempt, including its time limit;
    // its own `timeout` is not used.
    if (this.connecting?.address === address) {
      log(`${address} already connecting`);
      return this.connecting.result;
    }
    if (this.connecting) {
      const refusal = `${address} already connecting to different device ${this.connecting.address}`;
      log(refusal);
      throw refusal;
    }

    log(`${address} connecting...`);
    // `awaitConnection` runs up to its first await here, so the waiter is in place before the page
    // hears of the request.
    const attempt: ConnectAttempt = { address, isWanted: false, result: this.awaitConnection(address, timeout) };
    this.connecting = attempt;
    // The pick has to wait until the page has taken the target: a device that reaches the page
    // without one fails with "no connect target".
    void this.window.send('connect', address).then(() => {
      attempt.isWanted = true;
      this.pickWanted();
    });
    // `disconnect` may have cleared the field and a newer attempt may have filled it, so an
    // attempt clears only itself.
    return attempt.result.finally(() => this.connecting === attempt && (this.connecting = undefined));
  }

  /**
   * There is no time limit. Nothing is awaited between looking at the list and subscribing to the
   * next change, so no announcement can slip in between.
   */
  async waitForConnect(deviceId: number | string): Promise<true> {
    for (;;) {
      const device = this.getDevices().find(({ deviceID }) => deviceID === Number(deviceId));
      if (device) return this.connect(device);
      await this.known.nextChange();
    }
  }

  disconnect(deviceId: number | string): void {
    const address = this.known.addressOf(deviceId);
    if (!address) return;
    // Forgetting is silent, so the change handler does not run. An attempt under way is dropped
    // but not rejected: its caller still waits for a result or the timeout.
    this.known.forget(address);
    if (this.connecting?.address === address) this.connecting = undefined;
    void this.window.send('disconnect', address);
  }

  async readData(device: DeviceTarget, amount: number, timeout = TRANSFER_TIMEOUT): Promise<Uint8Array> {
    const hex = this.connectedAddress(device);
    const result = this.awaitResult('read', hex, timeout);
    void this.window.send('read', { hex, amount });
    return Uint8Array.from(await result);
  }

  async sendData(device: DeviceTarget, data: Uint8Array, timeout = TRANSFER_TIMEOUT): Promise<number> {
    const hex = this.connectedAddress(device);
    const result = this.awaitResult('write', hex, timeout);
    void this.window.send('write', { hex, data: [...data] });
    await result;
    // The page's result carries no count, so success is answered with the full length given.
    return data.length;
  }

  private connectedAddress(device: DeviceTarget): string {
    const address = requireAddress(device);
    if (!this.known.connectedDevices.has(address)) throw `${address} not connected`;
    return address;
  }

  private async awaitResult(kind: ResultKind, address: string, timeout: number): Promise<number[]> {
    const key = `${kind} ${address}`;
    const { promise, resolve } = Promise.withResolvers<PageResult>();
    // A second request of the same kind and address replaces this resolver, and the earlier one
    // then runs into its timeout.
    this.waiters.set(key, resolve);
    try {
      const { success, error, data = [] } = await within(timeout, promise);
      if (!success) throw error;
      return data;
    } finally {
      // The comparison keeps a replaced request from removing its successor's waiter when it times
      // out.
      if (this.waiters.get(key) === resolve) this.waiters.delete(key);
    }
  }

  private async awaitConnection(address: string, timeout: number): Promise<true> {
    try {
      await this.awaitResult('connect', address, timeout);
      return true;
    } catch (error) {
      // A device that failed to connect leaves the list until a scan brings it up again. After a
      // timeout the request may still be open, and cancelling the chooser ends it, which also
      // clears the page's target.
      this.known.removeDevice(address);
      if (error === 'timeout') this.cycle.cancelChooser();
      throw error;
    }
  }

  /**
   * Called when the page has taken its target and when the chooser reports devices, because either
   * can come last. The flag drops after a pick so that later chooser news does not pick again.
   */
  private pickWanted(): void {
    if (this.connecting?.isWanted && this.cycle.pick(this.connecting.address)) this.connecting.isWanted = false;
  }

  private notices(): Listeners<PageNotices> {
    return {
      'on-connect': (result) => {
        if (result.success) {
          log(`${result.hex} connect success`);
          // Recorded before the waiter is resolved, so a caller that reads straight after
          // connecting passes `connectedAddress`. It is recorded even if nobody waits any more.
          this.known.connectedDevices.add(result.hex);
        }
        this.deliver('connect', result);
      },
      'on-read': (result) => this.deliver('read', result),
      'on-write': (result) => this.deliver('write', result),
      'on-disconnect': (address) => {
        log(`${address} disconnect`);
        // The device stays listed; the end of a pass removes it if the last scan list lacks it.
        this.known.connectedDevices.delete(address);
      },
      'on-scan-failure': (error, scanId) => this.onScanFailure(error, scanId),
      'on-availability': (isAvailable) => (this.available = isAvailable),
      'on-availability-changed': (isAvailable) => {
        log(`Availability changed: ${isAvailable}`);
        // Only a change reaches the handler. The answer to a query is just stored.
        this.available = isAvailable;
        this.onAvailability.call(isAvailable);
      },
      'ready-for-next-scan': (scanId) => this.cycle.onPassEnded(scanId),
    };
  }

  private deliver(kind: ResultKind, result: PageResult): void {
    if (!result.success) log(`${result.hex} ${kind} failed: ${result.error}`);
    this.waiters.get(`${kind} ${result.hex}`)?.(result);
  }

  private onChoice(choice: BluetoothChoice): void {
    // Any word from the chooser shows that the adapter is on, even with an empty list.
    this.hadScanSuccess = true;
    if (!this.isTurnedOn) {
      this.isTurnedOn = true;
      this.onTurned.call(true);
    }
    // The cycle must store the choice first, since `pickWanted` looks for the address in it.
    this.cycle.onChoice(choice);
    this.pickWanted();
  }

  /** Nothing tells that the adapter was switched off, except a whole pass without a word from the chooser. */
  private onScanFailure(error: string, scanId?: number): void {
    // `onFailure` comes first because it also settles a pending `startScan`, whatever the text
    // says.
    if (!this.cycle.onFailure(error, scanId) || !MAY_BE_OFF.test(error)) return;
    // One matching failure after a success is forgiven. If pass 1 shows a chooser and is
    // cancelled, the flag drops; if pass 2 stays silent, the flag is already false and the adapter
    // counts as off.
    if (this.hadScanSuccess) this.hadScanSuccess = false;
    else if (this.isTurnedOn) this.turnOff();
  }

  private turnOff(): void {
    if (Date.now() - this.turnedOffAt < TURN_OFF_SPACING) return;
    this.turnedOffAt = Date.now();
    this.isTurnedOn = false;
    this.onTurned.call(false);
    // Clearing is silent, so the announcement follows it. The `onTurned` handler has run by then
    // and could still see the old list.
    this.forgetDevices();
    this.known.announce();
  }

  private onClosed(): void {
    // Stopping also completes a `startScan` that is still waiting. Reads and writes under way are
    // left to their timeouts.
    this.cycle.stop();
    this.forgetDevices();
  }

  private forgetDevices(): void {
    this.known.clear();
    this.connecting = undefined;
  }
}
