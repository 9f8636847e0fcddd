/*
 * Checks which request fields come out of a given form state. The clock is fixed, so that bounds
 * relative to now can be written down.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { buildEventRequest } from './build-event-request';
import type { EventFilterRequest, PageFilterState } from './page-filter-state';

/**
 * A time without a zone is read as local, so the expected instants hold whatever zone the tests
 * run in.
 */
const local = (time: string) => new Date(`2023-${time}`).toISOString();
const tomorrow = local('04-01T00:00');
const dayEnd = '2021-05-06T23:59:59.999Z';
const lastFifty: PageFilterState = { utcFilterEnabled: true, utcMode: 'last-x', utcRecentValue: '50' };

// The last day of March is a telling date: one month back would be 31 February, which rolls over
// to 3 March.
beforeEach(() => void vi.useFakeTimers({ now: new Date(local('03-31T14:37')) }));
afterEach(() => void vi.useRealTimers());

// Two hours before 14:37 is 12:37, which is cut to 12:00. An empty origin list is dropped, but
// `collarAttached: false` is a real value and stays.
test.each<[PageFilterState, EventFilterRequest]>([
  [{ vfEntered: true, utcTo: dayEnd, originFilterEnabled: true, origin: [] }, {}],
  [{ ...lastFifty, lastXRecordsFilterEnabled: true, lastXRecords: '20' }, { lastX: 20 }],
  [{ ...lastFifty, lastXRecordsFilterEnabled: true, lastXRecords: '' }, { lastX: 50 }],
  [{ sctsFilterEnabled: true, sctsMode: 'time-span', sctsFrom: '', sctsTo: dayEnd }, { beforeSCTS: dayEnd }],
  [
    { utcFilterEnabled: true, utcMode: 'recent', utcRecentUnit: 'h', utcRecentValue: 2 },
    { afterUTC: local('03-31T12:00'), beforeUTC: tomorrow },
  ],
  [
    { dtsFilterEnabled: true, dtsMode: 'recent', dtsRecentUnit: 'M', dtsRecentValue: '1' },
    { afterDTS: local('03-03T14:37'), beforeDTS: tomorrow },
  ],
  [{ coordinatesFilterEnabled: true, minLatitude: ' ', maxLatitude: '0', minAltitude: 'x' }, { maxLatitude: 0 }],
  [{ collarAttachedFilterEnabled: true, collarAttached: false, sex: ['MALE'] }, { collarAttached: false }],
])('%j asks for %j', (state, fields) => {
  // Strict equality also rejects keys that are present but undefined.
  expect(buildEventRequest(state)).toStrictEqual({
    page: 0,
    showInvalidPositions: true,
    onlyLocal: false,
    doHideSystemLogs: true,
    ...fields,
  });
});

test('"Dead" stands for every kind of mortality and low activity', () => {
  const request = buildEventRequest({ mortalityStatusFilterEnabled: true, mortalityStatus: ['MORTALITY_NO_RADIUS'] });
  // The picked status plus the five it stands for.
  expect(request.mortalityStatusCodes).toHaveLength(6);
});
