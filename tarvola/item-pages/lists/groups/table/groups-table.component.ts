/*
 * Describes the groups table for the shared datatable and connects its cells and buttons to the
 * group service. Edits, new groups and deletions go straight to that service with the current
 * kind. A click on a row instead goes to the shared selection and then to the parent. The groups
 * themselves come in as an input, so the table shows a change when the parent passes in a new
 * list.
 */
import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import type { GroupTarget } from '#common/channel/item-help-generic';
import type { GroupDto } from '#common/records/items/item';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { GroupService } from '#web/items/groups/group.service';
import { memberKinds } from '#web/items/item/group-client';
import { itemColumns } from '#web/items/widgets/item-columns';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { GroupSelectionService } from '#web/table/selection/group-selection.service';

@Component({
  selector: 'quillmark-groups-table',
  imports: [DatatableComponent],
  templateUrl: './groups-table.component.html',
  styles: ':host { display: block; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GroupsTableComponent {
  readonly groups = input.required<readonly GroupDto[]>();
  readonly type = input.required<GroupTarget>();
  readonly groupOpened = output<number>();

  private readonly itemEntityServices = inject(ItemEntityServices);
  private readonly groupService = inject(GroupService);
  private readonly groupSelection = inject(GroupSelectionService);

  /**
   * The kind is read only inside the callbacks. A required input has no value yet while the fields
   * are initialised, and reading it there would throw.
   */
  protected readonly datatableConfig: DatatableConfig<GroupDto> = {
    uniqueId: 'groups_tarvola',
    title: 'Groups',
    disableSort: true,
    disableEditColumns: true,
    disablePagination: true,
    select: { hideHeaderCheckbox: true },
    // Rows are matched by id, so a group that is replaced by an updated record keeps its row.
    trackBy: (_index, { id }) => id,
    columns: [
      {
        ...itemColumns.tickBox,
        columnId: 0,
        headerHoverText: undefined,
        component: { name: 'DatatableGroupsCheckboxComponent', input: { row: (row) => row } },
      },
      { columnId: 1, fieldName: 'name', trim: 40 },
      {
        columnId: 2,
        fieldName: 'membersIds',
        headerName: 'Members',
        component: {
          name: 'MemberChipsCellComponent',
          input: {
            group: (row) => row,
            // Offers the cached items of the kind that this kind of group holds, not just those
            // already in the group.
            members: () => this.itemEntityServices.of(memberKinds[this.type()]).entities(),
          },
          output: { updateGroup: (edited, group) => this.groupService.update(this.type(), edited, group) },
        },
      },
      { ...itemColumns.description, columnId: 4 },
      { ...itemColumns.personalNotes, columnId: 5 },
    ],
    headerIconButtons: [
      { icon: 'add', hoverText: 'Add a new group', onClick: () => this.groupService.createModal(this.type()) },
    ],
    rowActions: [
      {
        label: 'Delete',
        matIcon: 'delete',
        color: 'warn',
        // Deleting is left to owners; for another role the action is hidden, not just disabled.
        doHide: ({ role }) => role !== 'OWNER',
        onClick: (group) => this.groupService.deleteModal(this.type(), group),
      },
    ],
  };

  /**
   * The selection is set before the output is sent, so whoever listens already finds this group
   * selected.
   */
  protected onRowClicked(group: GroupDto): void {
    this.groupSelection.selectGroup(group);
    this.groupOpened.emit(group.id);
  }
}
