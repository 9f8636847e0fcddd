import { ArrayUtil } from '../foundation/array.util';
import type { Supply } from '../foundation/reused-lists';
import type { XYZ } from '../foundation/types';
import type { ListedSector, SectorRun } from './sector-records';

export interface TimedSamples {
  time: Float64Array;
  data: XYZ;
}

/** Views on the samples of one of a run's sectors. */
export function samplesOf({ data }: SectorRun, sector?: ListedSector): XYZ | undefined {
  return sector && ArrayUtil.viewXYZ(data, sector.start, sector.end);
}

/** Views on the samples of a run's sectors, which may be a stretch of those that were read, with the time of each. */
export function timedSamples(
  { sectors, data }: SectorRun,
  supply: Supply<Float64Array> = (length) => new Float64Array(length),
): TimedSamples {
  const first = sectors.at(0)?.start ?? 0;
  const time = supply((sectors.at(-1)?.end ?? 0) - first);
  for (const sector of sectors) fillTimes(time, sector.start - first, sector);
  return { time, data: ArrayUtil.viewXYZ(data, first, first + time.length) };
}

function fillTimes(times: Float64Array, at: number, { time, dt, start, end }: ListedSector): void {
  for (let k = 0; k < end - start; k++) times[at + k] = time + k * dt;
}
