/*
 * Drives the table through its buttons and date fields against a fake desktop bridge, and judges
 * it by the calls that reach the bridge. One test follows an export from the column choice to the
 * request; the other follows a jump to a date and a reload of the session.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { click, control, eventually, render, setInputs, texts, type } from '#web/shared/testing/screen';
import { frameProviders } from '#web/shell/testing/frame-providers';
import { tableProviders } from '#web/table/testing/table-screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { at, calibration, drSession } from '../../testing/motion-records';
import { DeadReckoningTableComponent } from './dead-reckoning-table.component';

test('the export holds the visible columns and the picked days', async () => {
  TestBed.configureTestingModule({ providers: [frameProviders(), tableProviders] });
  const shell = fakeDesktopBridge({
    deadReckoning: { getDataCount: () => 4, getData: () => [], csvExport: () => ({ success: true }) },
  });
  const session = drSession({ endDate: '2024-05-09T12:00:00.000Z', calibrations: [calibration({ dataCount: 4 })] });
  await render(DeadReckoningTableComponent, { session });
  // The button is disabled while a page loads.
  await eventually(() => expect(control('Export to .csv')).toHaveProperty('disabled', false));
  await click('Export to .csv');
  await click('Edit columns');
  await eventually(async () => {
    await click('Hide all');
    expect(texts('th').length).toBeLessThan(13);
  });
  // Headers without text are left out, as they have no name to compare with the export.
  const visible = texts('th').filter(Boolean);
  await click('Date range');
  await type('[matStartDate]', '2024-05-05');
  // A range without an end must block the export, even though its start is set.
  await type('[matEndDate]', '');
  expect(control('Export')).toHaveProperty('disabled', true);
  await type('[matEndDate]', '2024-05-07');
  await click('Export');

  // 240,000 is 4 minutes in milliseconds. The picked days are widened to whole days in UTC.
  await eventually(() =>
    expect(shell.callsTo('deadReckoning', 'csvExport')).toMatchObject([
      [
        {
          columns: visible.map((headerName) => ({ headerName })),
          resolution: { distance: 6, time: 240_000 },
          startDate: '2024-05-05T00:00:00.000Z',
          endDate: '2024-05-07T23:59:59.999Z',
        },
      ],
    ]),
  );
});

test('a picked day opens the page of its first fix on the path, which stays open when the session is loaded again', async () => {
  TestBed.configureTestingModule({ providers: [frameProviders(), tableProviders] });
  // The calibrations have fixes at 0, 12 and 24 hours and at 24, 36 and 48 hours. They share the
  // fix at 24, which makes five fixes and four segments in all.
  const calibrations = [0, 24].map((hour) =>
    calibration({ id: hour + 1, dataCount: 2, fixTimes: [0, 12, 24].map((later) => at(60 * (hour + later))) }),
  );
  const shell = fakeDesktopBridge({
    deadReckoning: {
      getDataCount: () => 4,
      getData: () => [],
      getCalibrationById: (id) => calibrations.find((stored) => stored.id === id),
    },
  });
  const fixture = await render(DeadReckoningTableComponent, { session: drSession({ calibrations }) });
  await eventually(() => expect(control('Jump to date')).toHaveProperty('disabled', false));
  // With one segment per page, the days of the five fixes are 3, 3, 4, 4 and 5 May. The 4th first
  // occurs at index 2. The 5th has index 4, but that fix only ends the last segment, so it opens
  // page 3.
  for (const [day, page] of [
    ['2024-05-04', 2],
    ['2024-05-03', 0],
    ['2024-05-05', 3],
  ] as const) {
    await type('.mat-datepicker-input', day);
    await eventually(() => expect(shell.callsTo('deadReckoning', 'getData').at(-1)?.[1]).toBe(page));
  }
  // Marks where the earlier calls end, so that only those caused by the reload are checked.
  const requests = shell.callsTo('deadReckoning', 'getData');
  // A new record of the same session: its page is requested again, but the page index must stay at
  // 3.
  await setInputs(fixture, { session: drSession({ calibrations }) });
  await eventually(() =>
    expect(shell.callsTo('deadReckoning', 'getData').slice(requests.length)).toMatchObject([[{}, 3, {}, 1]]),
  );
});
