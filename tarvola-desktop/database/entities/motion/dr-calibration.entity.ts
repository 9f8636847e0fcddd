/*
 * Maps a calibration record to one table row and back, with the larger results held as JSON text
 * in columns of their own. The constructor serves inserts and updates alike, so whether it sets a
 * field to null or leaves it undefined decides what an update clears or keeps. `toDto` expects
 * both sessions to be joined in, and it reads the refinement steps and the number of data rows
 * with its own queries. The optimisation result is converted once more each way, because JSON
 * cannot hold its typed arrays as they are.
 */
import type { DrCalibrationDto, OptimizeDto, OptimizeSummary } from '#common/records/motion/calibration';
import { ConvertUtil } from '#desktop/support/convert.util';
import { TimeUtil } from '#desktop/support/time.util';
import { SelectBaseQuery } from '../../queries/select/select-base.query';
import { BelongsTo, Column, Table } from '../../schema/decorators';
import { fromJson, toJson } from '../json-column';
import { DrDataEntity } from './dr-data.entity';
import { DrRefineStepEntity } from './dr-refine-step.entity';
import { MotionSessionEntity } from './motion-session.entity';
import { refineProgress } from './refine-keys';

/** A calibration to store. `locals: null` clears the stored local results; leaving them out keeps them. */
export type CalibrationInput = Partial<Omit<DrCalibrationDto, 'locals'>> & {
  locals?: DrCalibrationDto['locals'] | null;
};

/**
 * The number series that change between typed arrays and lists. `fromStoredOptimize` names them
 * one by one, so a new series has to be added there as well.
 */
const SERIES = ['costs', 'velocitors', 'gpsDistances', 'pathDistances'] as const;

/** JSON has no NaN: it is written as null. */
type StoredOptimize = OptimizeSummary & Partial<Record<(typeof SERIES)[number], (number | null)[]>>;

/** The calibration of a pair of motion sessions against the collar's fixes. */
@Table('dr_calibration_entity')
export class DrCalibrationEntity {
  @Column('integer', { generated: true }) id!: number;
  @Column('integer') collarId!: number;
  @Column('integer') accSessionId!: number;
  @Column('integer') magSessionId!: number;
  @Column('text') creationDate?: string;
  @Column('text') startDate!: string;
  @Column('text') endDate!: string;
  @Column('integer') numberOfPositions!: number;
  /** Part of the table, but never set. */
  @Column('integer') skipPercent?: number;
  @Column('text') fixTimesJson?: string;
  @Column('text') configJson?: string;
  @Column('text') sampleJson?: string;
  @Column('text') attitudeJson?: string;
  @Column('text') localsJson?: string | null;
  @Column('text') optimizeJson?: string;
  @Column('real') cost?: number;
  @Column('real') cost2?: number | null;
  @Column('text') correctionConfigJson?: string | null;
  @BelongsTo(() => MotionSessionEntity, 'accSessionId') accSession!: MotionSessionEntity;
  @BelongsTo(() => MotionSessionEntity, 'magSessionId') magSession!: MotionSessionEntity;

  /** As an update, the row clears the correction that the record lacks and keeps the other results. */
  constructor(dto: CalibrationInput) {
    const { id, collarId, startDate, endDate, numberOfPositions, accSession, magSession } = dto;
    Object.assign(this, { id, collarId, startDate, endDate, numberOfPositions });
    // The row holds just the ids of the sessions. If a partial record lacks them, the ids stay
    // undefined.
    Object.assign(this, { accSessionId: accSession?.id, magSessionId: magSession?.id });
    this.creationDate = dto.creationDate ?? TimeUtil.nowString();
    this.cost = dto.cost;
    // Null is written by an update while undefined is skipped. A missing `cost2` is therefore
    // cleared, but a missing `cost` keeps its stored value.
    this.cost2 = dto.cost2 ?? null;
    this.correctionConfigJson = toJson(dto.correctionConfig) ?? null;
    this.fixTimesJson = toJson(dto.fixTimes);
    this.configJson = toJson(dto.config);
    this.sampleJson = toJson(dto.sample);
    this.attitudeJson = toJson(dto.attitude);
    // `toJson` hands on null as null and undefined as undefined, which carries the choice between
    // clearing and keeping through to the column.
    this.localsJson = toJson(dto.locals);
    this.optimizeJson = toJson(dto.optimize && toStoredOptimize(dto.optimize));
  }

