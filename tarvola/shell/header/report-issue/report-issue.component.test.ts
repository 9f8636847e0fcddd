/*
 * Tests the issue form on both of its ways out: a browser posts it over HTTP, the desktop shell
 * gets it through the bridge. `openFilled` supplies a form that is ready to send, and each test
 * then changes the one thing it is about.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test, vi } from 'vitest';
import { click, control, find, openDialog, screenProviders, settle, texts, type } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { ReportIssueComponent } from './report-issue.component';

beforeEach(() => {
  TestBed.configureTestingModule({ providers: [screenProviders, provideHttpClient(), provideHttpClientTesting()] });
});

/**
 * The name is also the content, so the expected bytes follow from it.
 */
const image = (name: string) => new File([name], name, { type: 'image/png' });
/**
 * The button is judged by `aria-disabled`, not by `disabled`; without the attribute it counts as
 * ready.
 */
const canSend = () => control('Send').getAttribute('aria-disabled') !== 'true';

async function openFilled(files: File[] = []) {
  const dialog = await openDialog(ReportIssueComponent, { applicationDescription: 'Web' });
  await type('[formControlName="subject"]', 'Map');
  await type('textarea', 'It stays grey');
  // A file input's `files` takes only a `FileList`, so an array has to be defined over the
  // property. The browser's own event does not come with that, hence the dispatch.
  const chooser = Object.defineProperty(find('[type="file"]'), 'files', { value: files });
  chooser.dispatchEvent(new Event('change'));
  await settle();
  return dialog;
}

test('a browser posts the remaining images, cannot close meanwhile, and keeps the form after a failure', async () => {
  const { handle } = await openFilled(['a', 'b', 'c'].map(image));
  expect(texts('mat-checkbox')).toEqual([]);
  await click('Remove b');
  await click('Send');
  // The second click must send nothing: `expectOne` below fails if two requests are waiting.
  await click('Send');

  const call = TestBed.inject(HttpTestingController).expectOne(({ url }) => url.endsWith('/user/report-issue'));
  expect(call.request.body.getAll('files').map((file: File) => file.name)).toEqual(['a', 'c']);
  expect(handle.disableClose).toBe(true);

  // The failure must undo the lock on closing and leave the text for another try.
  call.flush('', { status: 500, statusText: 'Failed' });
  await settle();
  expect([handle.disableClose, canSend(), find<HTMLTextAreaElement>('textarea').value]).toEqual([
    false,
    true,
    'It stays grey',
  ]);
});

test('the desktop shell gets the bytes and the wish for logs, once it is online', async () => {
  let isOnline = true;
  const shell = fakeDesktopBridge({ app: { netIsOnline: () => isOnline, reportIssue: () => ({ success: true }) } });
  const dialog = await openFilled([image('a')]);

  // The variable changes before the event, so that a look at `netIsOnline` in response already
  // gets the new answer.
  isOnline = false;
  shell.emit('app', 'onSwitchToOffline');
  await settle();
  expect([canSend(), find<HTMLTextAreaElement>('textarea').disabled]).toEqual([false, true]);

  isOnline = true;
  shell.emit('app', 'onSwitchToOnline');
  await settle();
  await click('Send');
  expect(await dialog.result()).toBe(true);
  // 97 is the character code of `a`, the file's only byte. The last `true` in the call below is
  // the wish for logs, which nobody clicked, so it is on from the start.
  const attachment = { name: 'a', type: 'image/png', content: Uint8Array.of(97) };
  expect(shell.callsTo('app', 'reportIssue')).toEqual([['Map', 'It stays grey', [attachment], true]]);
});

test('an image that cannot be read stops the sending', async () => {
  const shell = fakeDesktopBridge({ app: { netIsOnline: () => true } });
  const unreadable = image('gone');
  // Only reading the content fails; choosing the file still works. The shell must not get a report
  // that lacks an image.
  vi.spyOn(unreadable, 'arrayBuffer').mockRejectedValue(new Error('NotReadableError'));
  await openFilled([unreadable]);
  await click('Send');
  expect(texts('.message')).toEqual(['Failed to load attachment files.']);
  expect(shell.callsTo('app', 'reportIssue')).toEqual([]);
});

// The subject is filled in already, so only the comment's length can hold the form back.
test('a comment of seven characters cannot be sent', async () => {
  await openFilled();
  await type('textarea', '1234567');
  expect(canSend()).toBe(false);
});
