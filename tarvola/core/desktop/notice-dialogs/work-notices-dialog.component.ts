import { ChangeDetectionStrategy, Component } from '@angular/core';
import type { WorkNoticeDto } from '#common/records/desktop';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';

/** Tells the user what the cloud has not taken over as it was entered. */
@Component({
  selector: 'desktop-work-notices-dialog',
  imports: [CardComponent, DialogActionsComponent],
  template: `
    <quillmark-card title="Not taken over by Tarvola Web" displayClose (closed)="close()">
      <div body class="stack">
        @for (notice of data; track notice) {
          <section>
            <strong>{{ notice.title }}</strong>
            <p>{{ notice.text }}</p>
          </section>
        }
      </div>
      <quillmark-dialog-actions footer hideCancel focusConfirm confirmText="Ok" (confirmed)="close()" />
    </quillmark-card>
  `,
  styles: `
    p {
      margin: 0;
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class WorkNoticesDialogComponent extends DialogContent<readonly WorkNoticeDto[]> {}
