/*
 * Drives the real service on a real Leaflet map under fake timers and reads the outcome from the
 * map's layers, the handles and the button. Since a walker's longitude grows by one degree a day,
 * an icon's longitude tells the moment that it shows. The later tests check the clock with
 * generated tracks, then the preparation of tracks, the stored settings and the slider's steps on
 * their own.
 */
import { TestBed } from '@angular/core/testing';
import * as fc from 'fast-check';
import * as L from 'leaflet';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { caseParameters } from '#common/testing/generated-cases';
import { attachMap, positionsList, supportMaps } from '../testing/test-map';
import { PlaybackClock } from './playback-clock';
import { NO_TRACK, readPlaybackConfig } from './playback-settings';
import { prepareTracks } from './playback-track';
import { calculateStepSize } from './slider-step';
import { PLAY, REPLAY, TrackplayService } from './trackplay.service';

const hour = 3_600_000;
const day = 24 * hour;
/**
 * The 137 ms put the positions off the full second.
 */
const start = Date.UTC(2020, 0, 1, 0, 0, 0, 137);

/** An animal whose longitude is 1 + the days since the start; its latitude is its id. */
const walker = (id: number, days: number[]) =>
  positionsList(
    id,
    days
      .toReversed()
      .map((at) => ({ latitude: id, longitude: 1 + at, acquisitionTime: new Date(start + at * day).toISOString() })),
  );
/**
 * Runs from longitude 1 to 7; the late one runs from 6 to 9, so both move between day 5 and day 6.
 */
const early = walker(1, [0, 1, 2, 3, 4, 5, 6]);
const late = walker(2, [5, 6, 7, 8]);

let playback: TrackplayService;
let map: L.Map;

/**
 * Gives the icons' longitudes to a tenth of a degree and the westernmost longitude of the lines,
 * or undefined when no line is drawn.
 */
function drawn() {
  const icons: number[] = [];
  const line: number[] = [];
  map.eachLayer((layer) => {
    if (layer instanceof L.Marker) icons.push(Number(layer.getLatLng().lng.toFixed(1)));
    if (layer instanceof L.Polyline)
      line.push(
        ...layer
          .getLatLngs()
          .flat(2)
          .map(({ lng }) => lng),
      );
  });
  return { icons: icons.sort(), lineFrom: line.length > 0 ? Math.min(...line) : undefined };
}

/**
 * The high handle as days since the start.
 */
const clockDays = () => (playback.maxValue() - start) / day;

beforeEach(async () => {
  await supportMaps();
  // Must come before the service is created, which reads its config at once. With nothing stored
  // the speed index is 10, or 12 hours a second, and the fade-out is 90 days.
  localStorage.clear();
  // Date is not faked: prepareTracks compares the tracks of 2020 with the real present.
  vi.useFakeTimers({
    toFake: ['requestAnimationFrame', 'cancelAnimationFrame', 'setTimeout', 'clearTimeout', 'performance'],
  });
  TestBed.configureTestingModule({ providers: [TrackplayService] });
  map = attachMap();
  playback = TestBed.inject(TrackplayService);
  // Handed over with the later track first; prepareTracks sorts them by their start.
  playback.onInputsChanged([late, early]);
});

afterEach(() => vi.useRealTimers());

test('plays at the shown speed, goes on after a pause, lets a late track join, ends and starts over', () => {
  // The preview shows whole lines and no icons.
  expect(drawn()).toEqual({ icons: [], lineFrom: 1 });
  playback.togglePlayPause();
  vi.advanceTimersByTime(3000);
  playback.togglePlayPause();
  vi.advanceTimersByTime(5000);
  // 3 seconds at half a day each make 1.5 days; the 5 seconds of pause add nothing.
  expect(clockDays()).toBeCloseTo(1.5, 1);
  expect([drawn().icons, playback.startBtn()]).toEqual([[2.5], PLAY]);

  playback.fastForward();
  playback.togglePlayPause();
  // One step faster is 24 hours a second, so 4 seconds lead from day 1.5 to day 5.5, where both
  // animals are at 6.5. The extra 20 ms make up for the first frame, which does not advance the
  // clock.
  vi.advanceTimersByTime(4020);
  expect(drawn().icons).toEqual([6.5, 6.5]);
  vi.advanceTimersByTime(3000);
  expect([drawn().icons, clockDays(), playback.startBtn()]).toEqual([[7, 9], 8, REPLAY]);

  playback.togglePlayPause();
  // Half a day after the floor the late track has not begun, so one icon is left.
  vi.advanceTimersByTime(520);
  expect(drawn().icons).toEqual([1.5]);
});

test('a range chosen with the slider is drawn, and play goes on from its end', () => {
  playback.onSliderChange({ value: start + day, highValue: start + 3.5 * day });
  vi.advanceTimersByTime(50);
  // A range chosen by hand puts the icon on the last recorded position, day 3 at longitude 4, and
  // not between positions at day 3.5.
  expect(drawn()).toEqual({ icons: [4], lineFrom: 2 });
  playback.togglePlayPause();
  vi.advanceTimersByTime(1000);
  expect(drawn().icons).toEqual([5]);

  playback.onSliderChange({ value: start, highValue: start + 8 * day });
  // Pressed before the slider's 50 ms are over. The clock starts at the end of the range, so a
  // single frame finishes the playback.
  playback.togglePlayPause();
  vi.advanceTimersByTime(20);
  expect([drawn().icons, playback.startBtn()]).toEqual([[7, 9], REPLAY]);
});

