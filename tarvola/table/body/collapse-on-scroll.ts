import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TableCollapseService } from '../selection/table-collapse.service';

const collapsingTableId = 'collars_tarvola';
const allowedDistanceInRows = 4;

/** Gives a scroll listener that closes the collar table's expanded cells once the user has scrolled away from them. */
export function collapseOnScroll(tableId: () => string): (firstRowInView: number) => void {
  const collapseService = inject(TableCollapseService);
  let position = 0;
  let lastScrollPosition = 0;
  collapseService.onSelectionChanged$.pipe(takeUntilDestroyed()).subscribe(() => (lastScrollPosition = position));

  return (firstRowInView) => {
    position = firstRowInView;
    if (tableId() === collapsingTableId && Math.abs(position - lastScrollPosition) > allowedDistanceInRows) {
      collapseService.setNotificationSelectedCollarId(undefined);
      collapseService.setGroupSelectedMemberId(undefined);
    }
  };
}
