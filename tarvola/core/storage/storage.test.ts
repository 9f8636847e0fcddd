/*
 * Runs both storage services against the browser's real storage. The first test covers the layout
 * check and the user prefix together, the second the reading of broken JSON.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test, vi } from 'vitest';
import { AuthService } from '../auth/auth.service';
import { FixedUserAuthService } from '../auth/fixed-user-auth.service';
import { LocalStorageService } from './local-storage.service';
import { SessionStorageService } from './session-storage.service';

// Another layout version empties the storage, so Bob's entry survives only under 1.1.
test.each([
  { version: '1.0', kept: {} },
  { version: '1.1', kept: { bob_tour: 'false' } },
])('values are stored per user, over those of layout $version', ({ version, kept }) => {
  // Has to be stored before the service is injected, because its constructor compares the version
  // and clears.
  localStorage.setItem('localStorageVersion', version);
  localStorage.setItem('bob_tour', 'false');
  TestBed.overrideProvider(AuthService, { useValue: new FixedUserAuthService('ann', 'ROLE_USER') });
  const storage = TestBed.inject(LocalStorageService);

  storage.set('raw', 'text', false);
  storage.setDatatableColumns('collars', ['id']);

  // `raw` was stored without JSON and so has no quotes, unlike the columns.
  expect({ ...localStorage }).toEqual({
    ...kept,
    localStorageVersion: '1.1',
    ann_raw: 'text',
    'ann_columns-collars': '["id"]',
  });
  expect(storage.getDatatableColumns('collars')).toEqual(['id']);
  expect(storage.getDatatableColumns('traps')).toBeUndefined();
});

test('a session value that is not JSON reads as nothing', () => {
  const log = vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  const storage = TestBed.inject(SessionStorageService);
  // Passing false keeps the brace as it is; as JSON it would become a valid quoted string.
  storage.set('key', '{', false);
  expect([storage.getParsed('key'), storage.getParsed('other')]).toEqual([undefined, null]);
  expect(log).toHaveBeenCalledOnce();
});
