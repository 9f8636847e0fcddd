/*
 * Checks the import dialog and its status texts, both as a browser page that uploads and as a
 * desktop page that hands rows to the shell. The status test calls importStatus directly; the
 * other two open the dialog, click its buttons and compare what the fakes received with what the
 * user was told. Whether the page counts as local depends on the fake bridge being set up before
 * the dialog opens.
 */
import { TestBed } from '@angular/core/testing';
import { throwError, timer } from 'rxjs';
import { expect, test, vi } from 'vitest';
import type { AnyEventDto } from '#common/records/events/any-event';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { refuse, setUpItems } from '#web/items/testing/item-test-bed';
import { click, control, eventually, mayWindowClose, openDialog, texts } from '#web/shared/testing/screen';
import { columnTexts } from '#web/table/testing/table-screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { importStatus } from '../import-rows';
import { portionSize } from '../store-in-portions';
import { CsvImportDialogComponent } from './csv-import-dialog.component';

// The warning depends on what is left after the import: 1500 - 600 = 900 is below 1000 and warns,
// while 1600 - 600 = 1000 is just enough for ok. With 400 left, a local import passes and an
// upload is refused.
test.each([
  { allowance: 1500, isLocal: true, canImport: true, statusMessage: '1500 until upload limit reached' },
  { allowance: 1600, isLocal: false, canImport: true, statusMessage: 'ok' },
  { allowance: 400, isLocal: true, canImport: true, statusMessage: 'upload limit reached' },
  { allowance: 400, isLocal: false, canImport: false, statusMessage: 'Exceeds upload limit (400 remaining)' },
  { allowance: 0, isLocal: false, canImport: false, statusMessage: 'Upload limit reached (0 remaining)' },
])('600 positions against $allowance: $statusMessage', ({ allowance, isLocal, ...status }) => {
  const row = { role: 'OWNER', importCount: 600, availableEventUploadCount: allowance } as const;
  expect(importStatus(row, 'Position', isLocal)).toEqual(status);
});

test('an upload needs the right to every collar, and a retry sends only what is left', async () => {
  const batches: string[] = [];
  // Notes each batch as collar and size, such as 1:1000, and lets the very first one fail.
  const uploadPositions = (batch: AnyEventDto[]) => {
    batches.push(`${batch[0].idDevice}:${batch.length}`);
    return batches.length === 1 ? throwError(() => ({ error: '{"message":"Busy"}' })) : timer(0);
  };
  const showNewEvents = vi.fn();
  TestBed.configureTestingModule({
    providers: [{ provide: DesktopFrontendProviderService, useValue: { uploadPositions, showNewEvents } }],
  });
  const { notices } = setUpItems();
  const positions = (idDevice: number, length: number) => Array.from({ length }, () => ({ idDevice }));
  const dialog = await openDialog(CsvImportDialogComponent, {
    target: 'Position',
    dtos: [...positions(1, 4500), ...positions(2, 1), ...positions(3, 1)],
    knownCollars: [
      { id: 1, role: 'OWNER' },
      { id: 2, role: 'DATA_MANAGER' },
    ],
    isOffline: false,
  });

  // Collar 3 is not among the known collars, so it has no role and blocks the import until it is
  // removed.
  await eventually(() => expect(columnTexts(2)).toEqual(['ok', 'ok', 'Need Data Manager permission']));
  expect(control('Import')).toHaveProperty('disabled', true);
  await click('Remove');
  await click('Import');
  // Of 4500 rows for collar 1, the failed batch of 1000 and the 500 not yet sent are left. Collar
  // 2 went through and has no row any more.
  await eventually(() => expect(texts('td[data-col-idx]')).toEqual(['1', '1500', 'Busy']));
  await click('Retry');

  expect(await dialog.result()).toBe(true);
  expect(batches).toEqual(['1:1000', '1:1000', '1:1000', '1:1000', '2:1', '1:1000', '1:500']);
  // Each run counts from zero: 3 * 1000 + 1 in the first, 1000 + 500 in the retry.
  expect(notices).toEqual([
    'Uploaded 3001 positions. Upload failed for collar 1: Busy',
    'Uploaded 1500 positions successfully.',
  ]);
  expect(showNewEvents).toHaveBeenCalledTimes(2);
});

const notice = (kind: string, text: string) => [[kind, expect.stringContaining(text)]];

test.each([
  { failure: '', notices: notice('success', 'Position file imported successfully.') },
  {
    failure: 'stored, but not uploaded: need to be online',
    notices: notice(
      'info',
      'Position file imported successfully. No data upload to Tarvola Web. Cause: Application is',
    ),
  },
  { failure: 'disk full', notices: notice('error', 'Failed to import Position file.') },
])('a large import goes to the shell in portions, with one notice: $notices.0', async ({ failure, notices }) => {
  const mayClose: boolean[] = [];
  // push returns the new length, so only the third and last portion can be refused. Each call also
  // records whether the window could have been closed at that moment.
  const fileImport = () => (mayClose.push(mayWindowClose()) === 3 && failure ? refuse(failure) : { success: true });
  const shell = fakeDesktopBridge({ event: { fileImport }, connection: { getDevices: () => [] } });
  TestBed.configureTestingModule({
    providers: [{ provide: DesktopFrontendProviderService, useValue: { showNewEvents: vi.fn() } }],
  });
  setUpItems();
  const dialog = await openDialog(CsvImportDialogComponent, {
    target: 'Position',
    dtos: Array.from({ length: 2 * portionSize + 1 }, () => ({ idDevice: 1 })),
    knownCollars: [{ id: 1, role: 'OWNER' }],
    isOffline: false,
  });
  await click('Import');
  await eventually(() => expect(shell.notices).toEqual(notices));

  const calls = shell.callsTo('event', 'fileImport');
  expect(calls.map(([, rows]) => rows.length)).toEqual([portionSize, portionSize, 1]);
  const importId = calls[0][2]?.importId;
  // All portions share one import ID and count up from 0; the last alone says that nothing
  // follows.
  expect(calls.map(([, , portion]) => portion)).toEqual(
    calls.map((_, index) => ({ importId, index, moreFollows: index < 2 })),
  );
  expect(await dialog.result()).toBe(true);
  // Closing is held back during each portion and allowed again once the import has ended, even
  // after a failure.
  expect([...mayClose, mayWindowClose()]).toEqual([false, false, false, true]);
});
