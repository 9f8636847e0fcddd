/*
 * Checks the two notification services and the bell menu, mostly by the exact texts that a user
 * reads. Permission requests are set up by filling the entity caches. Shared files come from
 * answering the HTTP request that `load` sends or, for the desktop, from setting the file signal
 * directly. Local storage is cleared before each test, so names stored by one do not reach the
 * next.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test } from 'vitest';
import type { ShareRole } from '#common/records/enumerations/item';
import { LocalStorageService } from '#web/core/storage/local-storage.service';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { MotionFileService } from '#web/motion/files/motion-file.service';
import { click, render, texts } from '#web/shared/testing/screen';
import { NotificationsMenuComponent } from '../header/notifications-menu/notifications-menu.component';
import { frameProviders } from '../testing/frame-providers';
import { ShareRequestNotificationService } from './share-request-notification.service';
import { SharedMotionNotificationService } from './shared-motion-notification.service';

beforeEach(() => {
  localStorage.clear();
  TestBed.configureTestingModule({ providers: frameProviders() });
});

/**
 * The age is taken off the current time in days of 86,400,000 ms. The expected texts count down
 * from 90 days, so a file aged 80 days reads as 10 left.
 */
const file = (name: string, collarId: number, daysOld = 0, size = 1024) => ({
  name,
  collarId,
  size,
  createdDateTime: new Date(Date.now() - daysOld * 86_400_000).toISOString(),
});

/**
 * `load` has to run before `expectOne`, which looks for a request already sent. `flush` answers at
 * once, so the returned service holds the result. A second call within a test gets the same
 * service instance, with the state left by the first.
 */
function loadFiles(answer: object, status = 200): SharedMotionNotificationService {
  const service = TestBed.inject(SharedMotionNotificationService);
  service.load();
  TestBed.inject(HttpTestingController)
    .expectOne(({ url }) => url.endsWith('shared-motion-files'))
    .flush(answer, { status, statusText: 'Status' });
  return service;
}

test('permission requests are grouped by kind, person and role', () => {
  const asked = (id: number, requestedRole: ShareRole, name?: string) => ({
    id,
    name,
    requestedShares: [{ deviceId: id, email: 'a@b.c', requestedRole }],
  });
  const { collar, animal } = TestBed.inject(ItemEntityServices);
  // Collars 5 and 9 share a group although 7 lies between them, and the group stands where its
  // first member appeared.
  collar.addAllToCache([asked(5, 'DATA_MANAGER'), asked(7, 'READER'), asked(9, 'DATA_MANAGER')]);
  // Animal 1 has no name and is therefore listed by its id, beside Kira.
  animal.addAllToCache([asked(1, 'READER'), asked(2, 'READER', 'Kira')]);
  expect(
    TestBed.inject(ShareRequestNotificationService)
      .notifications()
      .map(({ message }) => message),
  ).toEqual([
    'a@b.c requested Data Manager role for 2 collars (IDs: 5, 9).',
    'a@b.c requested Reader role for collar ID 7.',
    'a@b.c requested Reader role for 2 animals (ID 1, Kira).',
  ]);
});

test('only those requests are shown that the user can answer, and that are open', () => {
  const { collar } = TestBed.inject(ItemEntityServices);
  const email = 'a@b.c';
  const asked = (id: number, requestedRole: ShareRole, role: ShareRole = 'OWNER') => ({
    id,
    role,
    shares: [{ email, role: 'DATA_MANAGER' as const }],
    requestedShares: [{ deviceId: id, email, requestedRole }],
  });
  // Of the five requests only that for collar 3 is left. Requests 1 and 2 ask for no more than the
  // Data Manager share already given, 4 asks for a role above the user's own, and 5 reaches a mere
  // reader, who cannot give roles.
  collar.addAllToCache([
    asked(1, 'READER'),
    asked(2, 'DATA_MANAGER'),
    asked(3, 'DEVICE_MANAGER'),
    asked(4, 'DEVICE_MANAGER', 'DATA_MANAGER'),
    { ...asked(5, 'READER', 'READER'), shares: [] },
  ]);
  const service = TestBed.inject(ShareRequestNotificationService);
  expect(service.notifications().map(({ requests }) => requests)).toEqual([
    [{ deviceId: 3, email, requestedRole: 'DEVICE_MANAGER' }],
  ]);

  // A series of answers can fail halfway, so what is known of its items is out of date.
  service.accept(service.notifications()[0]);
  const http = TestBed.inject(HttpTestingController);
  // The one request that is not a GET is the answer being sent, and it is made to fail.
  http.expectOne(({ method }) => method !== 'GET').flush('', { status: 500, statusText: 'Status' });
  // `expectOne` throws when nothing matches, so this line is itself the check that collar 3 is
  // fetched again after the failure.
  http.expectOne(({ method, url }) => method === 'GET' && url.includes('/3'));
});

// In the second case collar 7 is named once for its two files and sorts before 12, and ages of 80
// and 2 days give the span 10–88. In the third, 12 files of 1024 bytes add up to 12 KB, and an age
// of 100 days shows as 0 left, not as a negative number.
test.each([
  { files: [file('a', 3)], message: '1 shared motion file available for collar ID 3 (1 KB · 90d left).' },
  {
    files: [file('a', 12, 80, 3.5 * 2 ** 20), file('b', 7, 2, 0), file('c', 7, 2, 0)],
    message: '3 shared motion files available for 2 collars (IDs: 7, 12) (3.5 MB · 10–88d left).',
  },
  {
    files: Array.from({ length: 12 }, (_, id) => file(`f${id}`, id, 100)),
    message:
      '12 shared motion files available for 12 collars (IDs: 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, ...) (12 KB · 0d left).',
  },
])('$message', ({ files, message }) => {
  expect(loadFiles(files).notification()?.message).toBe(message);
});

test('opening the bell marks the files as seen; the list outlasts a failed load and forgets vanished files', async () => {
  const stored = () => TestBed.inject(LocalStorageService).get('seen-shared-motion-files');
  loadFiles([file('a', 1), file('b', 1)]);
  await render(NotificationsMenuComponent);
  expect(texts('#notifications-count')).toEqual(['1']);
  await click('Notifications');
  expect(texts('#notifications-count')).toEqual([]);
  expect(texts('h2')).toEqual(['Shared Motion Files']);

  // The failed load empties the file list but not the stored names. That is why `b` still counts
  // as seen when the next load brings it back, while `a`, missing from that answer, is dropped.
  expect(loadFiles({}, 500).notification()).toBeUndefined();
  expect(stored()).toBe('["a","b"]');
  expect(loadFiles([file('b', 1)]).hasUnseenFiles()).toBe(false);
  expect(stored()).toBe('["b"]');
});

test('the desktop lists ten of the files that it has not downloaded', async () => {
  // File `f0` is already local, so eleven remain: ten rows starting with collar 1, then '...' in
  // place of the eleventh.
  const files = Array.from({ length: 12 }, (_, id) => ({ ...file(`f${id}`, id), isLocal: id === 0 }));
  TestBed.inject(MotionFileService).sharepointFiles.set(files);
  await render(NotificationsMenuComponent);
  await click('Notifications');
  expect(texts('.file span').slice(0, 2)).toEqual(['Magnetic field data · Collar 1', '1 KB · 90d left']);
  expect(texts('.file').slice(10)).toEqual(['...']);
  expect(texts('#notifications-count')).toEqual(['1']);
});
