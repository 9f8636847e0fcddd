import { TestBed } from '@angular/core/testing';
import { lastValueFrom, noop, throwError, timer } from 'rxjs';
import { expect, test, vi } from 'vitest';
import type { AnyEventDto } from '#common/records/events/any-event';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { refuse, setUpItems } from '#web/items/testing/item-test-bed';
import { click, control, eventually, openDialog, texts } from '#web/shared/testing/screen';
import { columnTexts } from '#web/table/testing/table-screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { importStatus } from '../import-rows';
import { portionSize, storeInPortions } from '../store-in-portions';
import { CsvImportDialogComponent } from './csv-import-dialog.component';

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
    collars: [
      { id: 1, role: 'OWNER' },
      { id: 2, role: 'DATA_MANAGER' },
    ],
    isOffline: false,
  });

  await eventually(() => expect(columnTexts(2)).toEqual(['ok', 'ok', 'Need Data Manager permission']));
  expect(control('Import')).toHaveProperty('disabled', true);
  await click('Remove');
  await click('Import');
  await eventually(() => expect(texts('td[data-col-idx]')).toEqual(['1', '1500', 'Busy']));
  await click('Retry');

  expect(await dialog.result()).toBe(true);
  expect(batches).toEqual(['1:1000', '1:1000', '1:1000', '1:1000', '2:1', '1:1000', '1:500']);
  expect(notices).toEqual([
    'Uploaded 3001 positions. Upload failed for collar 1: Busy',
    'Uploaded 1500 positions successfully.',
  ]);
  expect(showNewEvents).toHaveBeenCalledTimes(2);
});

test.each([
  { failsAt: 0, sent: [portionSize, portionSize, 1], notice: ['success', 'Position file imported successfully.'] },
  { failsAt: 2, sent: [portionSize, portionSize], notice: ['error', expect.stringContaining('Failed to import')] },
])('a large import goes to the shell in portions, with one notice: $notice.0', async ({ failsAt, sent, notice }) => {
  let requests = 0;
  const shell = fakeDesktopBridge({
    event: { fileImport: () => (++requests === failsAt ? refuse('disk full') : { success: true }) },
  });
  const events = Array.from({ length: 2 * portionSize + 1 }, (_, index) => ({ idDevice: index < portionSize ? 1 : 2 }));
  await lastValueFrom(storeInPortions(globalThis.desktop!, 'Position', events)).catch(noop);
  const calls = shell.callsTo('event', 'fileImport');
  expect(calls.map(([, rows]) => rows.length)).toEqual(sent);
  expect(calls.map(([, , portion]) => portion)).toEqual(
    sent.map((_, index) => ({ collarIds: [1, 2], moreFollows: index < 2 })),
  );
  expect(shell.notices).toEqual([notice]);
});
