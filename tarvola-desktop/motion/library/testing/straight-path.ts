/*
 * Supplies hand-made inputs for path work, so that a test needs no recording. Fixes and path
 * entries count their minutes from the same `START` and their metres from the same origin, so a
 * fix and an entry with equal arguments describe the same moment and offset. The calibration adds
 * the angle to turn by and leaves its series empty.
 */
import type { DrPositionDto } from '#common/records/motion/dead-reckoning';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { CoordinateCalc } from '../calc/coordinate.calc';
import { XYDataCalc } from '../calc/xy-data.calc';
import type { StoredCalibration } from '../calibration/calibration-result';
import { TimeUtil } from '../foundation/time.util';
import type { BigXY, Vector2 } from '../foundation/types';
import type { PathEntries } from '../paths/dr-data';

const START = TimeUtil.fromString('2024-01-01T00:00:00.000Z');
const timeAt = (minute: number) => START + TimeUtil.minutes(minute);

/** A fix so many metres east and north of where the equator meets the prime meridian. */
export function fixAt(minute: number, vector: Vector2): DrPositionDto {
  const place = CoordinateCalc.toDeg(CoordinateCalc.nextWithVector({ lat: 0, lon: 0 }, vector));
  return { ...place, acquisitionTime: TimeUtil.toIsoString(timeAt(minute)) };
}

/** A raw record of entries that end at the given minutes. */
export function entries(...steps: [minute: number, east: number, north: number][]): PathEntries {
  // Turns the list of steps into columns: 0 is the minute, 1 the east part and 2 the north part.
  const column = (index: number) => Float64Array.from(steps, (step) => step[index]);
  const pathVector: BigXY = [column(1), column(2)];
  const dataCount = new Int32Array(steps.length).fill(1);
  // A minute of 2 becomes `START` + 120,000 ms.
  return { pathVector, time: column(0).map(timeAt), distance: XYDataCalc.magnitude(pathVector), dataCount, stats: {} };
}

/** Enough of a calibration for the work that reads no recording. */
export function turningBy(angle: number): StoredCalibration {
  // One session serves as both the accelerometer and the magnetometer session below, so a change
  // to it shows in both.
  const session: MotionSessionDto = {
    binFilePath: '',
    binFormat: 'COLLAR',
    collarId: 5,
    dataType: 'ACC',
    startSector: 0,
    endSector: 0,
    startDate: '',
    endDate: '',
    sampleRate: 10,
  };
  const [wide, narrow] = [new Float64Array(0), new Float32Array(0)];
  const series = { velocitors: wide, costs: wide, gpsDistances: narrow, pathDistances: narrow };
  const optimize = { ...series, angle, cost: 1, gpsDistance: 1, pathDistance: 1 };
  return { id: 3, collarId: 5, accSession: session, magSession: session, optimize };
}
