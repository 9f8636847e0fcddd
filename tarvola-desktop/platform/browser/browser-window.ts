/*
 * Runs one window of the application as a page of the browser, from opening to closing. The
 * constructor starts the opening and keeps its promise; methods that need the browser's session
 * wait on it, so they may be called before the page exists. Two links, one for the page's own
 * messages and one for the host script, connect the page with this side. Closing tells the
 * listeners first, then marks the window destroyed, and only then waits for the page to go. A
 * parent holds its children and closes them with itself.
 */
import { EventEmitter } from 'node:events';
import type { CDPSession } from 'puppeteer-core';
import { Peer } from '../channel/peer';
import type { App } from '../interfaces/app';
import type { Channel } from '../interfaces/channel';
import type { AppWindow, KeyPress, Rectangle, Size, WindowEvents, WindowOptions } from '../interfaces/windows';
import { isOwnAddress } from '../origin';
import { hostScript, messagesScript } from '../program-files';
import type { Admission } from '../server/channel-sockets';
import type { PageServer } from '../server/page-server';
import type { Browser } from './browser';
import { shareResponse } from './cross-origin';
import type { Tab } from './driver';
import { injectScript } from './inject-script';
import { Navigation } from './navigation';
import { watchBluetooth, watchConsole } from './page-watchers';
import { centred, isWhole, Placement } from './placement';
import { readWorkAreas } from './work-areas';

export interface WindowContext {
  app: App;
  browser: Browser;
  channel: Channel;
  server: PageServer;
}

interface OpenTab extends Tab {
  navigation: Navigation;
}

export class BrowserWindow implements AppWindow {
  readonly events = new EventEmitter<WindowEvents>();
  readonly messages: Peer;
  /** The link to the host script, which gives a page what a browser window lacks: menus, shortcuts, modality. */
  readonly host: Peer;
  readonly title: string;
  tab?: Tab;
  /**
   * Turns true once the `close` listeners have run, while the page itself may still be open.
   */
  isDestroyed = false;
  zoomFactor = 1;

  private readonly placement = new Placement();
  private readonly admissions: Admission[] = [];
  private readonly children = new Set<BrowserWindow>();
  private readonly closing = Promise.withResolvers<void>();
  private readonly opened: Promise<OpenTab>;
  private isClosing = false;

  constructor(
    private readonly context: WindowContext,
    readonly options: WindowOptions,
  ) {
    this.title = options.name;
    this.messages = new Peer(this.report, options.requestChannel ? context.channel : undefined);
    this.host = new Peer(this.report);
    this.listenToHost();
    this.parent?.children.add(this);
    this.parent?.showModality();
    this.opened = this.open();
    // `report` stays silent once the window is destroyed, so the failure goes out before `close`.
    this.opened.catch((error: unknown) => {
      this.report(error);
      this.close();
    });
  }

  get isMaximized(): boolean {
    return this.placement.isMaximized;
  }

  get normalBounds(): Rectangle {
    return this.placement.normalBounds;
  }

  private get parent(): BrowserWindow | undefined {
    return this.options.parent instanceof BrowserWindow ? this.options.parent : undefined;
  }

  private get bridge(): string | undefined {
    return this.options.pageMessages ? messagesScript : this.options.bridge;
  }

  /**
   * A set keeps the order of insertion, so the youngest modal child wins. With modal A, plain B
   * and modal C this is C, and A once C has closed.
   */
  private get modalChild(): BrowserWindow | undefined {
    return [...this.children].findLast((child) => child.options.modal);
  }

  /**
   * Rejects when the window closes before the page is ready. Only for our own addresses, in a
   * window with a bridge script, does loading include the page's link.
   */
  async load(address: string): Promise<void> {
    const loading = this.opened.then(async ({ navigation }) => {
      this.messages.disconnect();
      await navigation.load(address);
      if (this.bridge && isOwnAddress(address)) await this.messages.connected;
    });
    // `closing` resolves rather than rejects, hence the check after the race. Without the race, a
    // window closed before its page connects could leave the caller waiting.
    await Promise.race([loading, this.closing.promise]);
    if (this.isDestroyed) throw new Error(`The window "${this.options.name}" was closed while it loaded`);
  }

