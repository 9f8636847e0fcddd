/*
 * Holds the form and the closing step for dialogs that ask how to export a table. Missing input
 * falls back to a comma, csv and a single file.
 */
import { inject } from '@angular/core';
import { NonNullableFormBuilder } from '@angular/forms';
import { DialogContent } from '../../dialog/dialog-content';

export interface DatatableExportOptions {
  csvSeparator: string;
  exportType: 'csv' | 'kml';
  isSingleFile: boolean;
}

export interface ExportOptionsData extends Partial<DatatableExportOptions> {
  hideMultipleFile?: boolean;
  hintText?: string;
  isLoading?: () => boolean;
}

/** What the two export dialogs share. The form's initial values are the ones that "Reset" restores. */
export abstract class ExportOptionsDialog extends DialogContent<ExportOptionsData | undefined, DatatableExportOptions> {
  /**
   * The data itself may be undefined, hence the optional chaining. Using ?? keeps an explicit
   * false for isSingleFile, which || would turn into true.
   */
  protected readonly form = inject(NonNullableFormBuilder).group<DatatableExportOptions>({
    csvSeparator: this.data?.csvSeparator ?? ',',
    exportType: this.data?.exportType ?? 'csv',
    isSingleFile: this.data?.isSingleFile ?? true,
  });

  protected export(): void {
    this.close(this.form.getRawValue());
  }
}
