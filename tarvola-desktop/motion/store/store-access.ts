import type { MotionDataType } from '#common/records/enumerations/motion';
import { Lock } from '#desktop/support/waiting';

/** Scans, imports and the two ends of a device read take turns at changing the files and their rows. */
export const storeLock = new Lock();

const heldNames = new Map<string, string>();
const keyOf = (dataType: MotionDataType, collarId: number) => `${dataType} ${collarId}`;

/** The files that device reads are appending to. Nothing else may change them or their rows. */
export const heldFiles = {
  hold: (dataType: MotionDataType, collarId: number, name: string) => heldNames.set(keyOf(dataType, collarId), name),
  release: (dataType: MotionDataType, collarId: number) => heldNames.delete(keyOf(dataType, collarId)),
  nameOf: (dataType: MotionDataType, collarId: number) => heldNames.get(keyOf(dataType, collarId)),
  has: (name: string) => [...heldNames.values()].includes(name),
};
