import { computed, inject, type Signal } from '@angular/core';
import { SideBarService } from '#web/shared/layout/side-bar.service';

/** How many columns of tiles a detail layout has room for, on its own page or in a list page's side bar. */
export function injectTileColumns(): Signal<number> {
  const sideBar = inject(SideBarService);
  return computed(() => {
    if (!sideBar.isOn()) return 3;
    return sideBar.width() < 500 ? 1 : 2;
  });
}
