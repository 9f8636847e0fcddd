import { ChangeDetectionStrategy, Component, inject, input, Output } from '@angular/core';
import { AnswerOutput } from '../../dialog/answer-output';
import { DialogService } from '../../dialog/dialog.service';
import { ColorPickerWindowComponent } from './color-picker-window.component';

/** A swatch that opens the colour window. It shows a new colour once its host has taken it. */
@Component({
  selector: 'quillmark-color-picker',
  templateUrl: './color-picker.component.html',
  styleUrl: './color-picker.component.scss',
  host: { '(click)': 'openWindow($event)' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ColorPickerComponent {
  readonly initialColor = input<string | null>();

  @Output() readonly colorChanged = new AnswerOutput<string>();

  private readonly dialogService = inject(DialogService);

  protected openWindow(event: Event): void {
    // Swatches sit in rows that have a click action of their own.
    event.stopPropagation();
    this.dialogService.open(ColorPickerWindowComponent, {
      data: this.initialColor(),
      afterConfirm: (color) => this.colorChanged.emit(color),
    });
  }
}
