/*
 * Opens a viewer dialog for the JSON value of a row. The value is passed on as it is, be it text,
 * an object, null or undefined, so the viewer has to cope with each of these.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ViewerJsonComponent } from '#web/shared/dialogs/viewer-json/viewer-json.component';

@Component({
  selector: 'table-datatable-json',
  templateUrl: './datatable-json.component.html',
  styleUrl: '../../shared/cell.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableJsonComponent {
  readonly json = input<string | object | null>();

  private readonly dialogService = inject(DialogService);

  protected view(): void {
    this.dialogService.open(ViewerJsonComponent, { data: { json: this.json() } });
  }
}
