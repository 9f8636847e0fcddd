import type { BenchCase } from '../harness';
import { withBigCloud } from '../with-big-cloud';

/** A run with nothing new over a million stored positions. The floor is the first run. */
const resync: BenchCase = () =>
  withBigCloud(async ({ synchronise }) => {
    const first = await synchronise();
    const { milliseconds, peakMegabytes } = await synchronise();
    return { ours: milliseconds, floor: first.milliseconds, peakMegabytes };
  });

export default resync;
