/*
 * Gathers the steps of single samples into fewer, longer path entries. `compact` cuts a chunk to
 * the span of the fixes, then takes run after run of samples with `addUntilFull` and `addStats`,
 * and lets `close` write the sums out. The open entry, its closing time and the next fix live on
 * between calls, so chunks must come in time order and a new path needs a new instance.
 */
import { XYDataCalc } from '../calc/xy-data.calc';
import { CalibrationState } from '../calibration/calibration-state';
import { DeadReckoningConfig } from '../config/dead-reckoning.config';
import type { PathEntries, StatKey } from '../paths/dr-data';
import { DrDataProcessService } from '../paths/dr-data-process.service';
import type { ChunkRecord } from './chunk-records';

type Series = Record<StatKey, Float32Array>;

/**
 * A turn shows in both heading components at once, so it is counted under headingX alone and
 * headingY adds 0.
 */
const changeAt: Record<StatKey, (series: Series, index: number) => number> = {
  roll: ({ roll }, index) => XYDataCalc.angleDelta(roll, index),
  pitch: ({ pitch }, index) => XYDataCalc.angleDelta(pitch, index),
  vedba: ({ vedba }, index) => XYDataCalc.delta(vedba, index),
  headingX: ({ headingX, headingY }, index) => XYDataCalc.headingDelta([headingX, headingY], index),
  headingY: () => 0,
};

const openEntry = () => ({
  x: 0,
  y: 0,
  distanceSum: 0,
  count: 0,
  stats: DrDataProcessService.activeKeys().map((key) => ({ key, average: 0, delta: 0 })),
});

/**
 * Sums steps into path entries, within the span of the current fixes. An entry closes after the configured distance
 * or time and at a fix; one that is open at the end of a chunk is carried into the next.
 */
export class Compaction {
  private carry = openEntry();
  private nextTime?: number;
  private nextFix = 0;
  private entries = DrDataProcessService.create(0);
  private length = 0;

  /** The entries that close within the chunk, which itself is left as it is. */
  compact(chunk: ChunkRecord, isLastInSegment: boolean): PathEntries {
    const { startTime, endTime } = CalibrationState;
    const { time } = chunk;
    const start = countWhile(time, (sampleTime) => sampleTime < startTime);
    const end = countWhile(time, (sampleTime) => sampleTime <= endTime);
    const isLast = isLastInSegment || time[time.length - 1] >= endTime;
    this.entries = DrDataProcessService.set(start < end ? time.subarray(start, end) : [0]);
    this.length = 0;

    for (let i = start; i < end;) {
      const from = i;
      i = this.addUntilFull(chunk, from, end);
      if (chunk.stats) this.addStats(chunk.stats, from, i);
      if (this.isFull(time[i - 1]) || isLast) this.close(time[i - 1]);
    }
    // In a last chunk the loop closes every run itself. This line serves a last chunk without
    // samples in the span, where the carried entry would otherwise stay open.
    if (isLast && this.carry.count > 0) this.close(endTime);
    return DrDataProcessService.cut(this.entries, this.length);
  }

  /** Answers the first sample that it has not taken. */
  private addUntilFull({ pathVector: [stepX, stepY], time, distance }: ChunkRecord, start: number, end: number) {
    const { resolution } = DeadReckoningConfig;
    if (this.nextTime === undefined) {
      this.nextTime = time[start] + resolution.time;
      this.passFixes(time[start]);
    }
    const closingTime = Math.min(this.nextTime, CalibrationState.positions[this.nextFix].time);
    const closingDistance = resolution.distance;
    let { x, y, distanceSum } = this.carry;
    let i = start;
    // Takes at least one sample, so that the loop in `compact` moves on. The sample that reaches a
    // limit still belongs to the entry: with a closing distance of 10 and steps of 4 the sum goes
    // 4, 8, 12, and the entry closes with 12.
    do {
      x += stepX[i];
      y += stepY[i];
      distanceSum += distance[i];
    } while (++i < end && !(distanceSum >= closingDistance) && time[i - 1] < closingTime);
    this.carry = { x, y, distanceSum, count: this.carry.count + i - start, stats: this.carry.stats };
    return i;
  }

  private addStats(series: Series, start: number, end: number): void {
    for (const sums of this.carry.stats) {
      const values = series[sums.key];
      const change = changeAt[sums.key];
      for (let i = start; i < end; i++) {
        sums.average += values[i];
        sums.delta += change(series, i);
      }
    }
  }

  /**
   * Has to be asked after each run, because `addUntilFull` also stops at the end of the chunk,
   * where the entry may have to stay open.
   */
  private isFull(time: number): boolean {
    const closingTime = Math.min(this.nextTime ?? Infinity, CalibrationState.positions[this.nextFix].time);
    return this.carry.distanceSum >= DeadReckoningConfig.resolution.distance || time >= closingTime;
  }

  private close(sampleTime: number): void {
    // An entry that reaches a fix takes the fix's time: with a fix at 10000 and a sample at 10040
    // it is stamped 10000. This must come before `passFixes`, which moves on to a later fix.
    const time = Math.min(sampleTime, CalibrationState.positions[this.nextFix].time);
    this.passFixes(sampleTime);
    this.nextTime = time + DeadReckoningConfig.resolution.time;

    if (this.length === this.entries.time.length) this.entries = DrDataProcessService.resize(this.entries);
    const { entries, carry } = this;
    const entry = this.length++;
    entries.pathVector[0][entry] = carry.x;
    entries.pathVector[1][entry] = carry.y;
    entries.time[entry] = time;
    entries.distance[entry] = carry.distanceSum;
    entries.dataCount[entry] = carry.count;
    // What is stored are sums over the samples, not means; `dataCount` holds the number to divide
    // by. The sums return to 0 even where the entries have no lists for a key.
    for (const sums of carry.stats) {
      const lists = entries.stats[sums.key];
      if (lists) [lists.average[entry], lists.delta[entry]] = [sums.average, sums.delta];
      sums.average = sums.delta = 0;
    }
    carry.x = carry.y = carry.distanceSum = carry.count = 0;
  }

  /** Moves on to the first fix after `time`, or to the last. */
  private passFixes(time: number): void {
    const { positions } = CalibrationState;
    while (this.nextFix < positions.length - 1 && positions[this.nextFix].time <= time) this.nextFix++;
  }
}

/** How many of the ascending times, from the first on, pass the test. */
function countWhile(times: Float64Array, test: (time: number) => boolean): number {
  // Everything below `low` passes and everything from `high` on fails, until the two meet.
  let low = 0;
  let high = times.length;
  while (low < high) {
    const middle = (low + high) >>> 1;
    if (test(times[middle])) low = middle + 1;
    else high = middle;
  }
  return low;
}
