/*
 * Makes the inline text editor usable as a plain field. Everything but the multiline switch comes
 * from the base class, so no suggestions are offered and the text is emitted untrimmed.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { MatAutocompleteModule } from '@angular/material/autocomplete';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { EditableTextCell } from '../editable-text-cell';

@Component({
  selector: 'table-datatable-input',
  imports: [MatAutocompleteModule, MatIconModule, MatTooltipModule],
  templateUrl: '../editable-text-cell.html',
  styleUrls: ['../../shared/cell.scss', '../editable-text-cell.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableInputComponent extends EditableTextCell {
  readonly multiline = input<boolean>();

  protected override isMultiline(): boolean {
    // An unset input counts as single-line.
    return !!this.multiline();
  }
}
