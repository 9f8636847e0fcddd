/*
 * Builds motion and dead-reckoning records for tests, on one time axis and with the number 12 for
 * the collar or device. Most builders spread `changes` last, so a test names just the fields that
 * matter to it.
 */
import type { FixDto } from '#common/records/events/position';
import type { DrCalibrationDto } from '#common/records/motion/calibration';
import type { DrPathDto, DrPositionDto, DrSessionDto } from '#common/records/motion/dead-reckoning';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { isoText, minute } from '../time/time-span';

/**
 * Months count from 0 here, so 4 is May.
 */
export const origin = Date.UTC(2024, 4, 3);

/** All times of these records are minutes after `origin`. */
export const at = (minutes: number) => isoText(origin + minutes * minute);

export function motionSession(from: number, to: number, changes: Partial<MotionSessionDto> = {}): MotionSessionDto {
  return {
    binFilePath: 'ACC_12.bin',
    binFormat: 'MOTION',
    collarId: 12,
    dataType: 'ACC',
    sampleRate: 1,
    sensorRange: 8,
    startSector: from,
    endSector: from,
    startDate: at(from),
    endDate: at(to),
    ...changes,
  };
}

export function fixAt(minutes: number): FixDto {
  // Each minute moves the fix north by a thousandth of a degree, so minute 20 lies at latitude
  // 50.02.
  return { idDevice: 12, acquisitionTime: at(minutes), latitude: 50 + minutes / 1000, longitude: 10 };
}

/**
 * The spreads below are shallow: records share these two session objects, and a test that altered
 * one would alter it for others.
 */
const recordings = { collarId: 12, accSession: motionSession(0, 40), magSession: motionSession(0, 40) };
const fiveFixes = { ...recordings, startDate: at(0), endDate: at(40), numberOfPositions: 5 };

export function calibration(changes: Partial<DrCalibrationDto> = {}): DrCalibrationDto {
  return { ...fiveFixes, id: 1, dataCount: 0, refineSteps: [], refineProgress: 0, ...changes };
}

export function drSession(changes: Partial<DrSessionDto> = {}): DrSessionDto {
  return { ...fiveFixes, calibrations: [], ...changes };
}

/** One straight path between each two fixes, packed at an odd place of a larger buffer. */
export function straightPaths(fixes: readonly DrPositionDto[]): DrPathDto[] {
  // `slice(1)` shifts the index, so `fixes[index]` is the fix before `endPosition`. Three fixes
  // give two paths.
  return fixes.slice(1).map((endPosition, index) => {
    const point = Float64Array.of(endPosition.latitude, endPosition.longitude, Date.parse(endPosition.acquisitionTime));
    const coordinates = Uint8Array.of(0, ...new Uint8Array(point.buffer), 0, 0).subarray(1);
    return { calibrationId: 1, startPosition: fixes[index], endPosition, coordinates };
  });
}

/** Answers that a test gives out by hand, in any order. */
export function heldAnswers<Answer>() {
  // Resolvers stand in the order of the calls, and each promise stays pending until its resolver
  // is called.
  const answers: ((answer: Answer) => void)[] = [];
  return { answers, handler: () => new Promise<Answer>((resolve) => answers.push(resolve)) };
}
