/*
 * Writes three-dimensional points as CSV files into one folder beside this module, so that they
 * can be plotted together. Sensor windows are thinned and filtered on their way to a file, whereas
 * the plane and the vector are generated here as shapes to lay over them. `clear` is what creates
 * the folder, and the writing methods rely on it being there.
 */
import type { Vector3 } from '#common/records/geometry';
import { mkdirSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { XYZDataCalc } from '../calc/xyz-data.calc';
import { XYZCalc } from '../calc/xyz.calc';
import { SampleConfig } from '../config/sample.config';
import { ArrayUtil } from '../foundation/array.util';
import { TimeUtil } from '../foundation/time.util';
import type { SampleWindow } from '../surveys/sample-import.service';

const PLANE_POINTS = 800;
const VECTOR_POINTS = 100;

function write(name: string, points: Vector3[]): void {
  // Each point becomes a line because joining turns the inner array into text such as 1,2,3. A
  // file of the same name is overwritten.
  writeFileSync(join(SampleFiles.folder, `${name}.csv`), ['x,y,z', ...points].join('\n'));
}

function writeWindow(tag: string, { startMag, endMag, staticAcc, vedba }: SampleWindow, time: number): void {
  // Drops the fraction of a second and the colons, which Windows does not allow in file names:
  // 08:30:00.000Z becomes 08-30-00.
  const stamp = TimeUtil.toIsoString(time).split('.')[0].replaceAll(':', '-');
  const sensors = [
    { sensor: 'mag', lists: [startMag, endMag], every: 4 },
    { sensor: 'acc', lists: [staticAcc], every: 2 },
  ] as const;
  for (const { sensor, lists, every } of sensors) {
    // The magnetometer gives two points for each kept index, one from either list. An index is
    // dropped only when all of its readings are zero.
    const points = (minVedba: number) =>
      ArrayUtil.index(vedba.length)
        .filter((i) => i % every === 0 && !(vedba[i] < minVedba))
        .map((i) => lists.map((samples) => XYZDataCalc.at(samples, i)))
        .filter((readings) => readings.flat().some((value) => value !== 0))
        .flat();
    write(`${sensor}_${tag}_${stamp}`, points(0));
    write(`${sensor}_${tag}_${stamp}_withMinVedbaFilter`, points(SampleConfig.minVedba[sensor]));
  }
}

/** Point clouds for a developer to plot when a fit looks wrong. Only the `doExport` setting asks for them. */
export class SampleFiles {
  static folder = join(import.meta.dirname, 'drSampleOutput');

  static clear(): void {
    mkdirSync(SampleFiles.folder, { recursive: true });
    // Subfolders and what they hold are left alone.
    for (const entry of readdirSync(SampleFiles.folder, { withFileTypes: true })) {
      if (entry.isFile()) rmSync(join(SampleFiles.folder, entry.name));
    }
  }

  static rawSample(window: SampleWindow, time: number): void {
    writeWindow('raw', window, time);
  }

  static sample(window: SampleWindow, time: number): void {
    writeWindow('offsetsApplied', window, time);
  }

  static plane([normalX, normalY, normalZ]: Vector3): void {
    const points = Array.from({ length: PLANE_POINTS }, (): Vector3 => {
      const [x, y] = [2 * Math.random() - 1, 2 * Math.random() - 1];
      // Solves normal · point = 0 for z, so `normalZ` must not be zero. A normal of 1, 0, 1 gives
      // z = -0.5 at x = 0.5.
      return [x, y, -(normalX * x + normalY * y) / normalZ];
    });
    write('tiltPlane', points);
  }

  static vector(vector: Vector3): void {
    const unit = XYZCalc.norm(vector);
    // The factors run from 0 to 1.98, which draws a line out from the origin.
    write(
      'downVector',
      ArrayUtil.index(VECTOR_POINTS).map((i) => XYZCalc.scale(unit, (2 * i) / VECTOR_POINTS)),
    );
  }
}