  /**
   * The guard absorbs a second call, be it from a `close` listener or from the browser's news that
   * the page has gone. Children leave the set during the loop, which a set allows. The window
   * leaves its parent before the parent works out anew whether it is blocked.
   */
  close(): void {
    if (this.isClosing) return;
    this.isClosing = true;
    this.placement.stop();
    for (const child of this.children) child.close();
    this.events.emit('close');
    this.isDestroyed = true;
    this.closing.resolve();
    this.parent?.children.delete(this);
    this.parent?.showModality();
    void this.destroy();
  }

  focus(): void {
    this.whenOpen(async ({ session }) => {
      await this.placement.restore();
      await session.send('Page.bringToFront');
      this.modalChild?.focus();
    });
  }

  setSize(size: Size): void {
    this.whenOpen(() => this.placement.resize(size));
  }

  setZoomFactor(scale: number): void {
    this.zoomFactor = scale;
    // The browser's own zoom is out of the protocol's reach. With no size given, the page is laid out for the scale.
    this.whenOpen(({ session }) =>
      scale === 1
        ? session.send('Emulation.clearDeviceMetricsOverride')
        : session.send('Emulation.setDeviceMetricsOverride', {
            width: 0,
            height: 0,
            deviceScaleFactor: 0,
            mobile: false,
            scale,
          }),
    );
  }

  setProgress(fraction: number): void {
    this.host.send('progress', fraction);
  }

  async setUserAgent(userAgent: string): Promise<void> {
    await (await this.opened).session.send('Emulation.setUserAgentOverride', { userAgent });
  }

  async canGo(step: -1 | 1): Promise<boolean> {
    return (await (await this.opened).navigation.historyEntry(step)) !== undefined;
  }

  go(step: -1 | 1): void {
    this.whenOpen(async ({ session, navigation }) => {
      const entry = await navigation.historyEntry(step);
      if (entry) await session.send('Page.navigateToHistoryEntry', { entryId: entry.id });
    });
  }

  async click(selector: string): Promise<void> {
    const { session } = await this.opened;
    const asUser = (expression: string) => session.send('Runtime.evaluate', { expression, userGesture: true });
    // The browser process has to hear of the gesture before the page's handler asks it for anything.
    await asUser('undefined');
    // A selector without a match throws inside the page, which comes back as `exceptionDetails`
    // and not as a rejection. JSON quoting keeps quotes in the selector from ending the string.
    const { exceptionDetails } = await asUser(`document.querySelector(${JSON.stringify(selector)}).click()`);
    if (exceptionDetails) throw new Error(`Nothing to click at ${selector}`);
  }

