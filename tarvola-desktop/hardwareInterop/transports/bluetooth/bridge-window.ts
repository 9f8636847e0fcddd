import type { AppWindow, BluetoothChoice } from '#desktop/platform/interfaces/windows';
import { Platform } from '#desktop/platform/platform';
import { errorMessage } from '#desktop/support/failures/failure-text';
import { log } from './bridge-log';
import type { Listeners, PageNotices, PageRequests } from './messages';

export type BleWindow = Pick<AppWindow, 'events' | 'messages' | 'isDestroyed' | 'load' | 'click'>;
export type WindowSource = () => BleWindow;

interface WindowListeners {
  notices: Listeners<PageNotices>;
  onChoice(choice: BluetoothChoice): void;
  /** The page is gone, with its connections and its scan. */
  onClosed(): void;
}

const ownWindow = () =>
  Platform.windows.create({ name: 'Bluetooth', hidden: true, pageMessages: true, bluetooth: true });

/** The hidden window with the bridge page. */
export class BridgeWindow {
  private window?: BleWindow;
  private loading?: Promise<BleWindow>;

  constructor(
    private readonly listeners: WindowListeners,
    private readonly source: WindowSource = ownWindow,
  ) {
    this.getWindow().catch((error) => log(`bridge not loaded: ${errorMessage(error)}`));
  }

  /** Loads the window again when it is gone or has failed to load. */
  getWindow(): Promise<BleWindow> {
    if (!this.loading || this.window?.isDestroyed) {
      this.loading = this.loadWindow();
      this.loading.catch(() => (this.loading = undefined));
    }
    return this.loading;
  }

  /** Completes when the page has taken the request. Without a page there is nobody to tell, and callers time out. */
  async send<Name extends keyof PageRequests>(name: Name, ...args: PageRequests[Name]): Promise<void> {
    if (!this.window || this.window.isDestroyed) return;
    await this.window.messages.invoke(name, ...args).catch((error) => log(`${name} not sent: ${errorMessage(error)}`));
  }

  async click(): Promise<void> {
    await (await this.getWindow()).click('#scanBtn');
  }

  private async loadWindow(): Promise<BleWindow> {
    const window = this.source();
    if (window !== this.window) {
      this.window = window;
      for (const [name, listener] of Object.entries(this.listeners.notices)) window.messages.on(name, listener);
      window.events.on('bluetooth-devices', this.listeners.onChoice).once('close', this.listeners.onClosed);
    }
    await window.load(Platform.pages.addressOf('bleBridge/index.html'));
    log('bridge ready.');
    return window;
  }
}
