import { currentValue } from '#web/shared/components/card/header-icon-button';
import type { DatatableHeaderIconButton } from '../config/datatable-config';

type Button = DatatableHeaderIconButton;

/** Splits the buttons into those in the bar, from left to right, and those in the "More options" menu. */
export function arrangeHeaderButtons(buttons: readonly Button[], isNarrow: boolean): { bar: Button[]; menu: Button[] } {
  const menu = isNarrow ? buttons.filter((button) => button.inMobileDropdown && !currentValue(button.doHide)) : [];
  const remaining = buttons.filter((button) => !menu.includes(button));
  const bar: Button[] = [];
  while (remaining.length > 0) {
    const placed = remaining.findIndex(({ orderIndex }) => orderIndex === remaining.length - 1);
    const unplaced = remaining.findIndex(({ orderIndex }) => orderIndex === undefined);
    // With neither, -1 takes the last one.
    bar.push(...remaining.splice(placed >= 0 ? placed : unplaced, 1));
  }
  return { bar: bar.filter((button) => !currentValue(button.doHide)), menu };
}
