/*
 * Checks with fake timers that the success notice of CommandDispatch queues behind error notices
 * that are already waiting.
 */
import { TestBed } from '@angular/core/testing';
import { expect, onTestFinished, test, vi } from 'vitest';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { texts } from '#web/shared/testing/screen';
import { tableProviders } from '#web/table/testing/table-screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { CommandDispatch } from './command-dispatch';

test('the notice of a sent command waits for the errors before it', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  fakeDesktopBridge({
    command: { addRemoteCommand: (command) => ({ ...command, idCommand: 1, commandState: 'CREATED' }) },
  });
  TestBed.configureTestingModule({ providers: tableProviders });
  const dispatch = TestBed.runInInjectionContext(() => new CommandDispatch('sent'));
  const notices = TestBed.inject(SnackbarService);
  // Both errors are raised before the send, so the queue holds two notices when the success
  // arrives.
  notices.error('first');
  notices.error('second');
  expect(await dispatch.send([{ deviceClassWithOwnIdPool: 'COLLAR', idDevice: 1 }])).toBe(true);

  const shown: string[][] = [];
  // Looks six times, at 3, 6, 9, 12, 15 and 18 seconds. Each error is seen twice and the success
  // once, so the last look must find no notice.
  for (let second = 0; second < 18; second += 3) {
    await vi.advanceTimersByTimeAsync(3000);
    shown.push(texts('mat-snack-bar-container'));
  }
  expect(shown).toEqual([['first'], ['first'], ['second'], ['second'], ['sent'], []]);
});
