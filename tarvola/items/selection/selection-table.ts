import type { DatatableColumn } from '#web/table/config/datatable-column';
import type { DatatableRowAction } from '#web/table/config/datatable-config';

// What the tables of "Manage Group", "Manage Permission" and "Manage Notifications" have in common.

/** Something that some of the selected items have: a group, a user, an address. */
export interface SelectionRow {
  /** The selected items that have it. */
  memberIds: number[];
  /** All selected items, of whatever kind; the count's hover list shows them. */
  collarIds: number[];
  /** As in "2/3". */
  memberCount: string;
}

type Behaviour<Row> = Pick<DatatableRowAction<Row>, 'onClick' | 'doHide'>;

export const selectionTable = {
  disableSort: true,
  disableEditColumns: true,
  disablePagination: true,
  disableDragColumns: true,
  combineActionsThreshold: 2,
};

export function selectionRow(memberIds: number[], selectedIds: readonly number[]): SelectionRow {
  return { memberIds, collarIds: [...selectedIds], memberCount: `${memberIds.length}/${selectedIds.length}` };
}

export function memberCountColumn<Row extends SelectionRow>(headerName: string): DatatableColumn<Row> {
  return {
    fieldName: 'memberCount',
    headerName,
    component: { name: 'DatatableIdsTooltipComponent', input: { row: (row) => row } },
  };
}

export function selectionActions<Row>(add: Behaviour<Row>, remove: Behaviour<Row>): DatatableRowAction<Row>[] {
  return [
    { label: 'Add to all selected', matIcon: 'add', ...add },
    { label: 'Remove from all selected', matIcon: 'remove', color: 'warn', ...remove },
  ];
}
