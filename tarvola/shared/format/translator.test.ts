/*
 * Pins down the texts that Translator gives, above all for missing, unknown and borderline input.
 * The clock is frozen for each test, because ages, the local time offset and the check of the date
 * of death depend on the current time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Translator } from './translator';

/**
 * The month matters: the local time cases expect the winter offset, so a date in summer would
 * break them.
 */
const now = Date.parse('2024-01-15T12:00:00Z');
/**
 * Counts from the fixed time, not the running clock, so it can be used while the tables are built.
 * A negative number gives a time in the future.
 */
const secondsAgo = (seconds: number) => new Date(now - seconds * 1000).toISOString();

// Using void keeps the hook from returning a value, since Vitest would call a returned function as
// cleanup.
beforeEach(() => void vi.useFakeTimers({ now }));
afterEach(() => void vi.useRealTimers());

// Each case wraps its call in a function so that it runs inside the test, after the clock is
// frozen; called directly, it would see the real time. The ages show the rounding: 90 seconds are
// 1.5 minutes and become "2 minutes ago".
test.each<[() => unknown, unknown]>([
  [() => Translator.fixType(null), ''],
  [() => Translator.fixType('constructor'), 'constructor'],
  [() => Translator.role(null), null],
  [() => Translator.animalSex(undefined), 'Undefined'],
  [() => Translator.mortalityStatusShort('LOW_ACTIVITY_NO_RADIUS'), 'Dead'],
  [() => Translator.networkStatus('ACTIVATED', 'DEACTIVATED'), 'Deactivation Requested'],
  [() => Translator.networkStatus('SUSPENDING', 'INVALID'), 'Suspending'],
  [() => Translator.enumToOptions({ Low: 'LOW_ACTIVITY' }), [{ label: 'Low Activity', item: 'LOW_ACTIVITY' }]],
  [() => Translator.headerName('acquisitionTime'), 'Acquisition Time'],
  [() => Translator.trimLatLonDecimals(0), undefined],
  [() => Translator.convertSecondsToDays(86_399), ''],
  [() => Translator.convertSecondsToDays(172_800), '2 days '],
  [() => Translator.beaconFrequency('150125000'), '150.125'],
  [() => Translator.byteSize(1536), '1.50 KB'],
  [() => Translator.fourByteHex(-2), 'FF.FF.FF.FE'],
  [() => Translator.trimString('abcdef', 3), 'abc...'],
  [
    () =>
      Translator.activityOrientation(
        { activity2: 0 },
        { deviceTypeActivityChannelOrientations: { x: 'CHANNEL_2' } },
        'x',
      ),
    0,
  ],
  [() => Translator.utcDate('2021-05-06T07:08:09'), '2021-05-06 07:08:09'],
  [() => Translator.utcDate('2021-05-06T07:08:09+02:00'), '2021-05-06 05:08:09'],
  [() => Translator.utcDateWithoutTime('2021-05-06'), '2021-05-06'],
  [() => Translator.utcDateWithMillies('2021-05-06T07:08:09.007Z'), '2021-05-06 07:08:09:007'],
  // Seen in January, a date in July keeps the winter offset.
  [
    () => Translator.lmtDate('2021-07-06T07:08:09', { timezoneType: 'custom', timezone: 'Europe/Berlin' }),
    '2021-07-06 08:08:09+01:00',
  ],
  [
    () => Translator.lmtDate('2021-07-06T07:08:09Z', { timezoneType: 'custom', timezone: 'Nowhere' }),
    '2021-07-06 07:08:09+00:00',
  ],
  [() => Translator.releaseTimeToString(90_061_001, 'RELATIVE'), '1 d 1 h 1 m'],
  [() => Translator.formatDateDistance(secondsAgo(59)), '59 seconds ago'],
  [() => Translator.formatDateDistance(secondsAgo(90)), '2 minutes ago'],
  [() => Translator.formatDateDistance(secondsAgo(3600)), '1 hour ago'],
  [() => Translator.formatDateDistance(secondsAgo(-5)), '0 seconds ago'],
  [() => Translator.deploymentDateRange({ startDate: '2021-03-05T12:00:00' }), '05 Mar 2021 - Present'],
])('text %# is right', (translate, expected) => {
  // The comparison goes by structure, which the list of options needs because it is a new array on
  // each call.
  expect(translate()).toEqual(expected);
});

// The two pairs of deployments differ in which one is the latest: a death that ended an earlier
// deployment does not count, one that ended the latest does.
test.each([
  { change: { dateOfDeath: secondsAgo(-2 * 86_400) }, status: 'Alive' },
  { change: { dateOfDeath: secondsAgo(0) }, status: 'Dead' },
  {
    change: { deployments: [{ startDate: secondsAgo(5) }, { startDate: secondsAgo(9), endType: 'DEAD' }] },
    status: 'Alive',
  },
  {
    change: { deployments: [{ startDate: secondsAgo(9) }, { startDate: secondsAgo(5), endType: 'DEAD' }] },
    status: 'Dead',
  },
  { change: { lastPosMortStatus: null }, status: '' },
])('a living animal with $change is "$status"', ({ change, status }) => {
  // The change is spread last, over an animal that would otherwise read as "Alive", so any other
  // result comes from the change alone.
  expect(Translator.animalMortalityStatus({ lastPosition: { mortalityStatus: 'NOTHING_DETECTED' }, ...change })).toBe(
    status,
  );
});