  static fromDto(dto: CalibrationInput): DrCalibrationEntity {
    return new DrCalibrationEntity(dto);
  }

  static fromDtos(dtos: readonly CalibrationInput[]): DrCalibrationEntity[] {
    return dtos.map(DrCalibrationEntity.fromDto);
  }

  /**
   * `toDto` calls methods on both sessions, so it would fail on a row that was read without these
   * joins.
   */
  static joinColumns() {
    return ['accSession', 'magSession', 'accSession.bin', 'magSession.bin'];
  }

  static isSqliteOnly() {
    return true;
  }

  /** The summary leaves out the motion library's large results. */
  async toDto(summary = false): Promise<DrCalibrationDto> {
    const own = [['calibrationId', [this.id]]] as const;
    // The id settles the order of steps with the same timestamp, so they come back alike on every
    // read.
    const steps = await SelectBaseQuery.keyValuesMany(DrRefineStepEntity, own, { orderBy: ['timestamp', 'id'] });
    const refineSteps = steps.map((step) => step.toDto());
    // Parsed for a summary too, which still needs the angle, the cost and the two distances from
    // it.
    const optimize = fromJson<StoredOptimize>(this.optimizeJson);
    // For a summary the text is not even parsed, which saves the work on the large results.
    const detail = <Value>(json?: string | null) => (summary ? undefined : fromJson<Value>(json));
    return ConvertUtil.deleteEmpty({
      id: this.id,
      creationDate: this.creationDate,
      collarId: this.collarId,
      startDate: this.startDate,
      endDate: this.endDate,
      accSession: this.accSession.toDto(),
      magSession: this.magSession.toDto(),
      numberOfPositions: this.numberOfPositions,
      cost: this.cost,
      cost2: this.cost2,
      dataCount: await SelectBaseQuery.keyValuesCount(DrDataEntity, own),
      refineSteps,
      refineProgress: refineProgress(refineSteps),
      fixTimes: detail<string[]>(this.fixTimesJson),
      config: detail<NonNullable<DrCalibrationDto['config']>>(this.configJson),
      sample: detail<NonNullable<DrCalibrationDto['sample']>>(this.sampleJson),
      attitude: detail<NonNullable<DrCalibrationDto['attitude']>>(this.attitudeJson),
      locals: detail<NonNullable<DrCalibrationDto['locals']>>(this.localsJson),
      correctionConfig: detail<NonNullable<DrCalibrationDto['correctionConfig']>>(this.correctionConfigJson),
      optimize: optimize && (summary ? toOptimizeSummary(optimize) : fromStoredOptimize(optimize)),
    });
  }
}

/**
 * `JSON.stringify` would write a typed array as an object keyed by position, so each series is
 * made a plain list first. `Object.values` handles typed arrays and such objects alike: `{0: 1.5,
 * 1: NaN}` becomes `[1.5, NaN]`, which JSON then stores as `[1.5,null]`.
 */
function toStoredOptimize(optimize: OptimizeDto): object {
  // A series that has been through JSON before arrives as a record keyed 0, 1, 2 …
  const lists = SERIES.map((name) => [name, optimize[name] && Object.values(optimize[name])]);
  // The lists come last so that they replace the typed arrays of the same name. A missing series
  // stays undefined, and JSON drops it.
  return { ...optimize, ...Object.fromEntries(lists) };
}

function fromStoredOptimize({ costs, velocitors, gpsDistances, pathDistances, ...rest }: StoredOptimize): OptimizeDto {
  // Without this step a typed array would turn null into 0, which looks like a real result. A
  // stored `[1.5,null]` has to become 1.5 and NaN again.
  const orNaN = (value: number | null) => value ?? NaN;
  // The first two series return in double precision and the two distance series in single.
  return ConvertUtil.deleteEmpty({
    ...rest,
    costs: costs && Float64Array.from(costs, orNaN),
    velocitors: velocitors && Float64Array.from(velocitors, orNaN),
    gpsDistances: gpsDistances && Float32Array.from(gpsDistances, orNaN),
    pathDistances: pathDistances && Float32Array.from(pathDistances, orNaN),
  });
}

/**
 * Picking the fields by name keeps the series out, even when the argument carries them.
 */
export function toOptimizeSummary({ angle, cost, gpsDistance, pathDistance }: OptimizeSummary): OptimizeSummary {
  return { angle, cost, gpsDistance, pathDistance };
}
