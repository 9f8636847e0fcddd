/*
 * Checks how jobs are cut, without starting a worker. The positions come from the shared
 * `CalibrationState`, which therefore has to be filled before any job is built.
 */
import { expect, test } from 'vitest';
import { CalibrationState } from '../calibration/calibration-state';
import { AccOffsetConfig } from '../config/acc-offset.config';
import { ArrayUtil } from '../foundation/array.util';
import type { TimeWindow } from '../foundation/types';
import { PositionHelpService } from '../positions/position-help.service';
import { useMotionFiles } from '../testing/use-motion-files';
import { GetThread } from './get.thread';

const write = useMotionFiles();

test('work is divided into runs of positions and groups of windows', async () => {
  const { session } = await write({ runs: [{ sectors: 5 }] });
  const fix = { latitude: 0, longitude: 0, acquisitionTime: session.startDate };
  CalibrationState.result = { accSession: session, magSession: session };
  CalibrationState.setPositions(PositionHelpService.to_(ArrayUtil.index(10).map(() => fix)));
  // Ten fixes bound nine segments. The step from 3 to 5 shows a run of three fixes, 3 to 5, while
  // the other runs hold two.
  expect(GetThread.load(ArrayUtil.sharedBigXY(1)).map((job) => job.positionIndex)).toEqual([0, 1, 2, 3, 5, 6, 7, 8]);

  const windows = ArrayUtil.index(5).map((i): TimeWindow => [i, i + 1]);
  // Five windows for two threads give groups of ceil(5 / 2) = 3 and the remaining 2.
  expect(GetThread.accOffset(windows, AccOffsetConfig, 2).map((job) => job.splits.length)).toEqual([3, 2]);
  expect(GetThread.sample([])).toEqual([]);
});
