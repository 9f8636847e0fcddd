/*
 * Answers a request by picking evenly spaced sectors from the window's range and reading one
 * sample from each. The result holds at most `sampleSize` samples, in the order of their sectors.
 */
import type { MotionDataResponse } from '#common/records/motion/motion-data';
import { ArrayUtil } from '../foundation/array.util';
import { TimeUtil } from '../foundation/time.util';
import { ImportService } from '../sectors/import.service';
import { SectorFindService } from '../sectors/sector-find.service';
import { SectorImportService } from '../sectors/sector-import.service';
import type { SingleSample } from '../sectors/sector-records';
import { wantsTemperature, type DataRequest } from './data-request';

function readSamples({ startDate, endDate, sampleSize = 0, startsAtJoin }: DataRequest): SingleSample[] {
  const startTime = TimeUtil.fromString(startDate);
  const endTime = TimeUtil.fromString(endDate);
  // Here a window owns its end, so the window after a join leaves that instant out.
  const isInside = (time: number) => (startsAtJoin ? time > startTime : time >= startTime) && time <= endTime;
  const { startIndex, endIndex } = SectorFindService.range(startTime, endTime);
  const last = endIndex - 1;
  // Counting starts at 1, so the last sector is picked and the first usually is not: sectors 100
  // to 200 with a size of 4 give 125, 150, 175 and 200.
  const step = (last - startIndex) / sampleSize;
  const samples: SingleSample[] = [];
  let previousIndex: number | undefined;
  for (let i = 1; i <= sampleSize; i++) {
    const index = Math.min(Math.round(startIndex + step * i), last);
    // When fewer sectors than samples are available, rounding gives the same index repeatedly.
    // Indexes never fall, so comparing with the previous one is enough.
    if (index === previousIndex) continue;
    previousIndex = index;
    const sample = SectorImportService.single(index);
    // Sectors at the edges of the range can have their sample outside the window.
    if (sample && isInside(sample[0])) samples.push(sample);
  }
  return samples;
}

/** Serves an overview of a long window with one sample from each of some sectors, reading a few bytes of each. */
export class ProcessMotionSingleService {
  static do(request: DataRequest): MotionDataResponse {
    const samples = ImportService.withRecording(request.session, () => readSamples(request));
    const response: MotionDataResponse = {
      xyz: ArrayUtil.perAxis((axis) => Float32Array.from(samples, (sample) => sample[axis + 1])),
      time: Float64Array.from(samples, ([time]) => time + TimeUtil.time2000()),
    };
    // A sample holds its time, then x, y and z, then the temperature at 4.
    if (wantsTemperature(request)) response.temperature = Int8Array.from(samples, (sample) => sample[4]);
    return response;
  }
}
