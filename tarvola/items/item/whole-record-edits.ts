import { inject } from '@angular/core';
import { type Observable, switchMap } from 'rxjs';
import { applyEdit, type Edit, isUnchanged } from '#common/records/edits';
import { Turns } from '#web/core/requests/turns';
import { EndingService } from '#web/core/services/ending.service';
import type { TrailingArguments } from '#web/rest/frame/api-base.service';
import { unsent } from '#web/rest/interceptors/unsent.interceptor';

/** How one record is read from the cloud, and written there as a whole. */
interface RecordRequests<Dto> {
  read: () => Observable<Dto>;
  write: (whole: Dto, ...options: TrailingArguments<'body'>) => Observable<Dto>;
}

/** Sends edits over REST, which knows only whole records. What an edit has not touched, others may have changed. */
export class WholeRecordEdits {
  private readonly ending = inject(EndingService);
  private readonly turns = new Turns();

  send<Dto extends object>(
    id: number | string,
    record: Dto,
    edit: Edit,
    { read, write }: RecordRequests<Dto>,
  ): Observable<Dto> {
    if (isUnchanged(edit)) return write(record, ...unsent);
    return this.turns.take(id, () =>
      this.ending.during(read).pipe(switchMap((current) => write(applyEdit(record, edit, current)))),
    );
  }
}
