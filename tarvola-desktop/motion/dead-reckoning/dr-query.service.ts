import type { FixDto } from '#common/records/events/position';
import type { MotionDataType } from '#common/records/enumerations/motion';
import type { DrCalibrationDto, DrRefineStepDto } from '#common/records/motion/calibration';
import type { DrSessionDto } from '#common/records/motion/dead-reckoning';
import type { DrSegmentDto } from '#common/records/motion/segment';
import { type CalibrationInput, DrCalibrationEntity } from '#desktop/database/entities/motion/dr-calibration.entity';
import { DrDataEntity } from '#desktop/database/entities/motion/dr-data.entity';
import { DrRefineStepEntity } from '#desktop/database/entities/motion/dr-refine-step.entity';
import { MotionBinEntity } from '#desktop/database/entities/motion/motion-bin.entity';
import { MotionSessionEntity } from '#desktop/database/entities/motion/motion-session.entity';
import { LibService } from '#desktop/database/lib.service';
import { DeleteQuery } from '#desktop/database/queries/delete.query';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { SortUtil } from '#desktop/support/sort.util';
import type { StoredCalibration } from '../library/calibration/calibration-result';

/** A calibration in its full form, with the results in the motion library's own types. */
export type Calibration = DrCalibrationDto & StoredCalibration;

type SessionPair = Pick<DrSessionDto, 'collarId' | 'accSession' | 'magSession'>;
export type Span = Pick<DrSessionDto, 'startDate' | 'endDate'>;
type NewCalibration = SessionPair & Span & Pick<DrCalibrationDto, 'numberOfPositions' | 'fixTimes'>;

const SENSORS = ['accSession', 'magSession'] as const;

const madeFrom = (sessionIds: readonly number[]) =>
  [
    ['accSessionId', sessionIds],
    ['magSessionId', sessionIds],
  ] as const;

export const hasSameSpan = (a: Span, b: Span) => a.startDate === b.startDate && a.endDate === b.endDate;

/** The results of a calibration are JSON that only the motion library writes; the record type leaves them open. */
export function withLibraryTypes(dto: DrCalibrationDto): Calibration {
  return dto as Calibration;
}

/** The longest other session with all that the collar's sensor recorded in that time, which may be part of more. */
async function copyOf(span: DrCalibrationEntity, dataType: MotionDataType, excludedIds: readonly number[]) {
  const bins = await SelectQuery.byKey(MotionBinEntity, ['collarId', span.collarId], ['dataType', dataType]);
  const sessions = await SelectQuery.byKey(MotionSessionEntity, ['binName', bins.map(({ name }) => name)]);
  return sessions
    .filter(
      ({ id, startDate, endDate }) =>
        startDate <= span.startDate && endDate >= span.endDate && !excludedIds.includes(id),
    )
    .sort((first, second) => second.endDate.localeCompare(first.endDate))
    .at(0);
}

/** Keeps the calibrations with their refine steps and path segments. It checks nothing. */
export class DrQueryService {
  static transaction<Result>(work: () => Promise<Result>): Promise<Result> {
    return LibService.transaction(work, DrCalibrationEntity);
  }

  static async getCalibrationById(id: number): Promise<Calibration | undefined> {
    const row = await SelectQuery.oneById(DrCalibrationEntity, id);
    return row && withLibraryTypes(await row.toDto());
  }

  /** In the summary form. */
  static async getAllCalibrations(): Promise<DrCalibrationDto[]> {
    return Promise.all((await SelectQuery.all(DrCalibrationEntity)).map((row) => row.toDto(true)));
  }

  /** Stores those of one collar's calibrations that are not stored yet. */
  static async addCalibration(calibrations: NewCalibration[]): Promise<void> {
    if (calibrations.length === 0) return;
    const rows = await SelectQuery.byKey(DrCalibrationEntity, ['collarId', calibrations[0].collarId]);
    const isStored = (dto: NewCalibration) =>
      rows.some((row) => hasSameSpan(row, dto) && SENSORS.every((sensor) => hasSameSpan(row[sensor], dto[sensor])));
    await InsertQuery.do(DrCalibrationEntity.fromDtos(calibrations.filter((dto) => !isStored(dto))));
  }

