/*
 * Turns a chosen Tessary X file into rules in the editor of one schedule type. The file is read as
 * trimmed lines, sent to the cloud for conversion and handed as a stream to
 * `ScheduleServices.loadSchedule`, which drops the answer if that schedule has changed in the
 * meantime. If the cloud objects to a default skip count, the user is asked and the request is
 * repeated with the consent. The different endings come together in one boolean, while the
 * snackbar tells the user the details.
 */
import { inject, Injectable, signal } from '@angular/core';
import { catchError, defer, filter, finalize, firstValueFrom, map, type Observable, of, switchMap, tap } from 'rxjs';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ConvertedScheduleDto } from '#common/records/schedules/schedule-template';
import { failureMessage } from '#web/core/requests/failure-message';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmationDialogComponent } from '#web/shared/dialogs/confirmation-dialog/confirmation-dialog.component';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { ScheduleTemplatesProviderService } from '../../command/schedule-templates-provider';
import { takeChosenFile } from '../../model/chosen-file';
import { scheduleTypeLabel } from '../../model/schedule-types';
import { ScheduleServices } from '../schedule-services';

/** Each type's files come under two endings. */
export const tessaryXFileExtensions: Partial<Record<ScheduleType, string>> = {
  GPS: '.qgsf,.duro',
  PROXIMITY: '.qgsf,.duro',
  VIRTUAL_FENCE: '.qgsf,.duro',
  VHF: '.qbsf,.dazi',
  COMMUNICATION: '.qcsf,.viru',
  CAMERA: '.qisf,.dave',
};

/**
 * Serves as the question to the user and as the text by which `convert` recognises the cloud's
 * refusal. A change of wording here would stop the question from being asked.
 */
export const defaultSkipCountNotSupportedMessage =
  'Default skip count is not supported in TARVOLA. Please confirm that default skip count will be transformed to skip count = 0.';

/** Loads a schedule file of Tessary X into an editor. The cloud does the conversion. */
@Injectable({ providedIn: 'root' })
export class TessaryXFileImportService {
  /**
   * Null where no provider is registered; the import then ends with a notice instead of an
   * injection error.
   */
  private readonly templates = inject(ScheduleTemplatesProviderService, { optional: true });
  private readonly schedules = inject(ScheduleServices);
  private readonly snackbar = inject(SnackbarService);
  private readonly dialogService = inject(DialogService);

  /**
   * True from the start of an accepted import until its stream ends in whatever way.
   */
  readonly loading = signal(false);

  isSupportedScheduleType(type: ScheduleType): boolean {
    return type in tessaryXFileExtensions;
  }

  /**
   * Undefined for types without an entry, such as `DUVRIN_GPS`.
   */
  getAcceptedFileExtension(type: ScheduleType): string | undefined {
    return tessaryXFileExtensions[type];
  }

  canLoad(type: ScheduleType, readonly = false): boolean {
    return this.isSupportedScheduleType(type) && !readonly;
  }

  /** Takes a file input's change event and tells whether rules were loaded. It shows its own notices. */
  async importScheduleFromEvent(event: Event, type: ScheduleType): Promise<boolean> {
    // The type is checked first, so the file input of an unsupported type is not touched.
    const file = this.isSupportedScheduleType(type) && takeChosenFile(event);
    if (!file) return false;
    const { templates } = this;
    if (!templates) return this.refuse('Tessary+X file import is not available.');

    const label = scheduleTypeLabel(type);
    // Reading starts on subscription, inside the stream, so a failed read reaches the `catchError`
    // below like a failed conversion.
    const schedule$ = defer(() => readLines(file)).pipe(
      switchMap((lines) => this.convert((isConfirmed) => templates.fromXmlString(type, lines, isConfirmed))),
    );
    this.loading.set(true);
    const outcome$ = this.schedules.loadSchedule(type, schedule$).pipe(
      tap((isLoaded) => {
        // Must come before the check for truth: undefined means a dropped answer and would
        // otherwise be reported as a file without rules.
        if (isLoaded === undefined) {
          this.snackbar.info(`${file.name} was not loaded: the ${label} schedule has changed meanwhile.`);
        } else if (isLoaded) {
          this.snackbar.success(`Loaded ${label} schedule from ${file.name}.`);
        } else {
          this.refuse(`Imported ${type === 'CAMERA' ? 'camera' : label} schedule does not contain any rules.`);
        }
      }),
      catchError((failure) =>
        of(this.refuse(`Unable to ${failure === unreadable ? 'read' : `load ${label} schedule from`} ${file.name}.`)),
      ),
      finalize(() => this.loading.set(false)),
    );
    // A declined question ends the stream without a value, and `firstValueFrom` would reject
    // without the default.
    return firstValueFrom(outcome$.pipe(map(Boolean)), { defaultValue: false });
  }

  /** Empty when the user does not want what the cloud would have to change. */
  private convert(request: (isConfirmed: boolean) => Observable<ConvertedScheduleDto>) {
    // The first request goes out without consent, so the cloud can object before anything is
    // changed.
    return request(false).pipe(
      catchError((failure: unknown) => {
        // Other failures go on to the caller's `catchError`, which turns them into a notice.
        if (!failureMessage(failure).includes(defaultSkipCountNotSupportedMessage)) throw failure;
        return this.confirmSkipCount().pipe(switchMap(() => request(true)));
      }),
      map((converted) => converted?.schedule),
    );
  }

  private confirmSkipCount(): Observable<unknown> {
    const question = this.dialogService.open(ConfirmationDialogComponent, {
      data: { title: 'Confirm Skip Count Transformation', message: defaultSkipCountNotSupportedMessage },
    });
    // A dismissed dialog passes nothing on, so the second request is not sent. `finalize` also
    // closes the dialog when the import is dropped while the question is still open.
    return question.afterClosed().pipe(
      filter(Boolean),
      finalize(() => question.close()),
    );
  }

  /**
   * The literal return type lets callers report and give their result in one expression.
   */
  private refuse(message: string): false {
    this.snackbar.error(message);
    return false;
  }
}

/**
 * Compared by identity, to tell a file that could not be read from a conversion that failed.
 */
const unreadable = Symbol('unreadable');

async function readLines(file: File): Promise<string[]> {
  const text = await file.text().catch(() => Promise.reject(unreadable));
  const lines = text.split('\n');
  // Trimming also removes the carriage return that a Windows line ending leaves after the split.
  return lines.map((line) => line.trim()).filter(Boolean);
}
