/*
 * Takes the requests about dead reckoning, checks them and passes them on to the query,
 * calibration, path and export code. Adding, working, generating and exporting share one
 * module-wide flag, so a second such job is refused, not queued. Reading paths, counts and status
 * does not touch the flag and stays possible while a job runs.
 */
import { ErrorEnum } from '#common/error.enum';
import type { FixDto } from '#common/records/events/position';
import type { DrCalibrationDto } from '#common/records/motion/calibration';
import type {
  DrCsvExportRequest,
  DrPathDto,
  DrPositionDto,
  DrResolution,
  DrSessionDto,
  DrStatusDto,
} from '#common/records/motion/dead-reckoning';
import type { SuccessResult } from '#common/records/result';
import { RoleEnum } from '#common/records/role';
import { Check } from '#desktop/database/checks/check';
import { MotionCheck } from '#desktop/database/checks/motion.check';
import { CatchUtil } from '#desktop/support/catch.util';
import { FileUtil } from '#desktop/support/file.util';
import { Lib } from '#desktop/support/lib';
import { closeProgressAfter } from '#desktop/support/progress/close-after';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { writeExport } from '#desktop/support/progress/write-export';
import { TimeUtil } from '#desktop/support/time.util';
import { DeadReckoningEndpoint } from '../library/dead-reckoning.endpoint';
import { DrExportService } from './dr-export.service';
import { DrQueryService } from './dr-query.service';
import { DrGenerateService } from './machine/dr-generate.service';
import { DrStateService } from './machine/dr-state.service';
import { DrWorkService } from './machine/dr-work.service';
import { pathPage, storedPaths } from './paths';
import { checkFitWithStored, deleteCalibration, listSessions, MIN_POSITIONS } from './session-list';
import { splitPositionsByTime } from './split-positions';

/**
 * True from the start of a job until it has settled; only block writes it, and cancel reads it.
 */
let isBlocked = false;

/** Runs one job at a time. A request to cancel ends with the job that it was meant for. */
async function block<Result>(job: () => Promise<Result>): Promise<Result> {
  // This stands before the try on purpose: a refused request must not reach the finally block,
  // which would clear the flag of the job that is still running.
  Check.do(!isBlocked, ErrorEnum.DEAD_RECKONING_BLOCKED);
  isBlocked = true;
  try {
    // The await matters: with a bare return of the promise, the finally block would run as soon as
    // the job had started and let a second one in.
    return await job();
  } finally {
    isBlocked = false;
    DeadReckoningEndpoint.resetCancel();
  }
}

/** Serves the `deadReckoning` channels. */
export class DeadReckoningDao {
  /** With a thinned list of fixes, the paths show how they drift when the others are left out. */
  static async getPaths(calibrationId: number, positions?: DrPositionDto[]): Promise<DrPathDto[]> {
    Check.id(calibrationId);
    return storedPaths(Check.found(await DrQueryService.getCalibrationById(calibrationId)), positions ?? []);
  }

  @MotionCheck.access
  static async getCalibrationById(id: number): Promise<DrCalibrationDto | undefined> {
    Check.id(id);
    return DrQueryService.getCalibrationById(id);
  }

  @MotionCheck.access
  static get(): Promise<DrSessionDto[]> {
    return listSessions();
  }

