import type { EventEmitter } from 'node:events';
import type { Messages } from './channel';

export interface Size {
  width: number;
  height: number;
}

export interface Rectangle extends Size {
  x: number;
  y: number;
}

export interface KeyPress {
  /** As `KeyboardEvent.key`. */
  key: string;
  control: boolean;
  alt: boolean;
}

export interface BluetoothChoice {
  /** The addresses of the devices found so far. */
  addresses: string[];
  /** Ends the page's device request with that device; an empty address cancels it. */
  pick(address: string): void;
}

export interface WindowEvents {
  /** The window is going, by the user's or the program's doing. Its last bounds can still be read. */
  close: [];
  closed: [];
  /** A key went down with Control or Alt, or a function key did. Plain typing is never reported. */
  key: [press: KeyPress];
  zoom: [direction: 'in' | 'out'];
  'context-menu': [];
  console: [message: string];
  /** Raised repeatedly while the page's request for a device is open; needs the option `bluetooth`. */
  'bluetooth-devices': [choice: BluetoothChoice];
}

export interface WindowOptions {
  /** The window's `title` for the program and its log; the title bar shows the title of the page. */
  name: string;
  /** Never shown. */
  hidden?: boolean;
  /** Without a position the window is centred on the primary display. */
  bounds?: Size | Rectangle;
  maximized?: boolean;
  /** The window closes with its parent. */
  parent?: AppWindow;
  /** The parent takes no input while this window is open. */
  modal?: boolean;
  /** File of a script that runs before each of the application's own pages, and before no other page. */
  bridge?: string;
  /** Lets the bridge call the handlers of the request channel. */
  requestChannel?: boolean;
  /** Lets the page itself use `pageMessages`; in place of a bridge. */
  pageMessages?: boolean;
  /** Frees the page's requests from cross-origin checks. */
  crossOriginRequests?: boolean;
  bluetooth?: boolean;
  /** Lets the page open windows of its own, as sign-in pages do. */
  popups?: boolean;
  /** Shares no cookies with the other windows, and leaves none behind. */
  isPrivate?: boolean;
  devTools?: boolean;
  /** Asked before every navigation and redirect that `load` did not start itself. By default only reloading is allowed. */
  allowNavigation?(target: string, current: string): boolean;
}

/** Usable at once: what is asked of a window that is still opening happens when it is there. */
export interface AppWindow {
  readonly events: EventEmitter<WindowEvents>;
  /** The link to the window's bridge or page. */
  readonly messages: Messages;
  readonly title: string;
  readonly isDestroyed: boolean;
  readonly isMaximized: boolean;
  /** Position and size as they are when neither maximised nor minimised. */
  readonly normalBounds: Rectangle;
  readonly zoomFactor: number;
  /** Completes when the page has loaded and its bridge is connected; fails when it cannot load or the window closes. */
  load(address: string): Promise<void>;
  close(): void;
  /** Restores the window when minimised, raises it and gives it the keyboard. */
  focus(): void;
  setSize(size: Size): void;
  setZoomFactor(factor: number): void;
  /** From 0 to 1; above 1 is endless, below 0 removes the indicator. */
  setProgress(fraction: number): void;
  setUserAgent(userAgent: string): Promise<void>;
  canGo(step: -1 | 1): Promise<boolean>;
  go(step: -1 | 1): void;
  /** Clicks an element in a way that counts as the user's gesture. */
  click(selector: string): Promise<void>;
}

export interface Windows {
  create(options: WindowOptions): AppWindow;
  /** The work areas of the attached displays, the primary one first. */
  workAreas(): Promise<[Rectangle, ...Rectangle[]]>;
}
