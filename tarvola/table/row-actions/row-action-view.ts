/*
 * Resolves the callbacks of each action against one row, so that buttons and menus need no logic
 * of their own. The result is a snapshot and must be rebuilt when the row changes.
 */
import type { DatatableRowAction } from '../config/datatable-config';
import { iconColor } from '../config/icon-color';

/** The actions that a row offers, each with what its button or menu entry shows. */
export function rowActionViews<Row>(actions: readonly DatatableRowAction<Row>[], row: Row) {
  const textOf = (text: DatatableRowAction<Row>['hoverText']) => (typeof text === 'function' ? text(row) : text);
  return actions
    .filter((action) => !action.doHide?.(row))
    .map((action) => {
      // A disabled action without a disabled text falls back to its normal tooltip.
      const isDisabled = action.doDisable?.(row) ?? false;
      return {
        action,
        isDisabled,
        tooltip: (isDisabled && textOf(action.disabledHoverText)) || textOf(action.hoverText),
        color: isDisabled ? undefined : iconColor(action.color),
        // Checks the state itself, so a disabled action does nothing even if its entry is still
        // clicked.
        run: () => {
          if (!isDisabled) action.onClick(row);
        },
      };
    });
}

export type RowActionView<Row> = ReturnType<typeof rowActionViews<Row>>[number];
