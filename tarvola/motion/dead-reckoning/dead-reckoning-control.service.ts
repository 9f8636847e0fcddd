/*
 * Keeps the last known status of the job in a signal and wraps the shell's dead-reckoning channels
 * for the pages. Each status, whether pushed by the shell or asked for at the start, goes through
 * take(), which also writes the fresh calibrations into the session service's list. Pages
 * therefore see progress in both places without loading the list again. Nothing arrives until
 * subscribe() has been called.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { noop, type Observable } from 'rxjs';
import type { DrCalibrationDto } from '#common/records/motion/calibration';
import type {
  DrPathDto,
  DrPositionDto,
  DrResolution,
  DrSessionDto,
  DrStatusDto,
} from '#common/records/motion/dead-reckoning';
import type { SuccessResult } from '#common/records/result';
import { RoadService } from '#web/core/bridge/road.service';
import { runNow } from '#web/core/requests/run-now';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmationDialogComponent } from '#web/shared/dialogs/confirmation-dialog/confirmation-dialog.component';
import { DeadReckoningSessionService } from './dead-reckoning-session.service';

/** Mirrors the shell's one dead-reckoning job, and passes the pages' requests on to it. */
@Injectable({ providedIn: 'root' })
export class DeadReckoningControlService {
  private readonly road = inject(RoadService);
  private readonly sessionService = inject(DeadReckoningSessionService);
  private readonly dialogService = inject(DialogService);

  /**
   * Starts as 'ready', so isWorking is false until the shell reports something else.
   */
  readonly status = signal<DrStatusDto>({ stage: 'ready' });
  readonly isWorking = computed(() => this.status().stage !== 'ready');

  /**
   * A getter, so that the shell is looked up at each call and not when the service is created.
   */
  private get channels() {
    return this.road.shell.deadReckoning;
  }

  /** Catches up with a job that is running already, and follows the shell from then on. */
  subscribe(): void {
    // Listening comes before asking. In the reverse order, a change between the answer and the
    // start of listening would be missed.
    this.road.on('deadReckoning', 'onStatus').subscribe(([status]) => this.take(status));
    this.channels.status().subscribe({ next: (status) => this.take(status), error: noop });
  }

  /** Ends when the job has ended; fails only when it could not start. */
  work(session: DrSessionDto): Observable<void> {
    return runNow(this.channels.work(session));
  }

  /**
   * Leaves status alone: the job counts as working until the shell reports 'ready'.
   */
  cancelWork(): void {
    runNow(this.channels.cancel());
  }

  add(session: DrSessionDto, useDeployment: boolean): Observable<SuccessResult> {
    return this.channels.add(session, useDeployment);
  }

  clear(session: DrSessionDto): void {
    this.dialogService.open(ConfirmationDialogComponent, {
      data: {
        title: 'Clear Calibrations',
        message: 'Are you sure you want to delete all calibrations and generated results for this session?',
      },
      // Nothing is deleted before the user confirms. The list is loaded again only after the
      // deletion succeeded, because the merge in take() can replace calibrations but cannot remove
      // them.
      afterConfirm: () =>
        this.channels.delete(session).subscribe({ next: () => this.sessionService.load(), error: noop }),
    });
  }

  getPaths(calibrationId: number, positions: DrPositionDto[]): Observable<DrPathDto[]> {
    return this.channels.getPaths(calibrationId, positions);
  }

  getCalibrationById(id: number): Observable<DrCalibrationDto | undefined> {
    return this.channels.getCalibrationById(id);
  }

  getData(
    session: DrSessionDto,
    pageIndex: number,
    resolution: DrResolution,
    segmentsPerPage: number,
  ): Observable<DrPathDto[] | undefined> {
    return this.channels.getData(session, pageIndex, resolution, segmentsPerPage);
  }

  getDataCount(session: DrSessionDto): Observable<number> {
    return this.channels.getDataCount(session);
  }

  private take(status: DrStatusDto): void {
    this.status.set(status);
    // Only the calibrations change with the job. Their session may have been listed anew since, with others.
    const changed = new Map(status.session?.calibrations.map((calibration) => [calibration.id, calibration]));
    // Merges by calibration id and leaves the rest of each row as it is. If a row has calibrations
    // 1 and 2 and the status brings only 2, then 1 stays and 2 is replaced. A status without a
    // session gives an empty map, so every calibration is kept.
    this.sessionService.tableData.update((rows) =>
      rows.map((row) => ({ ...row, calibrations: row.calibrations.map((it) => changed.get(it.id) ?? it) })),
    );
  }
}
