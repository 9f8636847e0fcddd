/*
 * Supplies column definitions whose text or cell component needs more than the row itself. The
 * text callbacks look names up by the row's id or format a row value with the user's preferences,
 * while the chip and colour cells also send the user's edits back through the item, group and
 * notification services. Service signals are read inside the callbacks rather than when a column
 * is built, so a column object can be made once and still show current data. Columns based on a
 * shared definition spread it first and then override single properties.
 */
import { inject, Injectable } from '@angular/core';
import type { MemberTarget } from '#common/channel/item-help-generic';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { RequestedShareDto } from '#common/records/items/share';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { GroupService } from '#web/items/groups/group.service';
import { ItemService } from '#web/items/item/item.service';
import { NotificationService } from '#web/items/notifications/notification.service';
import { UserService } from '#web/items/user/user.service';
import { type ItemColumn, itemColumns, listTexts } from '#web/items/widgets/item-columns';
import { Translator } from '#web/shared/format/translator';
import type { GroupUpdate } from '#web/table/cells/chips/group-membership';
import type { DatatableColumn } from '#web/table/config/datatable-column';

/** The shared columns that look beyond their row, or that change it. */
@Injectable({ providedIn: 'root' })
export class ItemColumnsService {
  private readonly itemEntityServices = inject(ItemEntityServices);
  private readonly itemService = inject(ItemService);
  private readonly groupService = inject(GroupService);
  private readonly notificationService = inject(NotificationService);
  /**
   * This is the signal itself, not its value. It has to be called where it is used, or later
   * changes of the preferences would be missed.
   */
  private readonly userPreferences = inject(UserService).userPreferences;

  readonly localLastReception: ItemColumn = {
    ...itemColumns.lastReception,
    fieldName: 'lastReception.lmt',
    headerName: 'Last Reception [LMT]',
    headerHoverText: 'Last Reception (Local mean time)',
    translator: (row) => Translator.lmtDate(row.lastReception, this.userPreferences()),
  };

  /**
   * The text does not come from the field named here: it is looked up by the row's id in the item
   * service. The column for the current collar does the same in the other direction.
   */
  readonly currentAnimal: ItemColumn = {
    fieldName: 'deployments',
    headerName: 'Animal',
    headerHoverText: 'Currently deployed animal',
    translator: ({ id }) => this.itemService.getCurrentAnimalNameOfCollarId(id),
  };

  readonly currentCollar: ItemColumn = {
    fieldName: 'deployments',
    headerName: 'Current Collar',
    translator: ({ id }) => this.itemService.getCurrentCollarNameOfAnimalId(id),
  };

  /**
   * The Field type ties the column to a string property of the row, so row[fieldName] is a valid
   * start colour. A picked colour is saved under the row's id.
   */
  color<Field extends string>(
    kind: 'collar' | 'animal',
    fieldName: Field,
  ): DatatableColumn<{ id: number } & Partial<Record<Field, string>>> {
    return {
      fieldName,
      headerName: 'Color',
      disableStandardSearch: true,
      component: {
        name: 'ColorPickerComponent',
        input: { initialColor: (row) => row[fieldName] },
        output: { colorChanged: (color, { id }) => this.itemService.updateColor(kind, color, id) },
      },
    };
  }

  groups(kind: MemberTarget): ItemColumn {
    // Keeps the literal type, so that 'collar' gives 'collarGroup' and can index the entity
    // services and be passed to save.
    const type = `${kind}Group` as const;
    const groups = this.itemEntityServices[type];
    // The group may have gained members since it was shown, so this one alone comes or goes.
    const updateGroup = (group: GroupUpdate, { id }: AnyItemDto) => {
      // The chip cell passes the group as it should become, and the row's id decides the edit. For
      // row 7, membersIds [3, 7] gives addedMembers [7], while [3] or no list at all gives
      // removedMembers [7]. This is why one handler can serve both updateGroup and deleteGroup.
      const edit = group.membersIds?.includes(id) ? { addedMembers: [id] } : { removedMembers: [id] };
      this.groupService.save(type, group, edit, group.removeAccess);
    };
    return {
      fieldName: 'id,name',
      headerName: 'Groups',
      headerHoverText: `Groups the ${kind} is in`,
      ...listTexts(({ id }) => this.itemService.getGroupNames(kind, id)),
      component: {
        name: 'GroupChipsCellComponent',
        input: {
          member: (row) => row,
          groupsWithMember: ({ id }) => this.itemService.groupMap[kind]().get(id),
          groups: () => groups.entities(),
        },
        output: { addGroup: (group) => groups.add(group), updateGroup, deleteGroup: updateGroup },
      },
    };
  }

  notifications(deviceWord: string): ItemColumn {
    const service = this.notificationService;
    return {
      fieldName: 'notifications',
      headerHoverText: `Emails and phones connected to the ${deviceWord}`,
      ...listTexts(({ notifications }) => (notifications ?? []).map((rule) => rule.notificationAddressValue)),
      component: {
        name: 'NotificationChipsCellComponent',
        input: {
          device: (row) => row,
          // May be undefined for a row without rules. The cell gets it unchanged, whereas the text
          // of the column falls back to an empty list.
          rules: (row) => row.notifications,
          addresses: () => service.addresses(),
          readonly: () => false,
        },
        output: {
          addRule: (rule) => service.addRule(rule),
          deleteRule: (rule) => service.deleteRule(rule),
          addAddressAndRules: ({ address, deviceIds }) => service.addAddressAndRules(address, deviceIds),
        },
      },
    };
  }

  /** The user's own role, marked while a higher one has been asked for. */
  role(requestOf: (row: AnyItemDto) => RequestedShareDto | undefined): ItemColumn {
    // Replaces whatever icons the shared role column has. Both callbacks ask requestOf anew, and
    // the hover text copes with a row that has no request.
    return {
      ...itemColumns.role,
      icons: [
        {
          matIcon: 'arrow_circle_up',
          color: 'accent',
          doHide: (row) => !requestOf(row),
          hoverText: (row) => `Upgrade to ${Translator.role(requestOf(row)?.requestedRole)} requested`,
        },
      ],
    };
  }
}