  /** Runs an editing command such as "paste" on whatever has the focus in the page. */
  edit(command: string): void {
    this.whenOpen(({ session }) => session.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', commands: [command] }));
  }

  private async open(): Promise<OpenTab> {
    const { browser } = this.context;
    const { hidden, bounds, maximized, bluetooth, devTools } = this.options;
    const [tab, place] = await Promise.all([this.openTab(), hidden || !bounds ? undefined : this.place(bounds)]);
    const { session, targetId } = tab;
    // Set before the remaining steps, so that `destroy` can close the page even if one of them
    // fails.
    this.tab = tab;
    // Nobody sees a hidden page crash. Whoever needs it again makes a new one.
    if (hidden) session.once('Inspector.targetCrashed', () => this.close());
    // Unless the options say otherwise, only an address equal to the current one passes: from `/a`
    // that is `/a` again, not `/b`.
    const navigation = new Navigation(tab, this.options.allowNavigation ?? ((target, current) => target === current));
    // Steps that do not apply yield a falsy value, which counts as done. A step that rejects makes
    // the constructor close the window, except for the developer tools, whose failure is only
    // reported. Console messages are watched only if somebody listens by now.
    await Promise.all([
      !hidden && this.placement.start(browser.session, targetId, place?.bounds, maximized || place?.isWhole),
      navigation.watch(),
      this.intercept(session, navigation),
      !hidden && this.inject(session, hostScript, this.host),
      this.bridge && this.inject(session, this.bridge, this.messages),
      bluetooth && watchBluetooth(session, (choice) => this.events.emit('bluetooth-devices', choice)),
      this.events.listenerCount('console') && watchConsole(session, (message) => this.events.emit('console', message)),
      devTools && browser.session.send('Target.openDevTools', { targetId }).catch(this.report),
    ]);
    return { ...tab, navigation };
  }

  private openTab(): Promise<Tab> {
    const { browser, server } = this.context;
    const { name, hidden, bluetooth, isPrivate } = this.options;
    if (!hidden) return browser.openWindow(server.startAddress(name), isPrivate);
    return bluetooth ? browser.openHeadless(() => this.close()) : browser.openHidden();
  }

  /**
   * A rectangle is taken as it stands. A bare size is centred in the first work area, and one that
   * is whole there makes `open` ask for a maximised window.
   */
  private async place(bounds: Size | Rectangle): Promise<{ bounds: Rectangle; isWhole?: boolean }> {
    if ('x' in bounds) return { bounds };
    const [area] = await readWorkAreas(this.context.browser);
    return { bounds: centred(bounds, area), isWhole: isWhole(bounds, area) };
  }

  private async intercept(session: CDPSession, navigation: Navigation): Promise<void> {
    // The listener stands before `Fetch.enable`, since a paused request waits until it is
    // answered. The same request can pause twice, before it is sent and at its response.
    session.on('Fetch.requestPaused', (paused) => {
      const decision = paused.resourceType === 'Document' ? navigation.screen(paused) : shareResponse(session, paused);
      // The page may have given the request up in the meantime.
      decision.catch(() => undefined);
    });
    const resourceType = this.options.crossOriginRequests ? undefined : 'Document';
    await session.send('Fetch.enable', {
      patterns: [
        { resourceType, requestStage: 'Request' },
        { resourceType, requestStage: 'Response' },
      ],
    });
  }

  private async inject(session: CDPSession, script: string, peer: Peer): Promise<void> {
    const admission = this.context.server.sockets.admit(peer);
    // Kept before the script goes in, so `destroy` revokes it even when the injection fails.
    this.admissions.push(admission);
    await injectScript(session, script, admission.secret);
  }

  private listenToHost(): void {
    const { host, events } = this;
    // A page that starts now may have missed earlier `blocked` messages, so the state is sent
    // again.
    host.on('start', () => this.showModality());
    host.on('key', (press: KeyPress) => events.emit('key', press));
    host.on('zoom', (direction: 'in' | 'out') => events.emit('zoom', direction));
    host.on('context-menu', () => events.emit('context-menu'));
    host.on('blocked-input', () => this.modalChild?.focus());
    host.on('open-external', (address: string) => this.context.app.openExternal(address));
  }

  private showModality(): void {
    this.host.send('blocked', this.modalChild !== undefined);
  }

  private async destroy(): Promise<void> {
    // `tab` may be unset until the opening has settled, so a close during it waits here. `closed`
    // goes out last, after the page was closed and the admissions revoked.
    await this.opened.catch(() => undefined);
    await this.tab?.close();
    for (const admission of this.admissions) admission.revoke();
    this.events.emit('closed');
  }

  /**
   * Drops the action if the window was closed in the meantime. A failed opening lands here too but
   * is reported once: the constructor's handler ran first and destroyed the window, which silences
   * `report`.
   */
  private whenOpen(action: (tab: OpenTab) => Promise<unknown>): void {
    this.opened.then((tab) => (this.isDestroyed ? undefined : action(tab))).catch(this.report);
  }

  /** What fails because the window went away under it is of no interest. */
  private readonly report = (error: unknown): void => {
    if (!this.isDestroyed) this.context.app.events.emit('failure', error);
  };
}
