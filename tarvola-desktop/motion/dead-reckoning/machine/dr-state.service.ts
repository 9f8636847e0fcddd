import { ErrorEnum } from '#common/error.enum';
import type { DrCalibrationDto, DrRefineStepDto } from '#common/records/motion/calibration';
import type { DrPositionDto, DrSessionDto, DrStatusDto } from '#common/records/motion/dead-reckoning';
import { Check } from '#desktop/database/checks/check';
import { type CalibrationInput, toOptimizeSummary } from '#desktop/database/entities/motion/dr-calibration.entity';
import { CatchUtil } from '#desktop/support/catch.util';
import { FileUtil } from '#desktop/support/file.util';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { SortUtil } from '#desktop/support/sort.util';
import type { CalibrationRecord } from '../../library/calibration/calibration-result';
import type { CalibrateSettings } from '../../library/config/calibrate.config';
import { DeadReckoningEndpoint } from '../../library/dead-reckoning.endpoint';
import { MotionFileUtil } from '../../store/files/motion-file.util';
import { reconcile } from '../../store/scan';
import { storeLock } from '../../store/store-access';
import { type Calibration, DrQueryService, withLibraryTypes } from '../dr-query.service';
import { trackOf } from '../paths';

/** What a calibration run starts from. Its settings are its own; the earlier results that it holds are reused. */
export type TrialRecord = CalibrationRecord & { collarId: number; config: CalibrateSettings };

function toSummary(calibration: Calibration): DrCalibrationDto {
  const summary: DrCalibrationDto = { ...calibration };
  const details = ['fixTimes', 'config', 'sample', 'attitude', 'locals', 'correctionConfig'] as const;
  for (const detail of details) delete summary[detail];
  if (summary.optimize) summary.optimize = toOptimizeSummary(summary.optimize);
  return summary;
}

/** The session that is being worked on, the calibration that the steps apply to, and the status that the pages see. */
export class DrStateService {
  static isDone = false;
  /** The calibrations that this run has recalibrated. */
  static readonly recalibratedIds = new Set<number>();

  private static readonly state: DrStatusDto = { stage: 'ready' };
  private static sorted: Calibration[] = [];
  private static readonly positionsById = new Map<number, DrPositionDto[]>();

  static status(): DrStatusDto {
    return DrStateService.state;
  }

  static isReady(): boolean {
    return DrStateService.state.stage === 'ready';
  }

  /** Starts a run. The calibrations are read again, because a page's counts may be older than the stored ones. */
  static async set(session: DrSessionDto): Promise<void> {
    DeadReckoningEndpoint.resetCancel();
    await DrStateService.load(session);
    const { state } = DrStateService;
    delete state.error;
    delete state.calibrationId;
    DrStateService.isDone = false;
    DrStateService.recalibratedIds.clear();
    await DrStateService.loadPositions();
  }

  /**
   * Passes a step's failure on, unless a file was missing. Where that can be found elsewhere, the step is due again: a
   * device read gives it another name, and so may the user.
   */
  static async findRecordings(failure: unknown): Promise<void> {
    if (DrStateService.hasRecordings()) throw failure;
    if (MotionFileUtil.access()) await storeLock.run(reconcile);
    await DrStateService.load(Check.found(DrStateService.state.session));
    Check.do(DrStateService.hasRecordings(), ErrorEnum.NO_RECORDING);
  }

  static shouldContinue(): boolean {
    return !DrStateService.isDone && !DeadReckoningEndpoint.isCanceling() && !DrStateService.state.error;
  }

  /** Tells the pages the status, without the large results of the calibrations. */
  static send(stage = DrStateService.state.stage): void {
    DrStateService.state.stage = stage;
    if (stage === 'ready') DeadReckoningEndpoint.resetCancel();
    const { session, ...status } = DrStateService.state;
    const reduced = session && { session: { ...session, calibrations: DrStateService.sorted.map(toSummary) } };
    Lib.provider.send('deadReckoning', 'onStatus', { ...status, ...reduced });
  }

