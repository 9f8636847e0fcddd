/*
 * Decides whether the user may stay on the page of the collar that the address names. Access is
 * asked for on every new id, and again when the base class finds the shown collar gone; a refusal
 * leads to the collar list with the id in the query.
 */
import { ChangeDetectionStrategy, Component, computed, DestroyRef, effect, inject, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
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
  /** The layouts read more about the collar, which would only bring further refusals to a stranger. */
  protected readonly collar = computed(() => this.itemService.idMap.collar().get(this.id()));
  private readonly destroyRef = inject(DestroyRef);

  constructor() {
    super('collar');
    effect(() => {
      // The only dependency of the effect. The check runs untracked, so signals read on its way do
      // not start it again.
      this.id();
      untracked(() => this.checkAccess());
    });
  }

  /**
   * Unlike the base class, does not leave at once: a collar missing from the cache is left only if
   * access is refused.
   */
  protected override onGone(): void {
    this.checkAccess();
  }

  /** The list offers to ask for a collar that the user may not see. */
  private checkAccess(): void {
    const id = this.id();
    this.itemService
      .hasUserAccessToCollar(id)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((hasAccess) => {
        // The page may have moved on before the answer comes. A refusal for 5 that arrives while 6
        // is shown is dropped.
        if (!hasAccess && id === this.id()) this.leave({ noAccessToCollarId: id });
      });
  }
}
