/*
 * Offers the CSV separator and the single-file choice as fields for a larger form. The parent owns
 * both controls and passes them in, so an edit here changes the parent's form directly and no
 * output event is needed.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { MatSelectModule } from '@angular/material/select';

@Component({
  selector: 'quillmark-csv-fields',
  imports: [MatSelectModule, ReactiveFormsModule],
  templateUrl: './csv-fields.component.html',
  host: { class: 'stack' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CsvFieldsComponent {
  readonly separator = input.required<FormControl<string>>();
  readonly isSingleFile = input.required<FormControl<boolean>>();
  readonly hideMultipleFile = input(false, { transform: booleanAttribute });

  protected readonly separators = [
    { label: ',', value: ',' },
    { label: ';', value: ';' },
    { label: 'TAB', value: '\t' },
  ];
}
