export interface FixMarks {
  isSkipped: boolean;
  isTransmitted: boolean;
}

// The fixes of a window are numbered from 0; the count starts again with every window.

export function isSkipped(skipCount: number | null | undefined, fixNumber: number): boolean {
  return !!skipCount && fixNumber % (skipCount + 1) !== 0;
}

/** With 0 fixes per transmission nothing is transmitted. */
export function isTransmitted(
  fixNumber: number,
  skipCount: number | null | undefined,
  fixPerTransmission = 1,
): boolean {
  const recordedEvery = (skipCount ?? 0) + 1;
  return (
    fixPerTransmission !== 0 &&
    fixNumber % recordedEvery === 0 &&
    (fixNumber / recordedEvery + 1) % fixPerTransmission === 0
  );
}

export function fixMarks(fixNumber: number, skipCount?: number | null, fixPerTransmission?: number): FixMarks {
  return {
    isSkipped: isSkipped(skipCount, fixNumber),
    isTransmitted: isTransmitted(fixNumber, skipCount, fixPerTransmission),
  };
}
