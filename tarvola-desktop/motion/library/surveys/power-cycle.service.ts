/*
 * Finds the periods between restarts of a collar and, separately, splits sensor offsets into two
 * groups. For the periods it runs through the sector times of an open recording and looks for
 * short runs of erased sectors with a fitting pause. For the groups it sets aside isolated
 * offsets, takes the two remaining points farthest apart and assigns each offset to the nearer
 * one.
 */
import type { Vector3 } from '#common/records/geometry';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { BasicCalc } from '../calc/basic.calc';
import { XYZCalc } from '../calc/xyz.calc';
import { SampleConfig } from '../config/sample.config';
import { LogUtil } from '../foundation/log.util';
import { TimeUtil } from '../foundation/time.util';
import type { TimeWindow } from '../foundation/types';
import { ImportService } from '../sectors/import.service';
import { SectorFindService } from '../sectors/sector-find.service';
import { SectorImportService } from '../sectors/sector-import.service';
import { ERASED, type SectorTime } from '../sectors/sector-records';

const BATCH_SECTORS = 1000;
const SHORTEST_CYCLE = TimeUtil.hours(20);

const isWithin = (value: number, { min, max }: { min: number; max: number }) => value >= min && value <= max;

/**
 * The times are read only as they are consumed, so the loop over them has to finish while the
 * recording is still open.
 */
function* sectorTimes(startTime: number, endTime: number): Generator<SectorTime> {
  const end = SectorFindService.index(endTime);
  for (let index = SectorFindService.index(startTime); index <= end; index += BATCH_SECTORS) {
    // The end is included: sectors 0 to 2499 are read as 1000, 1000 and 500.
    yield* SectorImportService.times(index, Math.min(BATCH_SECTORS, end - index + 1));
  }
}

/**
 * A restart less than 20 hours after the cycle began does not close it. With restarts at 24 and 30
 * hours and an end at 50, the cycles are 0 to 24 and about 24 to 50.
 */
function findCycles(startTime: number, endTime: number): TimeWindow[] {
  const { gap, ffSectors } = SampleConfig.powerCycle;
  const cycles: TimeWindow[] = [];
  let cycleStart = startTime;
  let previous = startTime;
  let erased = 0;
  for (const time of sectorTimes(startTime, endTime)) {
    if (typeof time === 'number') {
      // Both the number of erased sectors and the pause must fit. The test for more than zero
      // keeps ordinary neighbours out even if the configured minimum were 0.
      const isRestart = erased > 0 && isWithin(erased, ffSectors) && isWithin(time - previous, gap);
      if (isRestart && previous - cycleStart >= SHORTEST_CYCLE) {
        cycles.push([cycleStart, previous]);
        cycleStart = time;
      }
      previous = time;
    }
    // The erased sectors must be consecutive; one that is neither erased nor dated also starts the
    // count again.
    erased = time === ERASED ? erased + 1 : 0;
  }

  const last = cycles.at(-1);
  // A short remainder is added to the last cycle. If no cycle was closed, the whole span becomes
  // one, however short.
  if (last && previous - cycleStart < SHORTEST_CYCLE) last[1] = previous;
  else cycles.push([cycleStart, previous]);
  return cycles;
}

/** A restart of the collar shows as a few erased sectors with a short pause, and may change the sensor's offset. */
export class PowerCycleService {
  /** The periods between restarts; at least one. */
  static detect(session: MotionSessionDto, startTime: number, endTime: number): TimeWindow[] {
    const cycles = ImportService.withRecording(session, () => findCycles(startTime, endTime));
    LogUtil.do(`Found ${cycles.length} PowerCycles`);
    return cycles;
  }

  /** Splits offsets into two groups; true stands for the first. */
  static group(offsets: Vector3[]): boolean[] {
    if (offsets.length < 2) return offsets.map(() => true);
    // Filtering comes first so that a stray offset does not become one of the two reference
    // points. The strays are still assigned to a group below.
    const [a, b] = PowerCycleService.extremes(PowerCycleService.filter(offsets));
    return offsets.map((offset) => XYZCalc.distance(offset, a) <= XYZCalc.distance(offset, b));
  }

  /** Drops the offsets that lie farthest from their neighbours. */
  static filter(offsets: Vector3[], keepRatio = 0.93, neighbours = 3): Vector3[] {
    const isolation = (offset: Vector3) => {
      const distances = offsets.map((other) => XYZCalc.distance(offset, other)).sort((a, b) => a - b);
      // The first distance after sorting is the zero to the offset itself.
      return BasicCalc.average(distances.slice(1, neighbours + 1));
    };
    // The result is ordered by isolation, not as given. Of 20 offsets 19 are kept, and up to 14
    // none is dropped because the count is rounded up.
    return offsets
      .map((offset) => ({ offset, isolation: isolation(offset) }))
      .sort((a, b) => a.isolation - b.isolation)
      .slice(0, Math.max(2, Math.ceil(keepRatio * offsets.length)))
      .map(({ offset }) => offset);
  }

  /** The two points farthest apart. */
  static extremes(points: Vector3[]): [Vector3, Vector3] {
    // Needs at least two points. Only a greater distance replaces the pair, so the first two stay
    // if all points coincide.
    let best: [Vector3, Vector3] = [points[0], points[1]];
    points.forEach((a, i) => {
      for (const b of points.slice(i + 1)) {
        if (XYZCalc.distance(a, b) > XYZCalc.distance(...best)) best = [a, b];
      }
    });
    return best;
  }
}
