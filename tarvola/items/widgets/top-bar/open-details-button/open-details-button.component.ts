/*
 * Builds the route of an item from its kind and id and opens it in one of two ways. Whether the
 * app runs in a shell is read once from the road service, and both the tooltip and the click
 * follow that answer, so the text matches what happens.
 */
import { Location } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { Router } from '@angular/router';
import { ItemTarget } from '#common/records/enumerations/item';
import { RoadService } from '#web/core/bridge/road.service';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';

/** Opens an item's own page: in place inside a shell, in a new tab in a browser. */
@Component({
  selector: 'quillmark-open-details-button',
  imports: [MatButtonModule, MatIconModule, MatTooltipModule],
  templateUrl: './open-details-button.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OpenDetailsButtonComponent {
  readonly kind = input.required<ItemTarget>();
  readonly itemId = input.required<number>();
  /**
   * Has no effect inside a shell, where the tooltip is fixed.
   */
  readonly browserTooltip = input('Open in new tab');

  private readonly router = inject(Router);
  private readonly location = inject(Location);
  /**
   * A plain value taken at creation and not a signal, so a later change would not reach the
   * tooltip.
   */
  private readonly isInShell = inject(RoadService).isLocal;

  protected readonly tooltip = computed(() => (this.isInShell ? 'Show details' : this.browserTooltip()));

  protected open(): void {
    const route = ItemTypeHelper.toRoute(this.kind(), this.itemId());
    // window.open goes past the router, so prepareExternalUrl must first turn the route into a
    // full path with the app's base href; the router takes the bare route.
    if (this.isInShell) void this.router.navigateByUrl(route);
    else window.open(this.location.prepareExternalUrl(route), '_blank');
  }
}