  /**
   * Cuts the collar's fixes within the span into parts and stores one calibration for each part
   * that is not stored yet, so adding the same session again creates no duplicates.
   */
  @CatchUtil.success
  static add(session: DrSessionDto, useDeployment?: boolean): Promise<SuccessResult> {
    return block(async () => {
      const { collarId, accSession, magSession, deployment } = session;
      await Check.deadReckoning.collar(collarId);
      // The flag has no effect on a session without a deployment, whose own span is then used.
      const { startDate, endDate } = useDeployment && deployment ? TimeUtil.overlap(session, deployment) : session;
      const positions = await DrQueryService.getPositions(collarId, startDate, endDate);
      // The minimum is tested here on all fixes of the span together, before they are split, and
      // not on the single parts.
      Check.do(positions.length >= MIN_POSITIONS, ErrorEnum.NOT_ENOUGH_POSITIONS);
      // The fixes arrive earliest first, so the first and last of a part are its bounds. A
      // calibration therefore spans its own fixes and may be shorter than the requested session.
      // Each part must hold at least one fix.
      const calibrations = splitPositionsByTime(positions).map((part) => ({
        collarId,
        accSession,
        magSession,
        startDate: part[0].acquisitionTime,
        endDate: part[part.length - 1].acquisitionTime,
        numberOfPositions: part.length,
        fixTimes: part.map(({ acquisitionTime }) => acquisitionTime),
      }));
      // Has to come before the insert, so that a refusal leaves none of the new calibrations
      // behind.
      await checkFitWithStored(session, calibrations);
      await DrQueryService.addCalibration(calibrations);
      return { success: true };
    });
  }

  @CatchUtil.success
  static async delete(session: DrSessionDto): Promise<SuccessResult> {
    // The optional chaining passes a missing session or recording to the check as an undefined id,
    // where a plain access would throw a TypeError first.
    for (const id of [session?.collarId, session?.accSession?.id, session?.magSession?.id]) Check.id(id);
    await Check.deadReckoning.collar(session.collarId);
    await deleteCalibration(session);
    return { success: true };
  }

  static work(session: DrSessionDto): Promise<void> {
    return block(() => DrWorkService.do(session));
  }

  static generate(session: DrSessionDto): Promise<void> {
    return block(() => DrGenerateService.do(session));
  }

  static status(): DrStatusDto {
    return DrStateService.status();
  }

  static cancel(): void {
    // Without a running job the request is dropped, since block resets cancelling only when a job
    // ends.
    if (isBlocked) DrWorkService.cancel();
  }

  /**
   * Pages are counted in GPS fixes: page 2 with 5 fixes per page asks for 5 from index 10 on. A
   * negative page or a session without calibrations gives undefined.
   */
  static async getData(
    { calibrations }: Pick<DrSessionDto, 'calibrations'>,
    pageIndex: number,
    resolution: DrResolution,
    gpsFixesPerPage = 1,
  ): Promise<DrPathDto[] | undefined> {
    if (pageIndex < 0 || !calibrations?.length) return undefined;
    return pathPage(calibrations, pageIndex * gpsFixesPerPage, gpsFixesPerPage, resolution);
  }

  static getDataCount({ calibrations }: Pick<DrSessionDto, 'calibrations'>): Promise<number> {
    return DrQueryService.countData((calibrations ?? []).map(({ id }) => id));
  }

  @CatchUtil.success
  static csvExport(request: DrCsvExportRequest): Promise<SuccessResult> {
    // The job includes the save dialog, so other jobs are refused while the user is still choosing
    // a file.
    return block(async () => {
      Check.input(request?.session?.collarId, request?.columns);
      const { collarId } = request.session;
      await Check.role.own('collar', collarId, RoleEnum.READER);
      const path = await Lib.provider.selectSavePath(`DeadReckoning_Collar${collarId}-${TimeUtil.fileTimestamp()}.csv`);
      // No path means that nothing was chosen, which counts as a cancelled export. A file that
      // exists is refused, not overwritten.
      Check.do(path, ErrorEnum.CANCEL);
      Check.do(!FileUtil._exists(path), ErrorEnum.FILE_ALREADY_EXISTS);
      // The callback only sets a flag, which the export reads before and after it computes each
      // batch.
      ProgressWindowService.deadReckoningExport(() => (DrExportService.cancel = true));
      ProgressWindowService.progress(1);
      const onProgress = ProgressWindowService.whileOpen(ProgressWindowService.progress);
      await closeProgressAfter(writeExport(path, () => DrExportService.do(request, path, onProgress)));
      return { success: true };
    });
  }

  static getPositions(span: Pick<DrSessionDto, 'collarId' | 'startDate' | 'endDate'>): Promise<FixDto[]> {
    return DrQueryService.getPositions(span.collarId, span.startDate, span.endDate);
  }
}
