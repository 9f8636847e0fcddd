/*
 * Writes a simulated recording, exports ten million of its samples to CSV through the product, and
 * compares that with a simple loop on one thread. A half-sized export yields a second line, so
 * that time and memory can be compared across sizes. Both exports read the same session, and the
 * database must be open throughout.
 */
import { appendFileSync } from 'node:fs';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DeadReckoningEndpoint } from '#desktop/motion/library/dead-reckoning.endpoint';
import { MotionEndpoint } from '#desktop/motion/library/motion.endpoint';
import { CsvExportMotionHardware } from '#desktop/motion/store/csv-export/csv-export-motion.hardware';
import { writeMotionFile } from '#stand-ins/motion/motion-image';
import { type BenchCase, type BenchResult, peakMegabytes, time } from '../harness';
import { withDatabase } from '../with-database';

const SAMPLES = 10_000_000;
const SAMPLES_PER_SECTOR = 166;
const MILLISECONDS_PER_SAMPLE = 40;
const THREADS = 6;
const ROWS_PER_WRITE = 10_000;

/**
 * The same 10,000 rows of values are written again in each block, and only the dates move on: the
 * second block starts 400 seconds after the first. SAMPLES must be a multiple of ROWS_PER_WRITE,
 * or the last block would run past it.
 */
function formatAndWrite(path: string, start: number, [x, y, z]: Float32Array[]): void {
  for (let first = 0; first < SAMPLES; first += ROWS_PER_WRITE) {
    let text = '';
    for (let row = 0; row < ROWS_PER_WRITE; row++) {
      const date = new Date(start + (first + row) * MILLISECONDS_PER_SAMPLE).toISOString();
      text += `${date},${x[row].toFixed(4)},${y[row].toFixed(4)},${z[row].toFixed(4)}\n`;
    }
    appendFileSync(path, text);
  }
}

/** Exporting ten million samples, against one thread that formats and writes them. Half as many go first, for the peak. */
async function exportCases(): Promise<BenchResult[]> {
  const folder = await mkdtemp(join(tmpdir(), 'motion-csv-'));
  try {
    // Ten million samples fill 60,241 sectors when rounded up. One more makes sure that the
    // recording does not end before the exported range.
    const run = { sectors: Math.ceil(SAMPLES / SAMPLES_PER_SECTOR) + 1, repeatEvery: 64 };
    const bin = await writeMotionFile(join(folder, 'ACC_Collar1.binv2'), { runs: [run] });
    const [session] = await MotionEndpoint.session(bin, 0, THREADS);
    const start = Date.parse(session.startDate);
    // The range is given as times, not as a count: five million samples end 200,000 seconds after
    // the start.
    const firstSamples = (count: number) => ({
      startDate: session.startDate,
      endDate: new Date(start + count * MILLISECONDS_PER_SAMPLE).toISOString(),
    });
    const exportSamples = async (count: number) => {
      const options = { separator: ',', split: 'single file', ...firstSamples(count) } as const;
      const target = join(folder, String(count));
      const ours = await time(() =>
        CsvExportMotionHardware.do({ ...options, sessions: [session] }, target, THREADS, () => undefined),
      );
      // Each export is deleted once it is timed, so the two do not take up disk space together.
      await rm(target, { recursive: true });
      return { ours, peakMegabytes: peakMegabytes() };
    };
    // The peak of a process never falls. Were the whole export first, the half would report the
    // peak of the whole.
    const half = await exportSamples(SAMPLES / 2);
    const whole = await exportSamples(SAMPLES);

    // Asks for 20,000 samples though the floor uses 10,000 rows, so the lists are long enough even
    // if the range yields somewhat fewer.
    const request = { session, ...firstSamples(2 * ROWS_PER_WRITE), responseIncludes: { xyz: true } };
    const { xyz = [] } = (await MotionEndpoint.data(request, 1)) ?? {};
    const floor = await time(() => formatAndWrite(join(folder, 'floor.csv'), start, xyz));
    return [
      { ...whole, floor },
      { name: 'motion-csv-half', ...half, floor: floor / 2 },
    ];
  } finally {
    // The workers end before their recording is removed.
    await DeadReckoningEndpoint.terminateWorkers();
    await rm(folder, { recursive: true });
  }
}

/** An export asks the database where its recording lies. */
const motionCsv: BenchCase = () => withDatabase(exportCases);

export default motionCsv;