test.each([
  { fadeOut: 0, lineFrom: 1 },
  { fadeOut: day, lineFrom: 3 },
  { fadeOut: NO_TRACK, lineFrom: undefined },
])('the fade-out $fadeOut is stored and leaves the line from $lineFrom', ({ fadeOut, lineFrom }) => {
  playback.fadeOutRangeChange(fadeOut);
  playback.togglePlayPause();
  // 7 seconds lead to day 3.5. With a fade-out of one day the window begins at day 2.5, and the
  // line keeps the segment under way there, which starts at day 2, longitude 3.
  vi.advanceTimersByTime(7000);
  expect(drawn()).toEqual({ icons: [4.5], lineFrom });
  expect(readPlaybackConfig().fadeOutOption).toBe(fadeOut);
});

test('tracks near the date line play on both sides of the map, and the view stays with them', () => {
  const lists = [-179, 178].map((longitude, index) =>
    positionsList(
      index + 1,
      [2, 1, 0].map((at) => ({
        latitude: 10,
        longitude: longitude + at / 100,
        acquisitionTime: new Date(start + at * day).toISOString(),
      })),
    ),
  );
  playback.onInputsChanged(lists);
  TestBed.tick();
  // Seen across the date line the tracks lie at 178 and 181, and 179.5 is the middle.
  expect(map.getCenter().lng).toBeCloseTo(179.5, 1);
  playback.togglePlayPause();
  vi.advanceTimersByTime(2000);
  // Each animal shows twice, 360 degrees apart. Without a comparer sort() orders numbers as text,
  // so the expected list goes through the same call as the drawn one.
  expect(drawn().icons).toEqual([-179, 178, 181, -182].sort());
  expect(map.getCenter().lng).toBeCloseTo(179.5, 1);
});

test('a very short track takes a second, and the clock waits for it', () => {
  playback.onInputsChanged([early, walker(3, [0, 0.001])]);
  playback.togglePlayPause();
  vi.advanceTimersByTime(900);
  // 0.001 days are 86.4 seconds of data, which would pass in 2 ms at 12 hours a second.
  expect(clockDays()).toBeCloseTo(0.001, 5);
  vi.advanceTimersByTime(1130);
  // After the first second some 1030 ms remain, which make about half a day.
  expect(clockDays()).toBeCloseTo(0.5, 1);
});

test('forwards, no animal ever moves back, whatever the speed and whoever else is waited for', async () => {
  const spans = fc.tuple(fc.integer({ min: 0, max: 100 }), fc.integer({ min: 1, max: 100 }));
  const times = fc.array(spans, { minLength: 2, maxLength: 4 });
  // Speeds are seconds of data in one second, so a 1 here becomes 360,000, or 100 hours a second.
  const frame = fc.record({ elapsed: fc.integer({ min: 1, max: 300 }), speed: fc.constantFrom(1, 50, 500) });
  const frames = fc.array(frame, { minLength: 20 });
  await fc.assert(
    fc.property(times, frames, (all, moments) => {
      const tracks = prepareTracks(
        all.map(([from, length], id) => walker(id + 1, [from, from + length / 3, from + length])),
      );
      const ceil = Math.max(...tracks.map(({ endTime }) => endTime));
      const clock = new PlaybackClock(tracks, tracks[0].startTime, ceil);
      // A track that has not begun counts as -Infinity, so its appearance is a move forwards,
      // while vanishing again would fail the test.
      const moment = () => [clock.time, ...tracks.map((track) => clock.timeOf(track) ?? -Infinity)];
      for (const { elapsed, speed } of moments) {
        const before = moment();
        clock.advance(elapsed, (speed * hour) / 10);
        expect(moment().filter((time, index) => time < before[index])).toEqual([]);
      }
      // These are 20 seconds at 1000 days a second, for a range of at most 200 days.
      for (let count = 0; count < 200; count++) clock.advance(100, day);
      expect([clock.isOver, moment()]).toEqual([true, [ceil, ...tracks.map(({ endTime }) => endTime)]]);
    }),
    caseParameters(200),
  );
});

test('tracks that are too short or end in the future are not played, and long straight ones are thinned', () => {
  const straight = (count: number) =>
    walker(
      count,
      Array.from({ length: count }, (_, at) => at),
    );
  // One position is too few, and day 100,000 lies in the future. 50 positions are not above the
  // lowest limit and stay; 51 on a straight line shrink to their two ends.
  const tracks = prepareTracks([walker(1, [0]), walker(2, [0, 100_000]), straight(50), straight(51)]);
  expect(tracks.map(({ positions }) => positions.length)).toEqual([50, 2]);
});

test.each([
  ['{"speedIndex":99,"other":1}', { speedIndex: 15, other: 1 }],
  ['{"speedIndex":"fast","fadeOutOption":5}', { speedIndex: 10, fadeOutOption: 90 * day }],
  ['{', { speedIndex: 10, autoFocus: true }],
])('the stored settings %s', (text, config) => {
  localStorage.setItem('playbackConfig', text);
  // An index of 99 is limited to the last one, 15, and the unknown field survives. Text for a
  // number, a fade-out that is no option and broken JSON give way to the defaults.
  expect(readPlaybackConfig()).toMatchObject(config);
});

test.each([
  [0, 1000],
  [30_000, 150],
  [87_000, 174],
  [150_000, 750],
  [250_000, 1000],
  [4 * day, 432_000],
  [28 * day, 1_512_000],
  [1000 * day, 36_000_000],
])('a span of %d ms has steps of %d ms', (span, step) => {
  // With a floor of 0 the ceil is the span: 87,000 ms fall under the 500 steps for spans of 60 to
  // 100 seconds and give 174.
  expect(calculateStepSize(span, 0)).toBe(step);
});
