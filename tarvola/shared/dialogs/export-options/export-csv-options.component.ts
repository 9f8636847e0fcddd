/*
 * Asks for the CSV export options; the form, its initial values and the closing with a result are
 * all inherited from ExportOptionsDialog, and this class adds only a template and its imports.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { CardComponent } from '../../components/card/card.component';
import { DialogActionsComponent } from '../../components/dialog-actions/dialog-actions.component';
import { CsvFieldsComponent } from './csv-fields.component';
import { ExportOptionsDialog } from './export-options';

@Component({
  selector: 'quillmark-export-csv-options',
  imports: [CardComponent, CsvFieldsComponent, DialogActionsComponent],
  templateUrl: './export-csv-options.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ExportCsvOptionsComponent extends ExportOptionsDialog {}
