import '@angular/compiler';
import { TestBed } from '@angular/core/testing';
import { BrowserTestingModule, platformBrowserTesting } from '@angular/platform-browser/testing';
import { afterAll, afterEach } from 'vitest';

TestBed.initTestEnvironment(BrowserTestingModule, platformBrowserTesting(), {
  errorOnUnknownElements: true,
  errorOnUnknownProperties: true,
});

afterEach(() => {
  TestBed.resetTestingModule();
  // Files that opt into the node environment have no browser storage.
  if (typeof window !== 'undefined') {
    window.localStorage.clear();
    window.sessionStorage.clear();
  }
});

// A browser drops a page's timers with the page. Here they belong to the process, and would fire without a document.
const timers: Parameters<typeof clearTimeout>[0][] = [];
const remembering = <Start extends typeof setTimeout | typeof setInterval>(start: Start): Start =>
  new Proxy(start, {
    apply(target, self, callArguments) {
      timers.push(Reflect.apply(target, self, callArguments));
      return timers.at(-1);
    },
  });
globalThis.setTimeout = remembering(setTimeout);
globalThis.setInterval = remembering(setInterval);
afterAll(() => timers.forEach((timer) => clearTimeout(timer)));
