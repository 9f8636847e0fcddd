import { inject } from '@angular/core';
import { type Observable, switchMap, tap } from 'rxjs';
import { applyEdit, type Edit, isUnchanged, saidBy, withEdit } from '#common/records/edits';
import { Turns } from '#web/core/requests/turns';
import { EndingService } from '#web/core/services/ending.service';
import type { TrailingArguments } from '#web/rest/frame/api-base.service';
import { unsent } from '#web/rest/interceptors/unsent.interceptor';
import { sortedJson } from '#web/shared/schedules/schedule-helper';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';

/** How one record is read from the cloud, and written there as a whole. */
interface RecordRequests<Dto> {
  read: () => Observable<Dto>;
  write: (whole: Dto, ...options: TrailingArguments<'body'>) => Observable<Dto>;
}

/** Sends edits over REST, which knows only whole records. What an edit has not touched, others may have changed. */
export class WholeRecordEdits {
  private readonly ending = inject(EndingService);
  private readonly snackbar = inject(SnackbarService);
  private readonly turns = new Turns();

  send<Dto extends object>(
    id: number | string,
    record: Dto,
    edit: Edit,
    { read, write }: RecordRequests<Dto>,
  ): Observable<Dto> {
    if (isUnchanged(edit)) return write(record, ...unsent);
    return this.turns.take(id, () =>
      this.ending.during(read).pipe(
        switchMap((current) => write(applyEdit(record, edit, current))),
        tap((answer) => this.tellLeftOut({ ...withEdit(record, edit), ...answer }, edit)),
      ),
    );
  }

  /** Of what a reader sends, the cloud takes only a part, without a word. */
  private tellLeftOut(stored: object, edit: Edit): void {
    const isTaken = sortedJson(saidBy(stored, edit)) === sortedJson(edit);
    if (!isTaken) this.snackbar.error('Tarvola Web has not taken over all of this.');
  }
}
