import { inject } from '@angular/core';
import { NonNullableFormBuilder } from '@angular/forms';
import { DialogContent } from '../../dialog/dialog-content';

export interface ExportOptions {
  csvSeparator: string;
  exportType: 'csv' | 'kml';
  isSingleFile: boolean;
}

export interface ExportOptionsData extends Partial<ExportOptions> {
  hideMultipleFile?: boolean;
  hintText?: string;
}

/** What the two export dialogs share. The form's initial values are the ones that "Reset" restores. */
export abstract class ExportOptionsDialog extends DialogContent<ExportOptionsData | undefined, ExportOptions> {
  protected readonly form = inject(NonNullableFormBuilder).group<ExportOptions>({
    csvSeparator: this.data?.csvSeparator ?? ',',
    exportType: this.data?.exportType ?? 'csv',
    isSingleFile: this.data?.isSingleFile ?? true,
  });

  protected export(): void {
    this.close(this.form.getRawValue());
  }
}
