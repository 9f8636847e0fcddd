import type { DatatableHeaderIconButton, DatatableRowAction } from '#web/table/config/datatable-config';

/** An action on one row or on several. It is disabled while there is an objection, which is then its hover text. */
export interface TableAction<Subject> {
  icon: string;
  label: string;
  isHidden?(subject: Subject): boolean;
  objection(subject: Subject): string | false | undefined;
  run(subject: Subject): void;
}

const colorOf = (icon: string) => (icon === 'delete' ? 'warn' : undefined);

export function rowActions<Row>(actions: readonly TableAction<Row>[]): DatatableRowAction<Row>[] {
  return actions.map(({ icon, label, isHidden, objection, run }) => ({
    matIcon: icon,
    label,
    hoverText: label,
    color: colorOf(icon),
    doHide: isHidden,
    doDisable: (row) => Boolean(objection(row)),
    disabledHoverText: (row) => objection(row) || undefined,
    onClick: run,
  }));
}

/** They show while rows are selected. */
export function selectionButtons<Row>(
  selected: () => Row[],
  actions: readonly TableAction<Row[]>[],
): DatatableHeaderIconButton[] {
  return actions.map(({ icon, label, isHidden, objection, run }) => ({
    icon,
    hoverText: label,
    color: colorOf(icon),
    doHide: () => selected().length === 0 || Boolean(isHidden?.(selected())),
    isDisabled: () => Boolean(objection(selected())),
    disabledHoverText: () => objection(selected()) || '',
    onClick: () => run(selected()),
  }));
}
