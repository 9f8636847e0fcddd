import type { CoordinateDto } from '#common/records/geometry';
import type { DrPathDto } from '#common/records/motion/dead-reckoning';
import { SimulatedWalk, type WalkOptions } from '#stand-ins/motion/simulated-walk';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll } from 'vitest';
import { BasicCalc } from '../calc/basic.calc';
import { CoordinateCalc } from '../calc/coordinate.calc';
import { DeadReckoningEndpoint } from '../dead-reckoning.endpoint';

/** Writes a simulated walk into a temporary folder. `record` is a calibration of it that has yet to be run. */
export async function useWalk(options?: WalkOptions) {
  const folder = mkdtempSync(join(tmpdir(), 'walk-'));
  afterAll(async () => {
    await DeadReckoningEndpoint.terminateWorkers();
    rmSync(folder, { recursive: true });
  });
  const walk = new SimulatedWalk(options);
  const record = { id: 7, collarId: walk.collarId, ...(await walk.write(folder)) };
  return { walk, record, fixes: walk.fixes(), folder };
}

/** The points of a path record; `rest` holds the statistics of records with eleven fields. */
export function pointsOf({ coordinates }: DrPathDto, fields = 3) {
  const values = new Float64Array(Uint8Array.from(coordinates).buffer);
  return Array.from({ length: values.length / fields }, (_, i) => {
    const [latitude, longitude, time, ...rest] = values.subarray(i * fields, (i + 1) * fields);
    return { latitude, longitude, time, rest };
  });
}

/** The mean distance in metres between points and where the animal really was at their times. */
export function meanMiss(walk: SimulatedWalk, points: (CoordinateDto & { time: number })[]): number {
  return BasicCalc.average(points.map((point) => CoordinateCalc.degDistance(point, walk.positionAt(point.time))));
}