  /** A cancelled run has no error, also when its step fails otherwise: a logout ends the workers under it. */
  static setError(failure: unknown): void {
    if (failure === ErrorEnum.CANCEL) return LogUtil.dr('Dead Reckoning work cancelled');
    const message = CatchUtil.errorMessage(failure) || ErrorEnum.NO_MESSAGE;
    LogUtil.dr(`Dead Reckoning work error: ${message}`);
    if (!DeadReckoningEndpoint.isCanceling()) DrStateService.state.error = message;
  }

  /** By start. */
  static calibrations(): readonly Calibration[] {
    return DrStateService.sorted;
  }

  static setId(id: number): void {
    DrStateService.state.calibrationId = id;
  }

  /** Makes each calibration current in turn, until the condition holds for one. */
  static find(condition: () => boolean): boolean {
    return DrStateService.sorted.some(({ id }) => {
      DrStateService.setId(id);
      return condition();
    });
  }

  static calibration(): Calibration {
    return Check.found(DrStateService.sorted.find(({ id }) => id === DrStateService.state.calibrationId));
  }

  static positions(): DrPositionDto[] {
    return Check.found(DrStateService.positionsById.get(DrStateService.calibration().id));
  }

  static refineSteps(): DrRefineStepDto[] {
    return DrStateService.calibration().refineSteps ?? [];
  }

  static first(): Calibration {
    return DrStateService.sorted[0];
  }

  static isFirst(): boolean {
    return DrStateService.calibration() === DrStateService.first();
  }

  /** Stores the update, if there is one, and reads the current calibration again. */
  static async updateCalibration(update?: CalibrationInput): Promise<void> {
    const current = DrStateService.calibration();
    if (update) await DrQueryService.updateCalibration({ ...current, ...update });
    const stored = Check.found(await DrQueryService.getCalibrationById(current.id));
    DrStateService.sorted[DrStateService.sorted.indexOf(current)] = stored;
  }

  /** Drops the current calibration's paths and their correction, which no longer fit it after the update. */
  static discardData(update?: CalibrationInput): Promise<void> {
    return DrQueryService.transaction(async () => {
      await DrQueryService.deleteData(DrStateService.calibration().id);
      await DrStateService.updateCalibration({ ...update, cost2: undefined, correctionConfig: undefined });
    });
  }

  static copyCalibration(): TrialRecord {
    const { collarId, accSession, magSession, config = {}, locals, attitude, sample } = DrStateService.calibration();
    return { collarId, accSession, magSession, config: structuredClone(config), locals, attitude, sample };
  }

  private static hasRecordings(): boolean {
    const files = DrStateService.sorted.flatMap(({ accSession, magSession }) => [accSession, magSession]);
    return files.every(({ binFilePath }) => FileUtil._exists(binFilePath));
  }

  private static async load(session: DrSessionDto): Promise<void> {
    const hydrate = async (dto: DrCalibrationDto) =>
      (await DrQueryService.getCalibrationById(dto.id)) ?? withLibraryTypes(dto);
    const calibrations = await Promise.all((session.calibrations ?? []).map(hydrate));
    DrStateService.sorted = SortUtil.byDate(calibrations, ({ startDate }) => startDate);
    DrStateService.state.session = { ...session, calibrations };
  }

  private static async loadPositions(): Promise<void> {
    const { positionsById, sorted } = DrStateService;
    positionsById.clear();
    Check.do(sorted.length > 0, `${ErrorEnum.NOT_FOUND}: the session has no calibrations`);
    for (const calibration of sorted) {
      const { id, numberOfPositions } = calibration;
      const { fixes } = await trackOf(calibration);
      const mismatch = `${ErrorEnum.UNEXPECTED_POSITION_COUNT} ${fixes.length}!=${numberOfPositions}`;
      Check.do(fixes.length >= numberOfPositions, mismatch);
      positionsById.set(id, fixes);
      if (calibration.fixTimes) continue;
      // An earlier version noted no fixes. What it left unfinished goes on with those that are there now.
      DrStateService.setId(id);
      const fixTimes = fixes.map(({ acquisitionTime }) => acquisitionTime);
      await DrStateService.discardData({ fixTimes, numberOfPositions: fixes.length });
    }
  }
}
