/*
 * Checks that the pages ask before they end, both through `end` and when the window closes. The
 * first test registers reasons in injectors of different lifetimes and follows them as they come
 * and go, on the desktop and on the phone. The second lets a dialog give the reasons, first by
 * saving and then by being filled in.
 */
import { Component, createEnvironmentInjector, EnvironmentInjector, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { click, eventually, mayWindowClose, settle, texts, type } from '#web/shared/testing/screen';
import { fakeDesktopBridge, fakePhoneBridge } from '#web/testing/fake-bridges';
import { askBeforeEnding, EndingService } from './ending.service';

test.each([
  { host: 'desktop', shell: fakeDesktopBridge, asksOnUnload: true },
  { host: 'phone', shell: fakePhoneBridge, asksOnUnload: false },
])('on the $host every given reason is named before the pages end', async ({ shell, asksOnUnload }) => {
  // Comes before anything injects `EndingService`, whose constructor decides by the shell whether
  // it listens to `beforeunload`.
  shell();
  const isWriting = signal(false);
  // An injector of its own can be destroyed halfway through the test, which takes back the reason
  // registered in it.
  const dialog = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
  TestBed.runInInjectionContext(() => askBeforeEnding('A write would break off.', isWriting));
  dialog.runInContext(() => askBeforeEnding('A command would be lost.', () => true));
  const end = vi.fn<() => void>();
  const choose = async (answer: string) => {
    TestBed.inject(EndingService).end('Exit', end);
    await settle();
    const question = texts('h2, p');
    await click(answer);
    await eventually(() => expect(texts('h2')).toEqual([]));
    return question;
  };

  // `isWriting` is still false, so its reason is registered but not named.
  expect(await choose('Cancel')).toEqual(['Exit', 'A command would be lost. Do you want to continue?']);
  isWriting.set(true);
  dialog.destroy();
  expect(await choose('Cancel')).toEqual(['Exit', 'A write would break off. Do you want to continue?']);
  // The write is still a reason here. The phone lets the window close all the same, because
  // nothing listens to `beforeunload` there.
  expect(mayWindowClose()).toBe(!asksOnUnload);
  expect(end).not.toHaveBeenCalled();
  await choose('Confirm');
  expect(end).toHaveBeenCalledOnce();

  isWriting.set(false);
  expect(mayWindowClose()).toBe(true);
  // With no reason left, `end` runs at once and without a dialog, which makes it the second call.
  TestBed.inject(EndingService).end('Exit', end);
  expect(end).toHaveBeenCalledTimes(2);
});

test('the pages end only after a question while a dialog is filled in or saving', async () => {
  @Component({ template: '<input />' })
  class Form extends DialogContent<undefined, string> {}
  fakeDesktopBridge();
  // Creating the service is what registers the dialog reasons and the `beforeunload` listener;
  // without this line nothing would hold the window.
  TestBed.inject(EndingService);
  const stored = new Subject();
  const dialog = TestBed.inject(DialogService).open(Form, { save: () => stored });
  const mayClose = [mayWindowClose()];
  dialog.close('entered');
  mayClose.push(mayWindowClose());
  stored.complete();
  // Before the close, while `stored` is open, and after it has completed.
  await eventually(() => expect([...mayClose, mayWindowClose()]).toEqual([true, false, true]));

  const next = TestBed.inject(DialogService).open(Form, { save: () => stored });
  await settle();
  await type('input', 'Nova');
  expect(mayWindowClose()).toBe(false);
  next.close();
  await eventually(() => expect(mayWindowClose()).toBe(true));
});