  /**
   * Clears a correction that the record lacks, and keeps every other result that it lacks. The recordings stay as well:
   * a scan may have found them elsewhere since the record was read.
   */
  static updateCalibration(calibration: CalibrationInput): Promise<void> {
    const recordings = { accSession: undefined, magSession: undefined };
    return UpdateQuery.instanceById(DrCalibrationEntity.fromDto({ ...calibration, ...recordings }));
  }

  static addRefineStep(step: DrRefineStepDto): Promise<void> {
    return InsertQuery.do(DrRefineStepEntity.fromDto(step));
  }

  /** The calibration's path segments, earliest first. */
  static async getData(calibrationId: number): Promise<DrSegmentDto[]> {
    const segments = await SelectQuery.dto.byKey(DrDataEntity, ['calibrationId', calibrationId]);
    return SortUtil.byDate(segments, ({ startPosition }) => startPosition.acquisitionTime);
  }

  static countData(calibrationIds: number[]): Promise<number> {
    return SelectQuery.count.byKey(DrDataEntity, ['calibrationId', calibrationIds]);
  }

  static addData(calibrationId: number, segments: DrSegmentDto[]): Promise<void> {
    return InsertQuery.do(DrDataEntity.fromDtos(segments, calibrationId));
  }

  static deleteData(calibrationId: number): Promise<void> {
    return DeleteQuery.byKey(DrDataEntity, ['calibrationId', calibrationId]);
  }

  /** The collar's valid fixes, both bounds included, earliest first. */
  static getPositions(collarId: number, startDate?: string, endDate?: string): Promise<FixDto[]> {
    return SelectQuery.event.positions(collarId, [startDate, endDate]);
  }

  /**
   * Gives the calibrations of these sessions to others that hold the same recordings. Answers the sessions without such
   * others, which the calibrations still need.
   */
  static async moveToCopies(sessionIds: readonly number[]): Promise<number[]> {
    const needed = new Set<number>();
    for (const calibration of await SelectQuery.eitherKey(DrCalibrationEntity, ...madeFrom(sessionIds))) {
      for (const [sensor, dataType] of [
        ['accSession', 'ACC'],
        ['magSession', 'MAG'],
      ] as const) {
        const { id } = calibration[sensor];
        if (!sessionIds.includes(id)) continue;
        const copy = await copyOf(calibration, dataType, sessionIds);
        if (copy) await UpdateQuery.byId(DrCalibrationEntity, { [`${sensor}Id`]: copy.id }, calibration.id);
        else needed.add(id);
      }
    }
    return [...needed];
  }

  /** Deletes what was made from these sessions, unless another session holds the same recording: it then belongs to that. */
  static async deleteBySessions(_collarId: number, sessionIds: readonly number[]): Promise<void> {
    if (sessionIds.length === 0) return;
    await DrQueryService.moveToCopies(sessionIds);
    await DrQueryService.deleteCalibrationIds(
      await SelectQuery.id.eitherKey(DrCalibrationEntity, ...madeFrom(sessionIds)),
    );
  }

  static async deleteByCollar(collarId: number): Promise<void> {
    await DrQueryService.deleteCalibrationIds(await SelectQuery.id.byKey(DrCalibrationEntity, ['collarId', collarId]));
  }

  static deleteAll(): Promise<void> {
    return DrQueryService.transaction(async () => {
      for (const table of [DrDataEntity, DrRefineStepEntity, DrCalibrationEntity]) await DeleteQuery.all(table);
    });
  }

  static deleteCalibrationIds(ids: readonly number[]): Promise<void> {
    return DrQueryService.transaction(async () => {
      await DeleteQuery.byKey(DrRefineStepEntity, ['calibrationId', ids]);
      await DeleteQuery.byKey(DrDataEntity, ['calibrationId', ids]);
      await DeleteQuery.byId(DrCalibrationEntity, ids);
    });
  }
}
