import { effect, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { map } from 'rxjs';
import { MobileService } from '#web/core/services/mobile.service';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { SideBarService } from '#web/shared/layout/side-bar.service';

/** The page of one item, which the address names. Once that item is gone, its list takes the page's place. */
export abstract class DetailsPage {
  protected readonly isMobile = inject(MobileService).isOn;

  /** Not a number when the address holds none. */
  protected readonly id = toSignal(inject(ActivatedRoute).paramMap.pipe(map((params) => Number(params.get('id')))), {
    requireSync: true,
  });

  constructor(kind: 'animal' | 'collar' | 'trap') {
    inject(SideBarService).isOn.set(false);

    const router = inject(Router);
    const items = inject(ItemEntityServices).of(kind);
    let shownId: number | undefined;
    effect(() => {
      const id = this.id();
      if (items.byId().has(id)) shownId = id;
      // An emptied collection that is still to be loaded says nothing about the item.
      else if (id === shownId && items.loaded())
        void router.navigateByUrl(ItemTypeHelper.toRoute(kind), { replaceUrl: true });
    });
  }
}
