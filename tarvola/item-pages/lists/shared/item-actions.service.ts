/*
 * Builds the menu entries and header buttons that lists of items put into their table
 * configuration. The methods return plain config objects whose callbacks run later, when the table
 * decides whether to hide an entry for a row or when the user clicks. The callbacks keep no state:
 * they hand the row, or its id and role, to the airtime, share and item services, or send the
 * router to a group page. Role checks sit in the doHide callbacks, except for airtime, where the
 * airtime service decides from the row.
 */
import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import type { MemberTarget } from '#common/channel/item-help-generic';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { ItemDto } from '#common/records/items/item';
import { AirtimeService } from '#web/items/airtime/airtime.service';
import { ItemService } from '#web/items/item/item.service';
import { ShareService } from '#web/items/shares/share.service';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import type { DatatableHeaderIconButton, DatatableRowAction } from '#web/table/config/datatable-config';

export type ItemAction = DatatableRowAction<AnyItemDto>;

/**
 * Passed directly as doHide, so true hides the entry. Any role other than READER, even a missing
 * one, leaves it visible.
 */
export const isReader = ({ role }: ItemDto) => role === 'READER';

/** The row actions and header buttons that several lists of items share. */
@Injectable({ providedIn: 'root' })
export class ItemActionsService {
  private readonly router = inject(Router);
  private readonly itemService = inject(ItemService);
  private readonly shareService = inject(ShareService);
  private readonly airtimeService = inject(AirtimeService);

  airtime(kind: 'collar' | 'trap'): ItemAction[] {
    // Both entries share this handler, which passes the kind and the row but not which of the two
    // was clicked.
    const onClick = (row: AnyItemDto) => this.airtimeService.openModalForSingle(kind, row);
    return [
      {
        label: 'Activate Airtime',
        svgIcon: 'android-wifi-bar',
        doHide: (row) => !this.airtimeService.canActivate(row),
        onClick,
      },
      {
        label: 'Deactivate Airtime',
        svgIcon: 'android-wifi-bar-off',
        doHide: (row) => !this.airtimeService.canDeactivate(row),
        onClick,
      },
    ];
  }

  share(kind: MemberTarget): ItemAction {
    return {
      label: 'Share',
      matIcon: 'share',
      doHide: isReader,
      onClick: ({ id, role }) => this.shareService.createModal(kind, id, role),
    };
  }

  editDevice(kind: 'collar' | 'trap'): ItemAction {
    return {
      label: 'Edit',
      matIcon: 'edit',
      doHide: isReader,
      onClick: (row) => this.itemService.editDevice(kind, row),
    };
  }

  changeOwner(kind: 'collar' | 'trap' | 'dropOff'): ItemAction {
    return {
      label: 'Change Owner',
      matIcon: 'person_add',
      // Stricter than isReader: every role but OWNER hides this entry.
      doHide: ({ role }) => role !== 'OWNER',
      onClick: ({ id }) => this.itemService.changeOwnerModal(kind, id),
    };
  }

  importDevices(kind: 'collar' | 'trap'): DatatableHeaderIconButton {
    // The kind is made plural by adding an s, so 'trap' gives the id 'import-traps' and the text
    // 'Import traps'.
    return {
      id: `import-${kind}s`,
      icon: 'add',
      hoverText: `Import ${kind}s`,
      inMobileDropdown: true,
      onClick: () => this.itemService.importDevice(kind),
    };
  }

  manageGroups(kind: MemberTarget): DatatableHeaderIconButton {
    return {
      id: 'manage-groups',
      icon: 'group',
      svgIcon: 'object-multi-group',
      hoverText: 'Manage groups',
      inMobileDropdown: true,
      onClick: () => void this.router.navigateByUrl(ItemTypeHelper.toRoute(`${kind}Group`)),
    };
  }
}
