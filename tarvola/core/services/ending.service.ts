import { DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { defer, finalize, fromEvent, type Observable } from 'rxjs';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmationDialogComponent } from '#web/shared/dialogs/confirmation-dialog/confirmation-dialog.component';
import { RoadService } from '../bridge/road.service';

const unsentChanges = 'Changes are still being sent, and some would be lost.';
export const runningExport = 'An export is still running, and would be lost.';

/** Holds the reasons to ask the user before the pages end, in whichever way. */
@Injectable({ providedIn: 'root' })
export class EndingService {
  private readonly dialogService = inject(DialogService);
  private readonly reasons = new Set<{ loss: string; isGiven(): boolean }>();

  constructor() {
    this.add(unsentChanges, () => this.dialogService.isSaving());
    this.add('What was entered in a dialog would be lost.', () => this.dialogService.isFilledIn());
    // A phone loads its pages anew only after a logout, which has asked.
    if (inject(RoadService).isPhone) return;
    fromEvent(window, 'beforeunload')
      .pipe(takeUntilDestroyed())
      .subscribe((event) => this.losses().length > 0 && event.preventDefault());
  }

  /** `loss` is a sentence that tells the user what would be lost. Answers how to take the reason back. */
  add(loss: string, isGiven = () => true): () => void {
    const reason = { loss, isGiven };
    this.reasons.add(reason);
    return () => this.reasons.delete(reason);
  }

  /** Sends a request that the end of the pages would cut off, or that others are to follow. */
  during<Answer>(request: () => Observable<Answer>, loss = unsentChanges): Observable<Answer> {
    return defer(() => {
      const allowEnding = this.add(loss);
      return request().pipe(finalize(allowEnding));
    });
  }

  /** Calls `end` unless the user decides against it. The question is titled with what the user has chosen. */
  end(title: string, end: () => void): void {
    const losses = this.losses();
    if (losses.length === 0) return end();
    this.dialogService.openWide(ConfirmationDialogComponent, {
      data: { title, message: [...losses, 'Do you want to continue?'].join('\n') },
      afterConfirm: end,
    });
  }

  private losses(): string[] {
    const given = [...this.reasons].filter((reason) => reason.isGiven());
    return [...new Set(given.map(({ loss }) => loss))];
  }
}

/** Call it in an injection context, which has to live for as long as the reason can be given. */
export function askBeforeEnding(loss: string, isGiven: () => boolean): void {
  inject(DestroyRef).onDestroy(inject(EndingService).add(loss, isGiven));
}
