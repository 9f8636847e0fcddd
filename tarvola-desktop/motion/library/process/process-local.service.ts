/*
 * Picks from a chunk the samples that are active and magnetically plausible, and turns them into
 * headings from which a local offset can be told. `do` lets `ProcessService` correct the samples
 * and find their activity, has `filter` choose indices, and builds its lists from those alone.
 * Manual offsets are left out, and the mounting planes are used without roll correction.
 */
import { XYZDataCalc } from '../calc/xyz-data.calc';
import { LocalConfig } from '../config/local.config';
import { TimeUtil } from '../foundation/time.util';
import type { XY, XYZ } from '../foundation/types';
import { SampleService } from '../sampling/sample.service';
import type { ChunkInput } from './chunk-records';
import { ProcessService } from './process.service';

/** The samples of a chunk that can tell a local offset. */
export interface LocalChunk {
  time: Float64Array;
  staticAcc: XYZ;
  /** Headings whose length is the inclination relative to the expected one; an offset moves their circle. */
  local: XY;
  /** Of the whole chunk. */
  startTime: number;
  endTime: number;
}

export class ProcessLocalService {
  static do(data: ChunkInput): LocalChunk {
    const { time, acc, mag, startAcc, endAcc, accRadius, magAngle, magRadius } = ProcessService.offset(data, false);
    const { dt, headingWindow } = ProcessService.window(time);
    const vedba = ProcessService.vedba(acc, dt, accRadius, startAcc, endAcc);
    const allStaticAcc = XYZDataCalc.movingAverage(acc, headingWindow, startAcc, endAcc);
    const strengths = XYZDataCalc.magnitude(mag);
    const inclinations = XYZDataCalc.magAngle(allStaticAcc, mag, strengths);

    const { angleDelta, radiusPercent } = LocalConfig;
    // With an expected angle of 60 and deltas of 10 and 15, inclinations from 50 to 75 pass.
    // Exactly 0 is refused even if the deltas would let it in.
    const isPlausible = (i: number) =>
      inclinations[i] !== 0 &&
      inclinations[i] >= magAngle - angleDelta.min &&
      inclinations[i] <= magAngle + angleDelta.max &&
      strengths[i] >= (magRadius * radiusPercent.mag.min) / 100 &&
      strengths[i] <= (magRadius * radiusPercent.mag.max) / 100;
    const kept = ProcessLocalService.filter(time, vedba, isPlausible);

    const staticAcc = XYZDataCalc.norm(XYZDataCalc.pick(allStaticAcc, kept));
    const local = XYZDataCalc.headings(staticAcc, XYZDataCalc.pick(mag, kept), SampleService.planes().pitchPlane);
    // `i` counts the kept samples, `sample` those of the whole chunk. An inclination of 66 where
    // 60 is expected makes the heading 1.1 times as long.
    for (const values of local) kept.forEach((sample, i) => (values[i] *= inclinations[sample] / magAngle));
    return { time: Float64Array.from(kept, (sample) => time[sample]), staticAcc, local, ...TimeUtil.startEnd(time) };
  }

  /** The indices of the plausible samples among the active ones, no closer together than the configured gap. */
  private static filter(time: Float64Array, vedba: Float32Array, isPlausible: (index: number) => boolean): number[] {
    // The gap in samples: 200 in a chunk of 1000 samples lasting 50000 gives 4. Only active
    // samples use it up, so a rest in between makes the real distance longer.
    const gap = Math.floor((LocalConfig.gap * time.length) / TimeUtil.duration(time));
    const kept: number[] = [];
    let toSkip = 0;
    for (let i = 0; i < time.length; i++) {
      if (!(vedba[i] >= LocalConfig.minVedba) || toSkip-- > 0 || !isPlausible(i)) continue;
      kept.push(i);
      toSkip = gap;
    }
    return kept;
  }
}
