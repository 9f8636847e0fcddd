import type { CDPSession, Protocol } from 'puppeteer-core';
import type { Tab } from './driver';

type Guard = (target: string, current: string) => boolean;

const withoutFragment = (address: string) => address.split('#')[0];
const isWebAddress = (address: string) => /^https?:/.test(address);

/** Loads pages into a tab, and keeps the tab from going anywhere that its guard refuses. */
export class Navigation {
  private current = '';
  private loading?: string;
  private readonly session: CDPSession;

  constructor(
    private readonly tab: Tab,
    private readonly allow: Guard,
  ) {
    this.session = tab.session;
  }

  async watch(): Promise<void> {
    const { session } = this;
    session.on('Page.frameNavigated', ({ frame }) => {
      if (!frame.parentId) this.current = frame.url;
    });
    session.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
      if (frameId === this.tab.targetId) this.current = url;
    });
    // Addresses such as `tarvola://…` never reach the network, where all others are stopped.
    session.on('Page.frameRequestedNavigation', ({ frameId, url }) => {
      if (frameId !== this.tab.targetId || isWebAddress(url) || url.startsWith('blob:') || this.isAllowed(url)) return;
      session.send('Page.stopLoading').catch(() => undefined);
    });
    await session.send('Page.enable');
  }

  /** Decides about a paused request for a document, or its response. */
  async screen(paused: Protocol.Fetch.RequestPausedEvent): Promise<void> {
    const { requestId } = paused;
    const target = paused.frameId === this.tab.targetId ? this.targetOf(paused) : undefined;
    // Of all reasons only this one leaves the present page in place.
    if (target && !this.isAllowed(target))
      await this.session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
    else await this.session.send('Fetch.continueRequest', { requestId });
  }

  async load(address: string): Promise<void> {
    const loaded = new Set<string>();
    let check = () => {};
    const note = ({ name, frameId, loaderId }: Protocol.Page.LifecycleEventEvent) => {
      if (name !== 'load' || frameId !== this.tab.targetId) return;
      loaded.add(loaderId);
      check();
    };
    this.loading = withoutFragment(URL.parse(address)?.href ?? address);
    this.session.on('Page.lifecycleEvent', note);
    try {
      await this.session.send('Page.setLifecycleEventsEnabled', { enabled: true });
      const { loaderId, errorText } = await this.session.send('Page.navigate', { url: address });
      if (errorText) throw new Error(`${errorText} while loading ${address.split('?')[0]}`);
      // A page that sends itself on before it has loaded ends with the load of its successor.
      if (loaderId && !loaded.has(loaderId)) await new Promise<void>((resolve) => (check = resolve));
      // Going back must not lead to the empty page that the window started with.
      await this.session.send('Page.resetNavigationHistory').catch(() => undefined);
    } finally {
      this.loading = undefined;
      this.session.off('Page.lifecycleEvent', note);
    }
  }

  async historyEntry(step: number): Promise<Protocol.Page.NavigationEntry | undefined> {
    const { entries, currentIndex } = await this.session.send('Page.getNavigationHistory');
    return entries[currentIndex + step];
  }

  private targetOf({
    request,
    responseStatusCode,
    responseErrorReason,
    responseHeaders,
  }: Protocol.Fetch.RequestPausedEvent) {
    if (responseErrorReason) return undefined;
    if (responseStatusCode === undefined) {
      return request.url === this.loading ? undefined : request.url + (request.urlFragment ?? '');
    }
    const location = responseHeaders?.find(({ name }) => name.toLowerCase() === 'location')?.value;
    const isRedirect = responseStatusCode >= 300 && responseStatusCode < 400;
    return isRedirect && location ? URL.parse(location, request.url)?.href : undefined;
  }

  private isAllowed(target: string): boolean {
    return this.allow(target, this.current);
  }
}
