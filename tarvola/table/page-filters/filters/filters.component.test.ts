/*
 * Drives the filter panel through its page and checks the requests it emits. `show` mounts the
 * component, collects its emissions and returns `apply`, which clicks the button and hands back
 * the latest request. Session storage is emptied before each test but lasts within one, so a
 * second `show` in the same test acts as a later visit to the page. The time zone comes from a
 * shared signal that a test may change while a panel is open.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { beforeEach, describe, expect, test } from 'vitest';
import { TimeService } from '#web/shared/dates/time.service';
import {
  click,
  emitted,
  eventually,
  press,
  screenProviders,
  setInputs,
  settle,
  texts,
  type,
} from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { DownloadTsService } from '../download-ts.service';
import { filterSlots } from './filter-slots';
import { FiltersComponent } from './filters.component';

/**
 * What a request holds when no filter is on. The tests mostly compare with `toEqual`, so a field
 * that slips in beside these fails them.
 */
const always = { page: 0, showInvalidPositions: true, onlyLocal: false, doHideSystemLogs: true };
/**
 * Shared by the whole suite, so a test that changes the zone relies on `beforeEach` to put Berlin
 * back.
 */
const preferences = signal({ timezoneType: 'custom', timezone: 'Europe/Berlin' });

beforeEach(() => {
  // The panel prefers a stored form to preferences, so a form left by an earlier test would change
  // the first request of the next one.
  sessionStorage.clear();
  preferences.set({ timezoneType: 'custom', timezone: 'Europe/Berlin' });
  TestBed.configureTestingModule({ providers: screenProviders });
  TestBed.inject(TimeService).setUserPreferences(preferences);
});

async function show(inputs: Record<string, unknown> = {}) {
  const fixture = TestBed.createComponent(FiltersComponent);
  // The listener has to be in place before the inputs are set, since the panel may already emit
  // while it initialises.
  const requests = emitted(fixture.componentInstance.filterValuesSaved);
  await setInputs(fixture, { pageName: 'map', filtersToDisplay: ['utc', 'lastXRecords'], ...inputs });
  const apply = async () => {
    await click('Apply');
    return requests.at(-1);
  };
  return { fixture, requests, apply };
}

const valuesOf = (selector: string) =>
  Array.from(document.querySelectorAll<HTMLInputElement>(selector), ({ value }) => value);
const pickers = () => valuesOf('quillmark-datepicker input');

describe('the first request', () => {
  // The preference names the start of the last day, while the request has to reach that day's end,
  // 23:59:59.999.
  const lastDay = { mapAcquisitionTimeTo: '2024-05-03T00:00:00.000Z' };

  // Each row pairs inputs with the fields expected beyond `always`. An empty preferences object
  // still wins over an initial count of 20 and yields a plain request. The dashboard takes its
  // preferences only when both the flag and the page name say so, hence the row without
  // `isDashboardPage`. Showing `mapFixType` is enough to ask for `HIDE_INVALID`, though that
  // filter is off.
  test.each([
    [
      { userPreferences: { mapMostRecentAmount: 50 }, filtersToDisplay: ['mapFixType'] },
      { lastX: 50, fixTypeMode: 'HIDE_INVALID' },
    ],
    [{ userPreferences: lastDay }, { beforeUTC: '2024-05-03T23:59:59.999Z' }],
    [{ userPreferences: {}, initialLastXRecordsValue: 20 }, {}],
    [{ pageName: 'dashboard', isDashboardPage: true, userPreferences: { amount: 200, unit: 'p' } }, { lastX: 200 }],
    [{ pageName: 'dashboard', userPreferences: { amount: 200 } }, {}],
    [{ pageName: 'details', initialLastXRecordsValue: 20 }, { lastX: 20 }],
  ])('for %j', async (inputs, fields) => {
    expect((await show(inputs)).requests).toEqual([{ ...always, ...fields }]);
  });

  test('is not sent when the stored form is unreadable', async () => {
    // Text that cannot be parsed stops the start altogether: the panel does not fall back on the
    // preferences passed below.
    sessionStorage.setItem('filters-form-map', '{');
    expect((await show({ userPreferences: lastDay })).requests).toEqual([]);
  });

  test('takes a download window that another page has left, once and without storing it', async () => {
    TestBed.inject(DownloadTsService).set('map', 24);
    expect((await show()).requests).toMatchObject([{ onlyLocal: true, afterDTS: expect.any(String) }]);
    // No request here proves two things: the window was used up by the first visit, and the form
    // it filled was not stored, as a stored form would have sent a request.
    expect((await show()).requests).toEqual([]);
  });
});

