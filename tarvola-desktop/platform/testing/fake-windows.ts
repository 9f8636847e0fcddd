/*
 * Stands in for the platform's windows in tests. Each fake joins two peers, one for the shell and
 * one for the page, by functions that pass bytes across in microtasks, so real messages travel
 * without a browser. The other calls are only recorded in fields for a test to read.
 * useFakeWindows swaps the fakes in before each test and puts the original back afterwards.
 */
import { EventEmitter } from 'node:events';
import { beforeEach } from 'vitest';
import type { AppWindow, Rectangle, Size, WindowEvents, WindowOptions } from '../interfaces/windows';
import { Peer } from '../channel/peer';
import { Platform } from '../platform';

/** A window without a browser. The test plays the page through `page`, and the user through `events` and `close`. */
export class FakeWindow implements AppWindow {
  readonly events = new EventEmitter<WindowEvents>();
  readonly messages: Peer;
  readonly page = new Peer(console.error);
  readonly title: string;
  /** The notifications that the shell has sent, as name and arguments. */
  readonly sent: unknown[][] = [];
  readonly history: number[] = [];
  readonly clicks: string[] = [];
  isDestroyed = false;
  isMaximized: boolean;
  /**
   * Bounds may be partial: a width of 800 alone gives x 0, y 0, width 800 and height 0.
   */
  normalBounds: Rectangle;
  zoomFactor = 1;
  focusCount = 0;
  address?: string;
  progress?: number;
  userAgent?: string;

  constructor(readonly options: WindowOptions) {
    this.title = options.name;
    this.isMaximized = options.maximized ?? false;
    this.normalBounds = { x: 0, y: 0, width: 0, height: 0, ...options.bounds };
    this.messages = new Peer(console.error, options.requestChannel ? Platform.channel : undefined);
    // The two functions name each other as the way back. That works because neither body runs
    // before both exist, and the microtask lets a send return before its message is received.
    const toPage = (bytes: Uint8Array) => queueMicrotask(() => this.page.receive(bytes, toShell));
    const toShell = (bytes: Uint8Array) => queueMicrotask(() => this.messages.receive(bytes, toPage));
    this.messages.connect(toPage);
    this.page.connect(toShell);
    const send = this.messages.send.bind(this.messages);
    // Replaced on this instance only, so that the message is noted and then still sent through the
    // bound original.
    this.messages.send = (...message) => {
      this.sent.push(message);
      send(...message);
    };
  }

  async load(address: string): Promise<void> {
    this.address = address;
  }

  close(): void {
    if (this.isDestroyed) return;
    // Set before the event, so a listener that calls close again returns at once.
    this.isDestroyed = true;
    this.events.emit('close');
    queueMicrotask(() => this.events.emit('closed'));
  }

  focus(): void {
    this.focusCount++;
  }

  setSize(size: Size): void {
    this.normalBounds = { ...this.normalBounds, ...size };
  }

  setZoomFactor(factor: number): void {
    this.zoomFactor = factor;
  }

  setProgress(fraction: number): void {
    this.progress = fraction;
  }

  async setUserAgent(userAgent: string): Promise<void> {
    this.userAgent = userAgent;
  }

  async canGo(): Promise<boolean> {
    return false;
  }

  go(step: number): void {
    this.history.push(step);
  }

  async click(selector: string): Promise<void> {
    this.clicks.push(selector);
  }
}

/** Replaces the platform's windows for every test of the file. The list holds those that the running test has made. */
export function useFakeWindows(): FakeWindow[] {
  const windows: FakeWindow[] = [];
  beforeEach(() => {
    const original = Platform.windows;
    // Emptied in place, because the test file keeps the array it was given.
    windows.length = 0;
    Platform.windows = {
      create(options) {
        const window = new FakeWindow(options);
        windows.push(window);
        return window;
      },
      workAreas: async () => [{ x: 0, y: 0, width: 1280, height: 1000 }],
    };
    // Vitest runs the returned function after the test.
    return () => {
      for (const window of windows) {
        // The closed event would come a microtask later, when the platform's own windows are back.
        window.events.removeAllListeners('closed');
        window.close();
      }
      Platform.windows = original;
    };
  });
  return windows;
}
