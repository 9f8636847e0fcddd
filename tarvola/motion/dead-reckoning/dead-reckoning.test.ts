/*
 * Checks the dead-reckoning feature from the session store through path geometry to the view
 * modes, mostly with plain function calls and without rendering components. Where the shell is
 * needed, a fake bridge takes its place, and held answers let a test decide when and in what order
 * requests are answered. The path and view tests share one small track of five fixes, ten minutes
 * apart, so expected values can be worked out by hand.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { beforeEach, describe, expect, test } from 'vitest';
import type { FixDto } from '#common/records/events/position';
import type { DrRefineStepDto } from '#common/records/motion/calibration';
import type { DrSessionDto } from '#common/records/motion/dead-reckoning';
import { settle } from '#web/shared/testing/screen';
import { frameProviders } from '#web/shell/testing/frame-providers';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { at, calibration, drSession, fixAt, heldAnswers, origin, straightPaths } from '../testing/motion-records';
import { minute } from '../time/time-span';
import { qualityOf } from './calibration/calibration-columns';
import { costChange } from './calibration/refinement';
import { DeadReckoningSessionService } from './dead-reckoning-session.service';
import { calculateEvalLines, extractPathSegments, pathLineOf } from './geometry/path-line';
import { buildSpeedLines, calculateSpeedThresholds, speedPalette } from './geometry/speed-classes';
import { fixPopupExtras } from './map/fix-popup';
import { pathTooltip } from './map/path-tooltip';
import { headAt, trailAt } from './map/playback/trail';
import { sessionProgress } from './page/session-columns';
import { initialWindow, snapToFixes } from './results/fix-window';
import { TrackLoader } from './results/track-loader';
import { ViewModes } from './results/view-modes';
import { headingText } from './table/path-rows';

const fixes = [0, 10, 20, 30, 40].map(fixAt);
/**
 * One line for each pair of neighbouring fixes, so lines[1] runs from minute 10 to 20. Each line
 * yields one segment, which makes four of both.
 */
const lines = straightPaths(fixes).map(pathLineOf);
const segments = lines.flatMap(extractPathSegments);
const timeAt = (minutes: number) => origin + minutes * minute;

/**
 * Parses the HTML as a browser would, so escaped text comes back readable while real tags vanish
 * from the result.
 */
function textOf(html: string): string {
  return new DOMParser().parseFromString(html, 'text/html').body.textContent;
}

beforeEach(() => {
  TestBed.configureTestingModule({ providers: frameProviders() });
});

test('the fixes of a session that was selected earlier do not replace those of the current one', async () => {
  const { answers, handler } = heldAnswers<FixDto[]>();
  fakeDesktopBridge({ deadReckoning: { getPositions: handler } });
  const store = TestBed.inject(DeadReckoningSessionService);
  store.loadPositions(drSession({ collarId: 1 }));
  store.loadPositions(drSession({ collarId: 2 }));
  // The second request is answered first, and out of time order, so the expectation below also
  // covers the sorting.
  answers[1]([fixAt(5), fixAt(1)]);
  // The late answer for the first collar must find no listener any more.
  answers[0](fixes);
  await settle();
  expect(store.selectedPositions()).toEqual([fixAt(1), fixAt(5)]);
});

test('the list is read once more for what has changed while it was on its way', async () => {
  const { answers, handler } = heldAnswers<DrSessionDto[]>();
  fakeDesktopBridge({ deadReckoning: { get: handler } });
  const store = TestBed.inject(DeadReckoningSessionService);
  // Only the first call sends a request. The other two find the list loading and merely raise the
  // load count to 3.
  for (let change = 0; change < 3; change++) store.load();
  // This request was sent at count 1, which no longer matches 3, so its answer is dropped and the
  // list is asked for again.
  answers[0]([drSession()]);
  await settle();
  const calibrated = drSession({ calibrations: [calibration()] });
  // The second request was sent at count 3 and is accepted. Three calls thus cost two requests.
  answers[1]([calibrated]);
  await settle();
  expect([store.tableData(), store.isLoading(), answers.length]).toEqual([[calibrated], false, 2]);
});

