/*
 * Carries out the shell's requests in the page and reports the outcomes as notices. A click opens
 * a device request, and the shell's pick in the chooser completes it. The picked device is filed
 * under the address that `connect` named beforehand, since the page takes the address from nowhere
 * else. From then on, reads and writes find their `SerialChannel` by that address. The end of a
 * scan is reported whatever its outcome, which lets the shell click again.
 */
import type { Messages } from '#desktop/platform/interfaces/channel';
import { errorMessage } from '#desktop/support/failures/failure-text';
import type { Listeners, Notify, PageRequests } from '../messages';
import { SerialChannel } from './serial-channel';
import { type Adapter, type Peripheral, SERIAL_CHANNEL } from './web-bluetooth';

/** Works the browser's Bluetooth interface for the shell, which makes all decisions. */
export class BridgePage {
  private scanId = 0;
  private runningScanId?: number;
  private connectTarget?: string;
  private readonly activeDevices = new Map<string, SerialChannel>();
  private readonly notify: Notify;

  /** Some browsers have no Bluetooth interface at all. */
  constructor(
    private readonly adapter: Adapter | undefined,
    messages: Pick<Messages, 'send' | 'handle'>,
  ) {
    this.notify = (name, ...args) => messages.send(name, ...args);
    const requests: Listeners<PageRequests> = {
      'set-scan-id': (scanId) => (this.scanId = scanId),
      connect: (hex) => this.setTarget(hex),
      write: ({ hex, data }) => this.write(hex, data),
      read: ({ hex, amount }) => this.read(hex, amount),
      disconnect: (hex) => this.disconnect(hex),
      'get-availability': () => this.reportAvailability(),
    };
    for (const [name, handler] of Object.entries(requests)) messages.handle(name, handler);
    adapter?.addEventListener('availabilitychanged', (event) => {
      this.notify('on-availability-changed', Boolean(Reflect.get(event, 'value')));
    });
    // The shell gets a first availability report without asking.
    void this.reportAvailability();
  }

  /** One request for a device; the browser allows it only during a click. */
  async scan(): Promise<void> {
    // Copied because `set-scan-id` may change the field while the request is open. Reporting under
    // the old number lets the shell tell a stale end from a current one.
    const { scanId } = this;
    // After a restart the end of the old pass brings a second click. A second request would cancel the open one,
    // whose end would bring the next click, and so on for ever.
    if (this.runningScanId === scanId) return;
    this.runningScanId = scanId;
    try {
      if (!this.adapter) throw new Error('Bluetooth adapter not available.');
      const options = { acceptAllDevices: true, optionalServices: [SERIAL_CHANNEL.service] };
      await this.connect(await this.adapter.requestDevice(options));
    } catch (failure) {
      // Lower case is what the shell's patterns and its text for a regular end expect.
      const error = (errorMessage(failure) || 'unknown error').toLowerCase();
      // With a target set, the failure answers the pending `connect`; otherwise it belongs to the
      // scan.
      if (this.connectTarget) this.notify('on-connect', { hex: this.connectTarget, success: false, error });
      else this.notify('on-scan-failure', error, scanId);
    } finally {
      // If scan 5 began while scan 4 was open, the end of 4 must leave the mark of 5 in place.
      if (this.runningScanId === scanId) this.runningScanId = undefined;
      this.connectTarget = undefined;
      // Sent last, so the click it brings finds the mark and the target already cleared.
      this.notify('ready-for-next-scan', scanId);
    }
  }

  private setTarget(hex: string): void {
    // Takes the target if there is none and accepts the same one again. A different address is
    // refused until the open scan ends.
    if ((this.connectTarget ??= hex) === hex) return;
    this.notify('on-connect', { hex, success: false, error: 'connectTarget is already set' });
  }

  private async connect(device: Peripheral): Promise<void> {
    const hex = this.connectTarget;
    if (!hex) throw new Error('no connect target');
    // The old channel falls silent before the new one opens, so its events cannot be reported for
    // the new connection.
    this.activeDevices.get(hex)?.stopListening();
    this.activeDevices.delete(hex);
    const channel = new SerialChannel(device, {
      onRead: (data) => this.notify('on-read', { hex, data, success: true }),
      onLost: () => {
        // Ignores a loss during opening, which `open` reports by failing, and one from a channel
        // that has been replaced.
        if (this.activeDevices.get(hex) !== channel) return;
        this.disconnect(hex);
        this.notify('on-disconnect', hex);
      },
    });
    await channel.open();
    // Filed only once it is fully open, so earlier reads and writes are answered with an error.
    this.activeDevices.set(hex, channel);
    this.notify('on-connect', { hex, success: true });
  }

  private disconnect(hex: string): void {
    // Closing stops the listeners before it drops the link, so a requested disconnect sends no
    // `on-disconnect`.
    this.activeDevices.get(hex)?.close();
    this.activeDevices.delete(hex);
  }

  private read(hex: string, amount?: number): void {
    const channel = this.activeDevices.get(hex);
    // The answer comes later through `onRead`, once enough bytes have arrived.
    if (channel) channel.read(amount);
    else this.notify('on-read', { hex, data: [], success: false, error: 'state not found' });
  }

  private async write(hex: string, data?: number[]): Promise<void> {
    try {
      const channel = this.activeDevices.get(hex);
      if (!channel) throw new Error('tx state not found');
      if (!data) throw new Error('no data provided');
      await channel.write(data);
      this.notify('on-write', { hex, success: true });
    } catch (error) {
      this.notify('on-write', { hex, success: false, error: errorMessage(error) });
    }
  }

  private async reportAvailability(): Promise<void> {
    // A missing interface and a failed query both count as unavailable.
    this.notify('on-availability', (await this.adapter?.getAvailability().catch(() => false)) ?? false);
  }
}
