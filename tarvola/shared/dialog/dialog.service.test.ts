/*
 * Runs DialogService with real dialogs around a small probe component and checks what openers rely
 * on: which results confirm, when a save lets the dialog close, what "Back" does, how a second
 * dialog looks and how far an edge can be dragged. A fresh test bed gives each test its own
 * service. Since dialogs render and close asynchronously, the tests settle, wait for afterClosed
 * or poll before they check the outcome.
 */
import { Location } from '@angular/common';
import { Component, Output, signal, viewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { MatDialogState } from '@angular/material/dialog';
import { defer, EMPTY, firstValueFrom, Subject } from 'rxjs';
import { beforeEach, expect, test, vi } from 'vitest';
import { drag, eventually, find, screenProviders, settle } from '../testing/screen';
import { AnswerOutput } from './answer-output';
import { DialogContent } from './dialog-content';
import { DialogService } from './dialog.service';

/**
 * The heading gives the frame something to name the dialog by, and the unknown result type lets
 * tests close with any value.
 */
@Component({ template: '<h2>{{ data }}</h2>' })
class Probe extends DialogContent<string, unknown> {}

let dialogs: DialogService;

beforeEach(() => {
  dialogs = TestBed.configureTestingModule({ providers: screenProviders }).inject(DialogService);
});

// 0 and the empty text are falsy but still confirm, so a plain truthiness check in the service
// would fail here.
test.each([
  { result: 0, calls: [['confirm', 0]] },
  { result: '', calls: [['confirm', '']] },
  { result: false, calls: [['cancel']] },
  { result: null, calls: [['cancel']] },
  { result: undefined, calls: [['cancel']] },
])('closing with $result calls $calls', async ({ result, calls }) => {
  const seen: unknown[] = [];
  const handle = dialogs.open(Probe, {
    afterOpened: (content) => content.close(result),
    afterConfirm: (value) => seen.push(['confirm', value]),
    afterCancel: () => seen.push(['cancel']),
  });
  await firstValueFrom(handle.afterClosed());
  expect(seen).toEqual(calls);
});

test('a dialog with something to save closes once that has succeeded, and until then keeps its content', async () => {
  const [refused, stored] = [new Subject(), new Subject()];
  const answers = [refused, stored];
  const saved: unknown[] = [];
  const handle = dialogs.open(Probe, {
    // With defer the result is noted on subscription, so `saved` counts the saves that really ran.
    // A surplus one would get EMPTY, complete at once and show up in the list.
    save: (result) => defer(() => (saved.push(result), answers.shift() ?? EMPTY)),
    afterConfirm: (result) => saved.push(`${result} confirmed`),
  });
  await settle();
  // Each with a double click, and with Escape.
  for (const result of ['first', 'first', undefined]) handle.close(result);
  // The failure resets isSaving, without which the second round of closing would be ignored.
  refused.error('refused');
  await settle();
  expect(handle.getState()).toBe(MatDialogState.OPEN);
  for (const result of ['second', 'second', undefined]) handle.close(result);
  stored.complete();
  await firstValueFrom(handle.afterClosed());
  // Of three calls per round only the first got through, and the confirmation came after the store
  // had completed.
  expect(saved).toEqual(['first', 'second', 'second confirmed']);
});

test.each([
  { dialog: 'one that only shows something', options: {}, state: MatDialogState.CLOSED },
  { dialog: 'one that was typed into', options: {}, types: true, state: MatDialogState.OPEN },
  { dialog: 'one with something to save', options: { save: () => EMPTY }, state: MatDialogState.OPEN },
  { dialog: 'one that Escape leaves open', options: { config: { disableClose: true } }, state: MatDialogState.OPEN },
])('going back leaves $dialog in state $state', async ({ options, types, state }) => {
  const handle = dialogs.open(Probe, options);
  await settle();
  // The frame listens on its host element, so the event has to bubble up from the content.
  if (types) find('h2').dispatchEvent(new Event('input', { bubbles: true }));
  const location = TestBed.inject(Location);
  location.go('/next');
  location.back();
  await eventually(() => expect(handle.getState()).toBe(state));
});

test('the answer to a component that has gone meanwhile is still heard', async () => {
  @Component({ selector: 'test-asker', template: '' })
  class Asker {
    @Output() readonly answered = new AnswerOutput<string>();
  }
  @Component({ imports: [Asker], template: '@if (isOpen()) { <test-asker (answered)="answers.push($event)" /> }' })
  class Host {
    readonly isOpen = signal(true);
    readonly answers: string[] = [];
    readonly asker = viewChild(Asker);
  }
  const { componentInstance: host } = TestBed.createComponent(Host);
  await settle();
  // Taken while the component exists, because the query is empty once it has been removed.
  const asker = host.asker();
  host.isOpen.set(false);
  await settle();
  expect(host.asker()).toBeUndefined();
  // Angular has unsubscribed the host's listener by now, which AnswerOutput ignores on purpose.
  asker?.answered.emit('yes');
  expect(host.answers).toEqual(['yes']);
});

test("the caller's size wins, a second dialog has a clear backdrop, and each is named by its heading", async () => {
  // openWide would give 50rem and a resizable frame; both are overridden here.
  dialogs.openWide(Probe, { data: 'Below', config: { width: '60vw' }, resizable: false });
  dialogs.open(Probe, { data: 'Above' });
  await settle();

  expect(find('.custom-dialog').style.width).toBe('60vw');
  expect(document.querySelector('.resize')).toBeNull();
  const backdrops = [...document.querySelectorAll('.cdk-overlay-backdrop')];
  expect(backdrops.map((backdrop) => backdrop.matches('.cdk-overlay-transparent-backdrop'))).toEqual([false, true]);
  expect(find(`#${find('[role="dialog"]').getAttribute('aria-labelledby')}`).textContent).toBe('Below');
});

// Sizes change by twice the travel: 400 + 2 × 50 = 500, while the right edge ignores the 9
// downwards. The corner at -40, -70 lands exactly on the minimum of 320 × 160. At -41 the width
// would be 318, and 251 down would make the height 802 in a window of 800, so both leave the
// opening size.
test.each([
  { handle: '.right', x: 50, y: 9, size: '500px 300px' },
  { handle: '.corner', x: -40, y: -70, size: '320px 160px' },
  { handle: '.corner', x: -41, y: 0, size: '50rem fit-content' },
  { handle: '.bottom', x: 0, y: 251, size: '50rem fit-content' },
])('dragging $handle of a 400 × 300 dialog by $x, $y gives $size', async ({ handle, x, y, size }) => {
  Object.defineProperties(document.documentElement, { clientWidth: { value: 1000 }, clientHeight: { value: 800 } });
  dialogs.openWide(Probe);
  await settle();
  // Supplies the size that the frame measures when a drag starts.
  vi.spyOn(find('quillmark-dialog-wrapper'), 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 400, 300));

  await drag(find(handle), x, y);
  const { width, height } = find('.custom-dialog').style;
  expect(`${width} ${height}`).toBe(size);
});