describe('calibration', () => {
  test('progress is the mean of the parts', () => {
    // One part at 50 and one not yet begun give (50 + 0) / 2 = 25.
    expect(
      sessionProgress(drSession({ calibrations: [calibration({ cost: 1, refineProgress: 50 }), calibration()] })),
    ).toBe(25);
  });

  // The first case has a small drift but a path under the minimum length, which outweighs it. The
  // others sit on the class limits: at 100 m, 29 is still good, 30 is OK and 40 is poor.
  test.each([
    [3, 39, 'Path distance is too short'],
    [29, 100, 'Good calibration'],
    [30, 100, 'OK calibration'],
    [40, 100, 'Poor calibration'],
  ])('a drift of %d m in %d m: %s', (cost, pathDistance, text) => {
    expect(qualityOf({ cost, optimize: { cost, pathDistance, angle: 0, gpsDistance: 0 } })?.text).toBe(text);
  });

  test('rejected trials do not count as the final cost', () => {
    const step = (cost: number, deltaCost: number): DrRefineStepDto => {
      const result = { cost, deltaCost, timestamp: 0, duration: 0 };
      return { calibrationId: 1, key: 'size', step: 1, value: 1, didImprove: deltaCost < 0, result };
    };
    // The baseline is 8 - (-2) = 10. The second trial, at 11, was rejected, so the final cost
    // stays 8 and the gain is (10 - 8) / 10 = 20 percent.
    expect(costChange([step(8, -2), step(11, 3)], 'result')).toEqual({ baseline: 10, final: 8, improvement: 20 });
    // With no improving trial the final cost falls back to the baseline, 11 - 1 = 10.
    expect(costChange([step(11, 1)], 'result')).toEqual({ baseline: 10, final: 10, improvement: 0 });
  });
});

describe('paths', () => {
  test('a cached path is fetched again once the work has changed its calibration', async () => {
    const shell = fakeDesktopBridge({ deadReckoning: { getPaths: (_, positions = []) => straightPaths(positions) } });
    const loader = TestBed.runInInjectionContext(() => new TrackLoader());
    const window = { start: at(10), end: at(30) };
    // The number is the total of requests so far. The same calibration loaded twice costs one
    // request; a changed dataCount and then a changed cost2 cost one more each.
    for (const [changes, requests] of [
      [{}, 1],
      [{}, 1],
      [{ dataCount: 4 }, 2],
      [{ dataCount: 4, cost2: 1 }, 3],
    ] as const) {
      const session = drSession({ calibrations: [calibration(changes)] });
      const [track] = await loader.load(
        [{ session, fixes, window, color: '', isCompare: false }],
        new AbortController().signal,
      );
      // The window from minute 10 to 30 covers the second and third of the four lines.
      expect(track.lines).toEqual(lines.slice(1, 3));
      expect(shell.callsTo('deadReckoning', 'getPaths')).toHaveLength(requests);
    }
  });

  test('a window between two fixes of the path shows the path around it', async () => {
    fakeDesktopBridge({ deadReckoning: { getPaths: () => straightPaths(fixes) } });
    const loader = TestBed.runInInjectionContext(() => new TrackLoader());
    const shown = { session: drSession({ calibrations: [calibration()] }), fixes, color: '', isCompare: false };
    // No fix lies between minutes 12 and 18, so the loader has to reach out to those at 10 and 20.
    const window = { start: at(12), end: at(18) };
    const [track] = await loader.load([{ ...shown, window }], new AbortController().signal);
    expect(track?.lines).toEqual([lines[1]]);
  });

  test('runs of one speed class become one line', () => {
    // The speeds 0 and 0.1 fall into one class, so the first two segments join into a line of
    // three points. The fast third segment parts them from the last, which becomes a line of two
    // points in the same colour.
    const timed = segments.map((segment, index) => ({ ...segment, speed: [0, 0.1, 2, 0][index] }));
    const classes = buildSpeedLines(timed, calculateSpeedThresholds(timed));
    expect(classes.map(({ color, lines: runs }) => [color, runs.map(({ length }) => length)])).toEqual([
      [speedPalette[0], [3, 2]],
      [speedPalette[11], [2]],
    ]);
    expect(calculateSpeedThresholds([{ speed: 1 }, { speed: 2 }])[2]).toBeCloseTo(1.212, 3);
  });

  test('a drift line ends where the path is at that time', () => {
    // Minute 15 lies halfway between the fixes at 10 and 20, hence the latitude in the middle.
    // Minute 99 is after the end of the path and gives no line.
    const drift = calculateEvalLines([fixAt(15), fixAt(99)], lines);
    expect(drift.map(({ onPath }) => onPath.latitude)).toEqual([expect.closeTo(50.015, 6)]);
  });

  test('the trail is cut to the last 15 minutes and fades', () => {
    // 24 - 15 = 9, so the trail starts inside the first segment and ends inside the third; both
    // must be cut and not taken whole.
    const trail = trailAt(segments, timeAt(24));
    expect([trail[0].from.time, trail.at(-1)?.to.time]).toEqual([timeAt(9), timeAt(24)]);
    expect([trail[0].opacity, trail.at(-1)?.opacity]).toEqual([expect.closeTo(0.311, 3), expect.closeTo(0.98)]);
    // The path ends at minute 40, so there is no head a minute later.
    expect(headAt(segments, timeAt(41))).toBeUndefined();
  });

  test('animal names reach the tooltip as text', () => {
    // The label contains a tag on purpose. Unescaped, it would be parsed as an element and be
    // missing from the text.
    const collarLabel = 'Collar 12 (<img src=x>)';
    const track = { collarLabel, collarColor: '', isCompare: false, lines, segments };
    const text = textOf(pathTooltip({ track, point: lines[0][0] }, segments[0], [{ track, point: lines[0][1] }]));
    expect(text).toContain(`${collarLabel}Time: 2024-05-03 00:00:00 UTC`);
    // The points are 1.11 km and ten minutes apart: about 1111 m / 600 s = 1.85 m/s, or 6.7 km/h.
    expect(text).toContain(`6.7 km/h (1.85 m/s)Dist. to ${collarLabel}: 1.11 km`);
  });

  // The first and last fix anchor the track and cannot be skipped, and the last offers no playback
  // as nothing follows it. The fix at 10 is skipped and has a drift line, the one at 20 has
  // neither.
  test.each([
    [0, 'Track Anchor (Cannot be skipped)▶ Play'],
    [10, 'Drift: 0.00m▶ PlayInclude Position'],
    [20, '▶ PlaySkip for Evaluation'],
    [40, 'Track Anchor (Cannot be skipped)'],
  ])('the popup of the fix at minute %d offers "%s"', (minutes, text) => {
    const skipped = { skippedTimes: new Set([at(10)]), evalLines: calculateEvalLines([fixes[1]], lines) };
    const facts = { ...skipped, isCompared: false, anchorTimes: { start: at(0), end: at(40) } };
    expect(textOf(fixPopupExtras(at(minutes), facts))).toBe(text);
  });

  test('headings get their arrow', () => {
    // The degrees are rounded for display, but a negative heading keeps its sign: -90 gets the
    // arrow for west and still reads -90°.
    expect([350, 200, 22.5, -90].map(headingText)).toEqual(['↑ 350°', '↓ 200°', '↗ 23°', '← -90°']);
  });
});

