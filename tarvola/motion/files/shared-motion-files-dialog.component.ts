/*
 * Shows the shared motion files in a table from which they can be downloaded. List, loading state
 * and sync state belong to `MotionFileService`, which outlives the dialog, so a download goes on
 * when the dialog is closed. When a download ends, the service loads the list again, and the row's
 * status and button follow from the new data.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import type { SharedMotionFileDto } from '#common/records/motion/motion-file';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { Translator } from '#web/shared/format/translator';
import type { DatatableColumn } from '#web/table/config/datatable-column';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { MotionFileService } from './motion-file.service';

/** More than any time in milliseconds, so that downloaded files sort after all others. */
const downloadedRank = 1e15;

const columns: DatatableColumn<SharedMotionFileDto>[] = [
  { columnId: 1, fieldName: 'collarId', headerName: 'Collar ID', compactModeSize: 7 },
  { columnId: 2, fieldName: 'dataType', headerName: 'Type', compactModeSize: 5 },
  {
    columnId: 4,
    fieldName: 'size',
    headerName: 'Size (Compressed)',
    translator: ({ size }) => (size ? MotionFileService.formatSize(size) : ''),
    // A file without a size has an empty cell and sorts as 0, since a missing value could not be
    // compared.
    sortValue: ({ size }) => size ?? 0,
    compactModeSize: 8,
  },
  {
    columnId: 5,
    fieldName: 'createdDateTime',
    headerName: 'Shared Date [UTC]',
    // A file shared ten and a half days ago has 79.5 of its 90 days left, which is shown as 80.
    translator: ({ createdDateTime: shared }) =>
      shared
        ? `${Translator.utcDateWithoutTime(shared)} (${MotionFileService.getRemainingDays(shared)} days left)`
        : '',
    sortValue: ({ createdDateTime }) => Translator.dateSortValue(createdDateTime),
  },
  {
    columnId: 6,
    fieldName: 'isLocal',
    headerName: 'Status',
    translator: ({ isLocal }) => (isLocal ? 'Downloaded' : 'Available'),
    // Subtracting the date puts the latest share first within each status when sorted ascending.
    // With date values 1000 and 2000, available files rank -1000 and -2000, while downloaded ones
    // stay near 1e15 and so come behind them.
    sortValue: ({ isLocal, createdDateTime }) =>
      (isLocal ? downloadedRank : 0) - Translator.dateSortValue(createdDateTime),
    compactModeSize: 8,
  },
];

@Component({
  selector: 'desktop-shared-motion-files-dialog',
  imports: [CardComponent, DatatableComponent],
  template: `
    <quillmark-card title="Shared Motion Files" displayClose (closed)="close()">
      <div body class="files">
        <table-datatable
          [datatableConfig]="config"
          [data]="fileService.sharepointFiles()"
          [isLoading]="fileService.sharepointFiles.isLoading()"
        />
      </div>
    </quillmark-card>
  `,
  styles: '.files { height: 55vh; min-height: 320px }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SharedMotionFilesDialogComponent extends DialogContent {
  protected readonly fileService = inject(MotionFileService);

  protected readonly config: DatatableConfig<SharedMotionFileDto> = {
    uniqueId: 'customer_shared_motion_files_table',
    columns,
    hideHeader: true,
    disableEditColumns: true,
    disablePagination: true,
    compact: true,
    sort: { internal: true, initial: { column: 'isLocal', direction: 'asc' } },
    noDataText: 'No shared motion files available.',
    rowActions: [
      {
        label: 'Download',
        matIcon: 'cloud_download',
        onClick: ({ name }) => this.fileService.sharepointDownload(name),
        // `isSyncing` is shared by all rows, so one running download disables the button on each
        // of them. Reading it inside the function gives the state at the time of the call, not the
        // one at creation.
        doDisable: ({ isLocal }) => Boolean(isLocal) || this.fileService.isSyncing(),
        disabledHoverText: ({ isLocal }) => (isLocal ? 'Already downloaded locally' : 'Download in progress'),
      },
    ],
  };
}
