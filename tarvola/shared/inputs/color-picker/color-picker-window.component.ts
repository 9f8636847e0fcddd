import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { MatInputModule } from '@angular/material/input';
import { defaultColors } from '../../colors/default-colors';
import { DialogContent } from '../../dialog/dialog-content';

const hexCode = /^#([\da-f]{3}|[\da-f]{6})$/i;

/** Chooses a colour from the palette or by its code. The dialog's data is the colour to start from. */
@Component({
  selector: 'quillmark-color-picker-window',
  imports: [MatInputModule],
  templateUrl: './color-picker-window.component.html',
  styleUrl: './color-picker-window.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ColorPickerWindowComponent extends DialogContent<string | null | undefined, string> {
  protected readonly palette = defaultColors;
  protected readonly color = signal(this.data ?? undefined);

  protected acceptIfValid(text: string): void {
    if (hexCode.test(text)) {
      this.color.set(text);
    }
  }

  protected confirm(event: Event): void {
    // The focus returns to the swatch, which the same key press would otherwise activate again.
    event.preventDefault();
    this.close(this.color());
  }
}
