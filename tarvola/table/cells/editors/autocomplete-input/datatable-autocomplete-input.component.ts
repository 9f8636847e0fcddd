/*
 * Extends the inline text editor with suggestions taken from the column's options. They are
 * filtered again whenever the draft or the options change, and the draft is trimmed on its way to
 * the base class, which emits it and closes the editor.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { MatAutocompleteModule } from '@angular/material/autocomplete';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { containing } from '#web/shared/format/containing';
import { EditableTextCell } from '../editable-text-cell';

@Component({
  selector: 'table-datatable-autocomplete-input',
  imports: [MatAutocompleteModule, MatIconModule, MatTooltipModule],
  templateUrl: '../editable-text-cell.html',
  styleUrls: ['../../shared/cell.scss', '../editable-text-cell.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableAutocompleteInputComponent extends EditableTextCell {
  readonly options = input<readonly string[]>();

  protected override readonly suggestions = computed(() => (this.options() ?? []).filter(containing(this.draft())));

  /** Waits until the panel has put a highlighted option into the draft. */
  protected override onEnter(): void {
    // The draft is read when the timer fires, not when Enter is pressed.
    setTimeout(() => this.submit());
  }

  /**
   * Typing " ab " emits "ab"; a draft of spaces emits an empty string.
   */
  protected override submit(): void {
    super.submit(this.draft().trim());
  }
}
