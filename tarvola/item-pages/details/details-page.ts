import { computed, effect, inject, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, type Params, Router } from '@angular/router';
import { MobileService } from '#web/core/services/mobile.service';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { SideBarService } from '#web/shared/layout/side-bar.service';

/** The page of one item, which the address names. Once that item is gone, its list takes the page's place. */
export abstract class DetailsPage {
  protected readonly isNarrow = inject(MobileService).isOn;
  private readonly router = inject(Router);
  private readonly items = inject(ItemEntityServices);
  private readonly params = toSignal(inject(ActivatedRoute).paramMap, { requireSync: true });

  /** Not a number when the address holds none. */
  protected readonly id = computed(() => this.items.of(this.kind).currentId(Number(this.params().get('id'))));

  constructor(private readonly kind: 'animal' | 'collar' | 'trap') {
    inject(SideBarService).isOn.set(false);

    const items = this.items.of(kind);
    let shownId: number | undefined;
    effect(() => {
      const id = this.id();
      if (items.byId().has(id)) shownId = id;
      else if (id === shownId) untracked(() => this.onGone());
    });
  }

  protected onGone(): void {
    this.leave();
  }

  protected leave(queryParams?: Params): void {
    // The page is being left already, by the one who has given the item up.
    if (this.router.currentNavigation()) return;
    // In place of this address, or going back would lead here and forward again.
    void this.router.navigate([ItemTypeHelper.toRoute(this.kind)], { queryParams, replaceUrl: true });
  }
}
