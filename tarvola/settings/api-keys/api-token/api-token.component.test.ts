/*
 * Checks that the key list recovers from a failed first load without being opened again. The fake
 * bridge first refuses and then serves a key, and the change notice makes the component ask once
 * more.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { DataChangesService } from '#web/items/cache/data-changes.service';
import { refuse, setUpItems } from '#web/items/testing/item-test-bed';
import { render, settle, texts } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { ApiTokenComponent } from './api-token.component';

test('keys that could not be loaded offline are there after the next synchronisation', async () => {
  const shell = fakeDesktopBridge({ apiKeys: { getAllApiKeys: () => refuse('need to be online') } });
  setUpItems();
  await render(ApiTokenComponent);
  // A refused load leaves the list at its initial empty value.
  expect(texts('tr.data-row')).toEqual([]);
  // Changing what the bridge serves does not touch the component; only the notice below starts
  // another load.
  shell.serve({
    apiKeys: {
      getAllApiKeys: () => [{ id: 'a', label: 'Field laptop', keySuffix: 'a1b2', expiresAt: '2030-01-01T00:00:00Z' }],
    },
  });
  TestBed.inject(DataChangesService).everythingChanged();
  await settle();
  await settle();
  expect(texts('tr.data-row')).toEqual([expect.stringContaining('Field laptop')]);
});