test('local days become UTC bounds, follow the zone, come back on the next visit and go with Reset', async () => {
  const first = await show();
  await click('Acq. Time');
  await click('Time Span [UTC]');
  await type('[aria-label="From"]', '2018-05-11');
  await type('[aria-label="To"]', '2018-05-12');
  expect(await first.apply()).toEqual({
    ...always,
    afterUTC: '2018-05-11T00:00:00.000Z',
    beforeUTC: '2018-05-12T23:59:59.999Z',
  });

  // The typed days carry over to the local mode. Berlin is two hours ahead of UTC in May, so 11
  // May begins at 22:00 UTC on the 10th and 12 May ends at 21:59:59.999 UTC.
  await click('Time Span [LMT]');
  expect(await first.apply()).toEqual({
    ...always,
    afterUTC: '2018-05-10T22:00:00.000Z',
    beforeUTC: '2018-05-12T21:59:59.999Z',
  });
  first.fixture.destroy();

  const second = await show({ userPreferences: { mapMostRecentAmount: 5 } });
  // The stored form beats the preferred count of 5, so the second visit opens with the request the
  // first one ended on.
  expect(second.requests).toEqual([first.requests.at(-1)]);
  expect(pickers()).toEqual(['2018-05-11', '2018-05-12']);
  // The form keeps days, not instants, so the same 11 May now begins at 15:00 UTC on the 10th,
  // Tokyo being nine hours ahead.
  preferences.set({ timezoneType: 'custom', timezone: 'Asia/Tokyo' });
  await settle();
  expect(await second.apply()).toMatchObject({ afterUTC: '2018-05-10T15:00:00.000Z' });

  await click('Reset');
  // Reset sends its request by itself, with no click on Apply.
  expect(second.requests.at(-1)).toEqual(always);
  expect(texts('.filter-body:not([hidden])')).toEqual([]);
  // The filter is opened again to show that its dates were emptied and not merely hidden.
  await click('Acq. Time');
  await click('Time Span [LMT]');
  expect(pickers()).toEqual(['', '']);
});

test('a recent count means days until another unit is picked', async () => {
  const { apply } = await show();
  await click('Acq. Time');
  await click('Recent');
  await type('[aria-label="Count"]', '2');
  const start = new Date();
  start.setDate(start.getDate() - 2);
  // Two days back means from local midnight of that day. `setHours` changes `start` and returns a
  // timestamp, which is why it is wrapped in a new `Date`.
  expect(await apply()).toMatchObject({ afterUTC: new Date(start.setHours(0, 0, 0, 0)).toISOString() });
});

test('all slots show in their order, and only filters that are on reach the request', async () => {
  // The bridge has to be faked first, because the panel reads `isDesktop` once, while it is being
  // constructed.
  fakeDesktopBridge({});
  // The names go in reversed to show that the display order comes from `filterSlots` and not from
  // the input.
  const { apply } = await show({ filtersToDisplay: Object.keys(filterSlots).toReversed() });
  expect(texts('h3')).toHaveLength(26);
  // Switching Local on lets in the slots marked `localOnly`, so the tail of the list is checked
  // after the click.
  await click('Local');
  expect(texts('h3').slice(-7)).toEqual([
    'Hide Invalid',
    'Local',
    'Download Time',
    'Show System Log',
    'Device Type',
    'Com Type',
    'Deployed Only',
  ]);

  await click('Device ID');
  await type('quillmark-device-ids-filter input', '12, 15');
  await press('Enter');
  await click('Sex');
  await eventually(() => expect(texts('mat-option')).toContain('Female'));
  // A list that has just opened takes no pick until it has been drawn once.
  await settle();
  await click('Female');
  await click('Deployed Only');
  const fields = { ...always, onlyLocal: true, fixTypeMode: 'HIDE_INVALID', deployedOnly: true, deviceIds: [12, 15] };
  expect(await apply()).toEqual({ ...fields, sex: ['FEMALE'] });
  // Closing the filter switches it off, which takes `sex` out of the request.
  await click('Sex');
  expect(await apply()).toEqual(fields);

  await click('Reset');
  expect([texts('[role="switch"][aria-checked="true"]'), texts('.filter-body:not([hidden])')]).toEqual([[], []]);
});

test('the collar list applies changes by itself and stores nothing', async () => {
  const { requests } = await show({ pageName: 'collars-page', filtersToDisplay: ['deployedOnly', 'localData'] });
  // Without a desktop bridge the local filter is left out, though its name was passed.
  expect([texts('h3'), texts('.buttons')]).toEqual([['Deployed Only'], []]);
  await click('Deployed Only');
  // The wait covers the quiet time before a change applies. Exactly one request also shows that
  // none was sent at the start.
  await eventually(() => expect(requests).toEqual([{ ...always, deployedOnly: true }]));
  expect(sessionStorage).toHaveLength(0);
});

describe('typing', () => {
  // Each pair maps typed text to what the field shows afterwards. `12.123456` has one decimal too
  // many and loses its last character, `-200` is held at `-180`, and altitude takes no decimal
  // point, so `1.` becomes `1`.
  test.each([
    [
      'latitude',
      '[aria-label^="Latitude"] input',
      { 95: '90', '-': '-', '12.123456': '12.12345', '01': '0', '4x': '4' },
    ],
    ['latitude', '[aria-label^="Longitude"] input', { '-200': '-180' }],
    ['latitude', '[aria-label^="Altitude"] input', { '1.': '1' }],
    ['lastXRecords', 'input', { 0: '1', 1000000: '999999', '2.5': '2', '': '' }],
  ])('is corrected in %s %s', async (slot, field, corrections) => {
    await show({ filtersToDisplay: [slot] });
    for (const [typed, corrected] of Object.entries(corrections)) {
      await type(field, typed);
      expect(valuesOf(field)[0]).toBe(corrected);
    }
  });

  test('a maximum below its minimum is too low', async () => {
    await show({ filtersToDisplay: ['latitude'] });
    await type('input', '10');
    expect(texts('mat-error')).toEqual([]);
    await type('mat-form-field:last-child input', '5');
    expect(texts('mat-error')).toEqual(['Too low']);
    // Changing the minimum alone clears the error shown at the maximum, because the comparison
    // belongs to the form and not to either field.
    await type('input', '4');
    expect(texts('mat-error')).toEqual([]);
  });
});
