import { ChangeDetectionStrategy, Component, computed, effect, inject, untracked } from '@angular/core';
import { Router } from '@angular/router';
import { ItemService } from '#web/items/item/item.service';
import { DetailsPage } from '../../details-page';
import { CollarDetailsLayoutMobileComponent } from '../collar-details-layout-mobile/collar-details-layout-mobile.component';
import { CollarDetailsLayoutComponent } from '../collar-details-layout/collar-details-layout.component';

@Component({
  selector: 'quillmark-collar-details-page',
  imports: [CollarDetailsLayoutComponent, CollarDetailsLayoutMobileComponent],
  templateUrl: './collar-details-page.component.html',
  styleUrl: './collar-details-page.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CollarDetailsPageComponent extends DetailsPage {
  private readonly itemService = inject(ItemService);
  private readonly router = inject(Router);
  /** The layouts read more about the collar, which would only bring further refusals to a stranger. */
  protected readonly collar = computed(() => this.itemService.idMap.collar().get(this.id()));

  constructor() {
    super('collar');
    effect((onCleanup) => {
      const id = this.id();
      const check = untracked(() => this.itemService.hasUserAccessToCollar(id)).subscribe((hasAccess) => {
        if (hasAccess) return;
        // In place of this address, or going back would lead here and forward again.
        void this.router.navigate(['/collars'], { queryParams: { noAccessToCollarId: id }, replaceUrl: true });
      });
      onCleanup(() => check.unsubscribe());
    });
  }
}
