import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { MAT_SNACK_BAR_DATA, MatSnackBarRef } from '@angular/material/snack-bar';
import type { NoticeData } from './notice';

@Component({
  selector: 'quillmark-custom-snackbar',
  imports: [MatIconModule],
  templateUrl: './custom-snackbar.component.html',
  styleUrl: './custom-snackbar.component.scss',
  host: { '(click)': 'dismissUnlessSelecting()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomSnackbarComponent {
  protected readonly data = inject<NoticeData>(MAT_SNACK_BAR_DATA);
  private readonly handle = inject(MatSnackBarRef);

  /** Selecting a message in order to copy it ends in a click, which must not take the message away. */
  protected dismissUnlessSelecting(): void {
    if (!window.getSelection()?.toString()) {
      this.handle.dismiss();
    }
  }
}
