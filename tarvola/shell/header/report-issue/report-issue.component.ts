/*
 * A dialog form that turns a subject, a comment and optional images into one report request.
 * Submitting locks the dialog, then sends the values over the bridge, with each image read into
 * bytes, or over REST with the image files as they are. The first answer closes the dialog with
 * true, while a failure unlocks it. Separately, the connection state switches the whole form on
 * and off.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NonNullableFormBuilder, ReactiveFormsModule, Validators } from '@angular/forms';
import { MatButtonModule } from '@angular/material/button';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import { MatTooltipModule } from '@angular/material/tooltip';
import { catchError, firstValueFrom, merge, of, startWith, switchMap } from 'rxjs';
import type { IssueFileDto } from '#common/records/desktop';
import { RoadService } from '#web/core/bridge/road.service';
import { ReportIssues } from '#web/rest/user/account';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { ImageInputComponent } from '#web/shared/inputs/image-input/image-input.component';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';

/** Sends a problem report: through the shell, which can add its logs, or from a browser straight to the cloud. */
@Component({
  selector: 'quillmark-report-issue',
  imports: [
    CardComponent,
    ImageInputComponent,
    MatButtonModule,
    MatCheckboxModule,
    MatIconModule,
    MatInputModule,
    MatProgressSpinnerModule,
    MatTooltipModule,
    ReactiveFormsModule,
  ],
  templateUrl: './report-issue.component.html',
  styleUrl: './report-issue.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ReportIssueComponent extends DialogContent<{ applicationDescription: string }, true> {
  protected readonly road = inject(RoadService);
  private readonly reportIssues = inject(ReportIssues);
  private readonly snackbarService = inject(SnackbarService);

  /**
   * Both validators on the comment matter, because minLength accepts an empty value. "Broken" with
   * 6 characters is refused, "It broke" with 8 passes.
   */
  protected readonly form = inject(NonNullableFormBuilder).group({
    subject: ['', Validators.required],
    comment: ['', [Validators.required, Validators.minLength(8)]],
  });
  protected readonly includeLogs = signal(true);
  protected readonly images = signal<File[]>([]);
  protected readonly submitting = signal(false);

  /**
   * The null from startWith asks once at the start, and each switch event asks again, with
   * switchMap dropping an answer that is still due. catchError sits on the inner request, so one
   * failure does not end the outer stream. Without a bridge the value is simply true.
   */
  protected readonly isOnline = toSignal(
    merge(this.road.on('app', 'onSwitchToOffline'), this.road.on('app', 'onSwitchToOnline')).pipe(
      startWith(null),
      // A shell that cannot tell must not keep the user from trying.
      switchMap(() => this.road.bridge?.app.netIsOnline().pipe(catchError(() => of(true))) ?? of(true)),
    ),
    { initialValue: true },
  );

  protected readonly offlineHint = computed(() => (this.isOnline() ? '' : 'Need to be online to send a report.'));

  constructor() {
    super();
    // Only isOnline may trigger this effect, so the form calls run untracked. A disabled form is
    // never valid in Angular, which also makes onSubmit return early while offline.
    effect(() => {
      const isOnline = this.isOnline();
      untracked(() => (isOnline ? this.form.enable() : this.form.disable()));
    });
  }

  protected async onSubmit(): Promise<void> {
    if (!this.form.valid || this.submitting()) {
      return;
    }
    this.setSubmitting(true);
    try {
      await this.send();
      this.close(true);
    } catch {
      // The user has had a notice, and the form keeps its content for another try.
      this.setSubmitting(false);
    }
  }

  /**
   * The flag and disableClose change together, so that the dialog cannot be dismissed while a
   * report is under way.
   */
  private setSubmitting(submitting: boolean): void {
    this.submitting.set(submitting);
    this.dialogRef.disableClose = submitting;
  }

  /**
   * Attachments are read before the bridge is called, so an unreadable file rejects here with
   * nothing sent. firstValueFrom also rejects when the request completes without a value, which
   * onSubmit then treats as a failure.
   */
  private async send(): Promise<unknown> {
    const { subject, comment } = this.form.getRawValue();
    const { bridge } = this.road;
    return firstValueFrom<unknown>(
      bridge
        ? bridge.app.reportIssue(subject, comment, await this.readAttachments(), this.includeLogs())
        : this.reportIssues.reportIssue(comment, this.data.applicationDescription, subject, this.images()),
    );
  }

  /**
   * Promise.all keeps the order of the images and rejects as soon as one of them cannot be read.
   */
  private async readAttachments(): Promise<IssueFileDto[]> {
    try {
      return await Promise.all(
        this.images().map(async (file) => ({
          name: file.name,
          type: file.type,
          content: new Uint8Array(await file.arrayBuffer()),
        })),
      );
    } catch (error) {
      this.snackbarService.error('Failed to load attachment files.');
      // Rethrown so that send stops and onSubmit unlocks the form.
      throw error;
    }
  }
}
