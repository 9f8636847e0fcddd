/*
 * Adapts the text filter control to the editor contract, adding the settings that only a text
 * filter has.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { InputFilterWithHeaderComponent } from '../../../filter-controls/input-filter-with-header/input-filter-with-header.component';
import { FilterEditor } from '../filter-editor';

@Component({
  selector: 'table-datatable-filter-input',
  imports: [InputFilterWithHeaderComponent],
  templateUrl: './datatable-filter-input.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableFilterInputComponent extends FilterEditor<unknown> {
  /**
   * Despite its name not a list of choices, but the function that converts typed text into the
   * value.
   */
  readonly options = input.required<(text: string) => unknown>();
  readonly placeholder = input('');
  readonly tooltip = input('');
}
