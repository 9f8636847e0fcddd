/*
 * Checks how paths are bent onto their fixes, using small hand-made steps instead of recordings.
 * Everything goes through the public endpoint, and the resulting degrees are turned back into
 * metres from the origin before they are compared. The table covers one segment at a time, and the
 * last two tests cover segments without length or entries and fixes that were held out.
 */
import { test } from 'vitest';
import type { DeadReckoningSettings } from '../config/dead-reckoning.config';
import { DeadReckoningEndpoint } from '../dead-reckoning.endpoint';
import { DegUtil } from '../foundation/deg.util';
import { XYCalc } from '../calc/xy.calc';
import type { Vector2 } from '../foundation/types';
import { PositionHelpService } from '../positions/position-help.service';
import { entries, fixAt, turningBy } from '../testing/straight-path';
import { expectClose } from '../testing/use-motion-files';
import { pointsOf } from '../testing/use-walk';

const origin = fixAt(0, [0, 0]);
/**
 * Without the final closing, the end point still shows what the scale or the turn alone has done.
 */
const open = { vector: { enabled: false } };
const bearing = (degrees: number) => XYCalc.fromDistanceAndHeading(100, DegUtil.toRadian(degrees));

interface Case {
  name: string;
  /**
   * Each step is the minute at which it ends, then metres east and north.
   */
  steps: Parameters<typeof entries>;
  target: Vector2;
  correct?: DeadReckoningSettings['correct'];
  angle?: number;
  /**
   * Where the path should be after each step, in metres from the origin.
   */
  points: Vector2[];
}

// The default limits show in the results: the target at 110 m asks for 10 percent, but 100 m only
// grows to 101, and a turn from 10 to 350 degrees is taken as -20 and stops after one degree, at
// 9. Closing by distance splits the missing 8 m over steps of 30, 0 and 10 m as 6, 0 and 2.
// Without any distance, the entry that ends after 4 of 10 minutes gets 4 of the 10 m.
test.each<Case>([
  {
    name: "the calibration's angle alone",
    steps: [[10, 0, 100]],
    target: [0, 110],
    angle: Math.PI / 2,
    correct: open,
    points: [[100, 0]],
  },
  {
    name: 'a scale at its limit',
    steps: [[10, 0, 100]],
    target: [0, 110],
    correct: { ...open, velocitor: { enabled: true } },
    points: [[0, 101]],
  },
  {
    name: 'a scale within its limit',
    steps: [[10, 0, 100]],
    target: [110, 0],
    correct: { ...open, velocitor: { enabled: true, maxPercentChange: 20 } },
    points: [[0, 110]],
  },
  {
    name: 'a limited turn across north',
    steps: [[10, ...bearing(10)]],
    target: bearing(350),
    correct: { ...open, angle: { enabled: true } },
    points: [bearing(9)],
  },
  {
    name: 'closing by distance',
    steps: [
      [1, 0, 30],
      [9, 0, 0],
      [10, 0, 10],
    ],
    target: [8, 40],
    points: [
      [6, 30],
      [6, 30],
      [8, 40],
    ],
  },
  {
    name: 'closing by time',
    steps: [
      [4, 0, 0],
      [10, 0, 0],
    ],
    target: [10, 0],
    points: [
      [4, 0],
      [10, 0],
    ],
  },
])('$name', async ({ steps, target, correct, angle = 0, points }) => {
  // The corrections come from the calibration, while the call itself passes empty settings.
  const calibration = { ...turningBy(angle), correctionConfig: { correct } };
  const { bin = [] } = await DeadReckoningEndpoint.correct(
    [origin, fixAt(10, target)],
    [entries(...steps)],
    calibration,
    {},
  );
  expectClose(
    pointsOf(bin[0]).flatMap((point) => PositionHelpService.vector(origin, point)),
    points.flat(),
    3,
  );
});

// The last two fixes share minute 20, so neither distance nor time can weigh the last segment; its
// single entry takes the whole 5 m.
test('an empty segment and two fixes of the same time each keep a path of their own', async () => {
  const fixes = [origin, fixAt(10, [0, 10]), fixAt(20, [0, 20]), fixAt(20, [0, 25])];
  const datas = [entries([10, 0, 10]), { ...entries(), endPosition: fixes[2] }, entries([20, 0, 0])];
  const { bin = [] } = await DeadReckoningEndpoint.correct(fixes, datas, turningBy(0));
  expectClose(
    bin.flatMap((path) => pointsOf(path)).map((point) => PositionHelpService.vector(origin, point)[1]),
    [10, 20, 25],
  );
});

// At minute 12 the path is two fifths of the way from 100 to 150 m north, at 120, so the fix 7 m
// to the east costs 7. The entries already sum to the last fix, so closing moves nothing.
test('a held-out fix is measured against the point between two entries; one after the end is ignored', async () => {
  const datas = [entries([10, 0, 100], [15, 0, 50], [20, 50, 0])];
  const heldOut = [fixAt(12, [7, 120]), fixAt(25, [0, 0])];
  const { costs } = await DeadReckoningEndpoint.cost2([origin, fixAt(20, [50, 150])], heldOut, datas, turningBy(0));
  expectClose(costs, [7], 3);
});
