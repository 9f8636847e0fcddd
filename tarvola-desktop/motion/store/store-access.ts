import type { MotionDataType } from '#common/records/enumerations/motion';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { MotionSessionEntity } from '#desktop/database/entities/motion/motion-session.entity';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { Lock } from '#desktop/support/waiting';

/**
 * Scans, imports and the two ends of a device read take turns at changing the files and their rows.
 *
 * Each device read gives its file another name. Whoever reads recordings for long therefore takes a turn for every
 * portion, and asks the database for the present paths in it. Only the steps of dead reckoning are too long for a turn:
 * one that fails for want of a file is repeated with the paths of that moment.
 */
export const storeLock = new Lock();

/** One portion of work on a session, which gets the present path of its recording. */
export function whileInPlace<Result>(
  session: MotionSessionDto,
  work: (session: MotionSessionDto) => Result | Promise<Result>,
): Promise<Result> {
  return storeLock.run(async () => {
    const { binFilePath } = (await SelectQuery.dto.oneById(MotionSessionEntity, session.id ?? NaN)) ?? session;
    return work({ ...session, binFilePath });
  });
}

const heldNames = new Map<string, string>();
const keyOf = (dataType: MotionDataType, collarId: number) => `${dataType} ${collarId}`;

/** The files that device reads are appending to. Nothing else may change them or their rows. */
export const heldFiles = {
  hold: (dataType: MotionDataType, collarId: number, name: string) => heldNames.set(keyOf(dataType, collarId), name),
  release: (dataType: MotionDataType, collarId: number) => heldNames.delete(keyOf(dataType, collarId)),
  nameOf: (dataType: MotionDataType, collarId: number) => heldNames.get(keyOf(dataType, collarId)),
  has: (name: string) => [...heldNames.values()].includes(name),
};
