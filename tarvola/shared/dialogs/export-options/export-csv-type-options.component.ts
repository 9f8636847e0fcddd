/*
 * Asks for the export options with the export type chosen by tab. The tab handler writes the type
 * into the inherited form, and the inherited export method returns it with the other options.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { MatTabsModule } from '@angular/material/tabs';
import { CardComponent } from '../../components/card/card.component';
import { DialogActionsComponent } from '../../components/dialog-actions/dialog-actions.component';
import { CsvFieldsComponent } from './csv-fields.component';
import { ExportOptionsDialog } from './export-options';

@Component({
  selector: 'quillmark-export-csv-options',
  imports: [CardComponent, CsvFieldsComponent, DialogActionsComponent, MatTabsModule],
  templateUrl: './export-csv-type-options.component.html',
  styleUrl: './export-csv-type-options.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ExportCsvTypeOptionsComponent extends ExportOptionsDialog {
  protected selectTab(index: number): void {
    // The first tab must stay the CSV one: index 0 gives csv and every other index gives kml.
    this.form.controls.exportType.setValue(index === 0 ? 'csv' : 'kml');
  }

  /** The export type follows the selected tab, which a reset leaves alone. */
  protected reset(): void {
    // Controls left out of the object go back to their initial values.
    this.form.reset({ exportType: this.form.controls.exportType.value });
  }
}
