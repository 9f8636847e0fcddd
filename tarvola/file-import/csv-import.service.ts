/*
 * Lets the user pick event files, reads them and opens the import dialog with the result. A call
 * to do only sets up a file chooser and returns; the rest runs when the chooser reports a change.
 * Reading may stop to ask for a date format, through a callback that opens a second dialog.
 * Failures while reading end in an error notice, and the import dialog then does not open.
 */
import { inject, Injectable } from '@angular/core';
import { EventType } from '#common/records/enumerations/event';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { DesktopService } from '#web/core/desktop/desktop.service';
import { failureMessage } from '#web/core/requests/failure-message';
import type { EventColumn } from '#web/items/events/columns/event-column';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import type { DateFormat } from './adjust-events';
import { CsvImportDialogComponent } from './csv-import-dialog/csv-import-dialog.component';
import { DateFormatDialogComponent } from './date-format-dialog/date-format-dialog.component';
import { readEventFiles, type ReadingOptions } from './read-event-files';

/**
 * In bytes, 50 MiB; larger files are still read, after a notice.
 */
const largeFileSize = 50 * 1024 ** 2;

export interface ImportOptions {
  /** By default, when there are columns to read it with. */
  allowCsv?: boolean;
  /** By default, for positions. */
  allowKpf?: boolean;
  deviceIdFallback?: number;
}

/** Imports events from files that the user picks. Nothing is stored before all of them have been read. */
@Injectable({ providedIn: 'root' })
export class CsvImportService {
  private readonly dialogService = inject(DialogService);
  private readonly snackbar = inject(SnackbarService);
  private readonly desktopService = inject(DesktopService);
  private readonly provider = inject(DesktopFrontendProviderService);

  do(target: EventType, columns: readonly EventColumn[] = [], options: ImportOptions = {}): void {
    // Called with a target alone, this offers CSV for no type, as there are no columns, and KPF
    // for positions only.
    const { allowCsv = columns.length > 0, allowKpf = target === 'Position', deviceIdFallback } = options;
    const kinds = (['CSV', 'KPF'] as const).filter((kind) => (kind === 'CSV' ? allowCsv : allowKpf));

    const chooser = document.createElement('input');
    chooser.type = 'file';
    chooser.multiple = true;
    // The chooser's filter is only a suggestion to the user, so the kinds are also handed to the
    // reader.
    chooser.accept = kinds.map((kind) => `.${kind.toLowerCase()}`).join();
    chooser.addEventListener('change', () => {
      // Read when files are picked, so the import sees the collars of that moment, not those from
      // when the chooser was opened.
      const collars = this.provider.collarEntities();
      const reading = { target, columns, kinds, collars, deviceIdFallback, askDateFormat: () => this.askDateFormat() };
      void this.importFiles([...(chooser.files ?? [])], reading);
    });
    chooser.click();
  }

  private async importFiles(files: readonly File[], reading: ReadingOptions): Promise<void> {
    if (files.length === 0) return;
    const { target, collars } = reading;
    if (files.some(({ size }) => size > largeFileSize))
      this.snackbar.info('A large file can take some minutes to import.');
    try {
      const dtos = await readEventFiles(files, reading);
      const data = { target, dtos, knownCollars: collars, isOffline: this.desktopService.isShellOffline() };
      this.dialogService.open(CsvImportDialogComponent, { data, config: { width: '44rem' } });
    } catch (failure) {
      this.snackbar.error(`Failed to import ${target} file. Error: ${failureMessage(failure)}`);
    }
  }

  private askDateFormat(): Promise<DateFormat | undefined> {
    return new Promise((resolve) => {
      this.dialogService.open(DateFormatDialogComponent, {
        config: { autoFocus: '.first-choice' },
        afterConfirm: resolve,
        // Cancelling has to resolve too, or the reading would wait forever. The reader takes
        // undefined as no format chosen.
        afterCancel: () => resolve(undefined),
      });
    });
  }
}
