/*
 * Turns the selection state that a host passes in into a set of floating action buttons. `buttons`
 * is recomputed from the input signals: it builds the candidate entries, drops those that are
 * hidden or were not asked for, and pairs each one with the output that stands for its press, so
 * the work itself is left to the host. Groups are kept out of that list and have their own
 * conditions, and opening their page is the one action carried out here, through the router.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatMenuModule } from '@angular/material/menu';
import { MatTooltipModule } from '@angular/material/tooltip';
import { Router } from '@angular/router';
import type { ItemTarget } from '#common/records/enumerations/item';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { FloatingButtonTypes } from '../selection/floating-button-types';

/** Round action buttons beside a list. The host names the ones it wants; the selection decides which of them show. */
@Component({
  selector: 'quillmark-floating-buttons',
  imports: [MatButtonModule, MatIconModule, MatMenuModule, MatTooltipModule],
  templateUrl: './floating-buttons.component.html',
  styleUrl: './floating-buttons.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FloatingButtonsComponent {
  /** Nothing counts as a selection. */
  readonly numberOfSelectedItems = input<number>();
  readonly groupType = input<ItemTarget>();
  readonly visibleButtons = input<readonly FloatingButtonTypes[]>([]);
  readonly isOwnerOfAllSelectedItems = input<boolean>();
  readonly showSelectionButtons = input(true);

  readonly createGroup = output();
  readonly downloadCSV = output();
  readonly removeItems = output();
  readonly createItem = output();
  readonly openFilters = output();
  readonly openSelection = output();
  readonly unsubscribeFromItems = output();

  private readonly router = inject(Router);

  protected readonly showsGroups = computed(() => this.visibleButtons().includes(FloatingButtonTypes.Groups));
  /**
   * A group takes at least two items. A missing count reads as 0 here and so rules a group out,
   * whereas `buttons` reads the same missing count as 1.
   */
  protected readonly canCreateGroup = computed(
    () => this.showSelectionButtons() && (this.numberOfSelectedItems() ?? 0) > 1,
  );

  protected readonly buttons = computed(() => {
    // A count of 0 hides the entries that act on a selection, but a missing count becomes 1 and
    // passes, so a host that tracks no count can still offer Unsubscribe.
    const hasSelection = this.showSelectionButtons() && (this.numberOfSelectedItems() ?? 1) > 0;
    const { Unsubscribe, Delete, Create, Export, Select, Filter } = FloatingButtonTypes;
    // The order of this array is the order of the result; the order in `visibleButtons` has no
    // effect.
    return [
      {
        type: Unsubscribe,
        icon: 'close',
        tooltip: 'Unsubscribe from all selected items',
        warns: true,
        hidden: !hasSelection,
        event: this.unsubscribeFromItems,
      },
      {
        type: Delete,
        icon: 'delete',
        tooltip: 'Delete all selected items',
        warns: true,
        hidden: !hasSelection || !this.isOwnerOfAllSelectedItems(),
        event: this.removeItems,
      },
      { type: Create, icon: 'add', tooltip: 'Create new item', event: this.createItem },
      { type: Export, icon: 'download', name: 'Export', event: this.downloadCSV },
      { type: Select, icon: 'done', name: 'Select', event: this.openSelection },
      { type: Filter, icon: 'filter_alt', name: 'Filters', event: this.openFilters },
    ].filter(({ type, hidden }) => !hidden && this.visibleButtons().includes(type));
  });

  /**
   * Does nothing while the host has given no group type, since the route is derived from it.
   */
  protected navigateToGroups(): void {
    const groupType = this.groupType();
    if (groupType) void this.router.navigateByUrl(ItemTypeHelper.toRoute(groupType));
  }
}