describe('results view', () => {
  // The window grows outwards, to the fix at or before its start and the one at or after its end.
  // An edge that is already on a fix, such as minute 40, stays.
  test.each([
    [4, 25, 0, 30],
    [11, 12, 10, 20],
    [39, 40, 30, 40],
  ])('minutes %d to %d snap to the fixes at %d and %d', (from, to, start, end) => {
    expect(snapToFixes(fixes, { start: timeAt(from), end: timeAt(to) })).toEqual({ start: at(start), end: at(end) });
  });

  test('a long session opens on its first 1,000 fixes, unless another window inside it is wished', () => {
    const many = Array.from({ length: 1500 }, (_, index) => fixAt(index));
    // The wish ends at minute 2000, past the last fix at 1499, so it is ignored and the fixes 0 to
    // 999 are shown.
    expect(initialWindow(many, { start: at(5), end: at(2000) })).toEqual({ start: at(0), end: at(999) });
    expect(initialWindow(many, { start: at(5), end: at(7) })).toEqual({ start: at(5), end: at(7) });
    // A short session without a wish needs no window.
    expect(initialWindow(fixes, undefined)).toBeUndefined();
  });

  test('trackplay suspends the evaluation and gives back the layers that the user left alone', () => {
    const compareKeys = signal<readonly string[]>(['other']);
    const modes = TestBed.runInInjectionContext(() => new ViewModes(signal(fixes), compareKeys));
    const state = () => [
      [...modes.evaluation.skippedTimes()],
      modes.speedHeatmapActive(),
      modes.deadReckoningPathActive(),
    ];
    // Starting the evaluation empties the comparison and skips every second fix, here those at 10
    // and 30.
    modes.onEvalToggled(true);
    // The fix at 40 is the end anchor, so this call must change nothing.
    modes.togglePositionSkip(at(40));
    expect([compareKeys(), ...state()]).toEqual([[], [at(10), at(30)], false, true]);

    modes.startTrackplayAt(timeAt(5), { start: timeAt(0), end: timeAt(40) });
    // During playback no fix is skipped and the speed heatmap is on.
    expect(state()).toEqual([[], true, true]);
    // The user hides the path during playback. Stopping restores the skipped fixes and the
    // heatmap's earlier state, but must not bring the path back.
    modes.onLayerToggled('path', false);
    modes.stopTrackplay();
    expect(state()).toEqual([[at(10), at(30)], false, false]);

    // Including both skipped fixes again leaves nothing to evaluate, which ends the evaluation.
    for (const minutes of [10, 30]) modes.togglePositionSkip(at(minutes));
    expect(modes.evaluation.isActive()).toBe(false);
  });
});
