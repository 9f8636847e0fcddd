/*
 * Measures how long the product takes to turn recorded motion and position fixes into paths. Each
 * simulated walk is written to a folder and calibrated before its paths are timed. The first line
 * compares one thread with a bare loop over arrays in memory, the second eight threads with one,
 * and the third seven days with one day.
 */
import type { StoredCalibration } from '#desktop/motion/library/calibration/calibration-result';
import { DeadReckoningEndpoint } from '#desktop/motion/library/dead-reckoning.endpoint';
import { SimulatedWalk } from '#stand-ins/motion/simulated-walk';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { bestOf, type BenchCase } from '../harness';

const SAMPLES = 26 * 3600 * 10;
/**
 * One fix every ten minutes, as a day has 1,440.
 */
const FIXES_A_DAY = 144;
const RUNS = 5;

/** A tilt-compensated heading and one step for every sample, on samples that already lie in memory. */
function stepThrough([accX, accY, accZ, magX, magY, magZ, east, north]: Float32Array[]): void {
  for (let i = 0; i < SAMPLES; i++) {
    const load = Math.sqrt(accX[i] * accX[i] + accY[i] * accY[i] + accZ[i] * accZ[i]);
    // Dividing by the load leaves a vector of length one that points against the acceleration, so
    // only its direction affects the heading.
    const [downX, downY, downZ] = [-accX[i] / load, -accY[i] / load, -accZ[i] / load];
    const across = downY * magX[i] - downX * magY[i];
    const along = (downX * downX + downY * downY) * magZ[i] - downZ * (downX * magX[i] + downY * magY[i]);
    // Dividing by the length of the heading here scales both parts at once. A load of 1.2 gives a
    // step of 0.02, however strong the magnetic values are.
    const step = (Math.abs(load - 1) * 0.1) / Math.sqrt(across * across + along * along);
    east[i] = across * step;
    north[i] = along * step;
  }
}

async function calibrated(walk: SimulatedWalk, folder: string): Promise<StoredCalibration> {
  const record = { id: 1, collarId: walk.collarId, ...(await walk.write(folder)) };
  const [calibration] = await DeadReckoningEndpoint.calibrate(walk.fixes(), record);
  return calibration;
}

/** The paths of the first `segments` segments, from the files. */
function generation(walk: SimulatedWalk, calibration: StoredCalibration, threads: number, segments = Infinity) {
  // A segment lies between two fixes, so 144 segments need 145 of them. Infinity keeps the whole
  // list.
  const fixes = walk.fixes().slice(0, segments + 1);
  return bestOf(RUNS, () => {
    // Without this, the best of the runs could be one that was answered from the cache.
    DeadReckoningEndpoint.clearCache();
    return DeadReckoningEndpoint.deadReckoningData(fixes, fixes, calibration, { threads });
  });
}

/** The floor of the second line is our own time on one thread, and that of the third our own time for one day. */
const deadReckoning: BenchCase = async () => {
  const folder = await mkdtemp(join(tmpdir(), 'dead-reckoning-'));
  try {
    // Six lists are input. The last two are overwritten with the result, so their random content
    // does not matter.
    const lists = Array.from({ length: 8 }, () => Float32Array.from({ length: SAMPLES }, Math.random));
    const floor = await bestOf(RUNS, () => stepThrough(lists));
    const walk = new SimulatedWalk();
    const calibration = await calibrated(walk, folder);
    const oneThread = await generation(walk, calibration, 0);
    const eightThreads = await generation(walk, calibration, 8);

    // The hour beyond the seven days leaves room for the 1,009 fixes that 1,008 segments need.
    const week = new SimulatedWalk({ hours: 7 * 24 + 1 });
    const weekCalibration = await calibrated(week, folder);
    const oneDay = await generation(week, weekCalibration, 0, FIXES_A_DAY);
    const sevenDays = await generation(week, weekCalibration, 0, 7 * FIXES_A_DAY);
    return [
      { ours: oneThread, floor },
      { name: 'dead-reckoning-eight-threads', ours: eightThreads, floor: oneThread },
      { name: 'dead-reckoning-seven-days', ours: sevenDays, floor: oneDay },
    ];
  } finally {
    // The workers end before the folder with their recordings is removed, also when a measurement
    // fails.
    await DeadReckoningEndpoint.terminateWorkers();
    await rm(folder, { recursive: true });
  }
};

export default deadReckoning;
