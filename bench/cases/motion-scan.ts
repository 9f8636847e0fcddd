/*
 * Times how fast the product finds the sessions in a recording of about a gigabyte, against one
 * pass of plain reads over the same file. The recording is made of four runs with pauses between
 * them, and every scan must find exactly four sessions to count.
 */
import { DeadReckoningEndpoint } from '#desktop/motion/library/dead-reckoning.endpoint';
import { MotionEndpoint } from '#desktop/motion/library/motion.endpoint';
import { writeMotionFile } from '#stand-ins/motion/motion-image';
import { closeSync, openSync, readSync } from 'node:fs';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { bestOf, type BenchCase } from '../harness';

/**
 * 2,097,152 sectors of 512 bytes, of which each run takes 524,288.
 */
const SECTORS = 2 ** 30 / 512;
const THREADS = 6;

function readOnce(filePath: string): void {
  const buffer = Buffer.allocUnsafe(2 ** 20);
  const handle = openSync(filePath, 'r');
  // Without a position, each read continues where the last one ended, and 0 at the end of the file
  // stops the loop. The buffer is overwritten each time, as its content is never used.
  while (readSync(handle, buffer) > 0);
  closeSync(handle);
}

/** Finding the sessions of a 1 GB recording, against reading the file once. */
const motionScan: BenchCase = async () => {
  const folder = await mkdtemp(join(tmpdir(), 'motion-scan-'));
  try {
    // The pause is one day in milliseconds.
    const run = { sectors: SECTORS / 4, pause: 86_400_000, repeatEvery: 64 };
    const bin = await writeMotionFile(join(folder, 'ACC_Collar1.binv2'), { runs: [run, run, run, run] });
    const floor = await bestOf(3, () => readOnce(bin.filePath));
    // The first run also compiles the sources in each worker, which the built application does not.
    const ours = await bestOf(3, async () => {
      const sessions = await MotionEndpoint.session(bin, 0, THREADS);
      if (sessions.length !== 4) throw new Error(`Found ${sessions.length} sessions in place of 4.`);
    });
    return { ours, floor };
  } finally {
    await DeadReckoningEndpoint.terminateWorkers();
    await rm(folder, { recursive: true });
  }
};

export default motionScan;
