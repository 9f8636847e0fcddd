/*
 * Shows the table of drop-offs and lets the user attach them to collars or detach them. Both
 * actions open a dialog first, and its confirmation leads to `save`, which updates the drop-off
 * and then reads the collar again. Some cells and rules depend on the attached collar, which is
 * not part of the row and is looked up in the collar cache through `collarOf`.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { switchMap } from 'rxjs';
import type { Edit } from '#common/records/edits';
import type { CollarDto, DropOffDto } from '#common/records/items/device';
import { runNow } from '#web/core/requests/run-now';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { isAtLeastDeviceManager } from '#web/items/shares/role-tests';
import { itemColumns } from '#web/items/widgets/item-columns';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { Translator } from '#web/shared/format/translator';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { TickedItems } from '../multi-select/ticked-items';
import { isReader, ItemActionsService } from '../shared/item-actions.service';
import { ItemListComponent } from '../shared/item-list/item-list.component';
import { listConfig } from '../shared/list-config';
import { DropOffAttachDialogComponent } from './attach-dialog/drop-off-attach-dialog.component';
import { DropOffDetachDialogComponent } from './detach-dialog/drop-off-detach-dialog.component';
import { suitsDropOff } from './suits-drop-off';

/**
 * Types that are not listed here are shown as they come.
 */
const typeLabels = { INTERNAL: 'Internal', EXTERNAL: 'External' };
/** By the value of the collar's parameter. */
const radioFiringLabels: Record<string, string> = { 0: 'Disabled', 1: 'Enabled' };

@Component({
  selector: 'quillmark-drop-offs-page',
  imports: [ItemListComponent],
  templateUrl: './drop-offs-page.component.html',
  styles: ':host { display: block; height: 100%; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DropOffsPageComponent {
  private readonly dialogService = inject(DialogService);
  private readonly collars = inject(ItemEntityServices).collar;
  private readonly dropOffs = inject(ItemEntityServices).dropOff;

  /**
   * Has to stand above `datatableConfig`, which takes its header button from here.
   */
  protected readonly ticked = new TickedItems('dropOff');

  /**
   * A plain object and not a signal, as the set of columns is fixed. The callbacks look up collars
   * when they are called, so they see the current cache.
   */
  protected readonly datatableConfig: DatatableConfig<DropOffDto> = {
    ...listConfig,
    uniqueId: 'drop_offs_tarvola',
    title: 'Drop Offs',
    select: { multi: 'id' },
    columns: [
      { ...itemColumns.tickBox, columnId: 0 },
      { ...itemColumns.deviceId, columnId: 1, headerName: 'Drop Off ID' },
      {
        columnId: 4,
        fieldName: 'type',
        headerName: 'Drop Off Type',
        translator: ({ type }) => type && (typeLabels[type] ?? type),
      },
      { columnId: 5, fieldName: 'collarId', headerName: 'Collar', headerHoverText: 'Attached Collar' },
      { columnId: 6, fieldName: 'radioFiring', translator: (row) => this.radioFiringOf(row) },
      {
        columnId: 7,
        fieldName: 'releaseTimeMode',
        translator: (row) => Translator.releaseTimeMode(row.releaseTimeMode),
      },
      {
        columnId: 8,
        fieldName: 'releaseTime',
        // The test is for null and undefined only, so a release time of 0 is still formatted. The
        // mode is passed along because the text depends on it as well.
        translator: ({ releaseTime, releaseTimeMode }) =>
          releaseTime == null ? '' : Translator.releaseTimeToString(releaseTime, releaseTimeMode),
      },
      { ...itemColumns.role, columnId: 16, headerName: 'Drop Off Role', headerHoverText: 'Own Drop Off user role' },
      { ...itemColumns.users, columnId: 17 },
    ],
    rowActions: [
      {
        label: 'Attach',
        hoverText: 'Attach this drop off to a collar',
        matIcon: 'data_saver_on',
        // A drop-off sits on one collar at a time, so an attached one has to be detached before it
        // can be attached elsewhere.
        doHide: ({ role, collarId }) => !isAtLeastDeviceManager(role) || !!collarId,
        onClick: (row) => this.openAttachDropOffDialog(row),
      },
      {
        label: 'Detach',
        hoverText: 'Detach this drop off from its collar',
        matIcon: 'data_saver_off',
        // Detaching changes both sides of the link, so the user's role is tested for the drop-off
        // and for its collar. Without a known collar the second role is undefined.
        doHide: (row) => ![row.role, this.collarOf(row)?.role].every(isAtLeastDeviceManager),
        onClick: (row) => this.openDetachDropOffDialog(row),
      },
      {
        label: 'Manage Permission',
        matIcon: 'group',
        doHide: isReader,
        onClick: (row) => this.ticked.managePermission([row]),
      },
      inject(ItemActionsService).changeOwner('dropOff'),
    ],
    headerIconButtons: [this.ticked.multiManageButton],
  };

  /**
   * Undefined both for a drop-off without a collar and for a collar that is not in the cache, so
   * callers have to allow for either.
   */
  private collarOf({ collarId }: DropOffDto): CollarDto | undefined {
    return collarId ? this.collars.byId().get(collarId) : undefined;
  }

  /**
   * The value belongs to the collar, which has one field for each kind of drop-off. For the type
   * EXTERNAL the key becomes `externalDropOffRadioFiringParameterData`; other types, and a missing
   * one, read the internal field.
   */
  private radioFiringOf(row: DropOffDto): string | undefined {
    const side = row.type === 'EXTERNAL' ? 'external' : 'internal';
    const value = this.collarOf(row)?.[`${side}DropOffRadioFiringParameterData`];
    // The value is a text, so '0' passes the test and gives 'Disabled'. A value without a label,
    // such as '2', is shown unchanged, and a missing one gives undefined.
    return value && (radioFiringLabels[value] ?? value);
  }

  private openAttachDropOffDialog(row: DropOffDto): void {
    // Worked out when the dialog opens: the list holds the collars that suit this drop-off at that
    // moment and does not follow later changes of the cache.
    const ownerCollarsWithoutDropOff = this.collars.entities().filter((collar) => suitsDropOff(collar, row));
    this.dialogService.open(DropOffAttachDialogComponent, {
      data: { ownerCollarsWithoutDropOff, row },
      // Only the chosen id is taken from the dialog's result. It serves both as the edit and as
      // the collar to read again.
      afterConfirm: ({ collarId }) => this.save(row, { collarId }, collarId),
    });
  }

  private openDetachDropOffDialog(row: DropOffDto): void {
    const { collarId } = row;
    // Without a collar there is nothing to detach. The test also narrows the type to a number,
    // which `save` needs.
    if (!collarId) return;
    this.dialogService.open(DropOffDetachDialogComponent, {
      data: row,
      // The edit sets null, and the dialog's own result is not used. The former id is passed
      // separately, because the edit no longer tells which collar to refresh.
      afterConfirm: () => this.save(row, { collarId: null }, collarId),
    });
  }

  /** The collar's side of the link changes with it, so the collar is read again. */
  private save(dropOff: DropOffDto, edit: Edit, collarId: number): void {
    // `switchMap` starts the refresh only after the update has answered, so the collar is read
    // with the change already made. If the update fails, there is no refresh.
    runNow(this.dropOffs.update(dropOff, edit).pipe(switchMap(() => this.collars.refresh(collarId))));
  }
}
