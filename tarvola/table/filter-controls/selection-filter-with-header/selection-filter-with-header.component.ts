/*
 * Offers a single choice under a header and keeps two models in step: the selected item and
 * whether the filter is hidden. Selecting an item from outside reveals the filter, and revealing
 * it without an item opens the select. Hiding it through the header clears the item.
 */
import { ChangeDetectionStrategy, Component, computed, effect, input, model, viewChild } from '@angular/core';
import { MatSelectModule, MatSelect } from '@angular/material/select';
import { afterDrawing } from '../after-drawing';
import { FilterHeaderComponent } from '../filter-header/filter-header.component';
import { type FilterItem, itemsMatch } from '../filter-item';

@Component({
  selector: 'quillmark-selection-filter-with-header',
  imports: [FilterHeaderComponent, MatSelectModule],
  templateUrl: './selection-filter-with-header.component.html',
  styleUrl: '../filter-body.scss',
  host: { '[attr.title]': 'null' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SelectionFilterWithHeaderComponent<Item = unknown> {
  readonly title = input.required<string>();
  readonly availableFilterItems = input.required<readonly FilterItem<Item>[]>();
  readonly hideLabel = input(false);
  readonly selectedItem = model<Item | undefined>();
  readonly isFilterHidden = model(true);

  protected readonly itemsMatch = itemsMatch;

  /**
   * A required query throws when read before its element exists, so openSelect is deferred until
   * after drawing.
   */
  private readonly select = viewChild.required(MatSelect);

  constructor() {
    effect(() => {
      if (this.selectedItem() != null) this.isFilterHidden.set(false);
    });
    const later = afterDrawing();
    // As a computed it notifies the effect only when the combined answer flips.
    const awaitsChoice = computed(() => !this.isFilterHidden() && this.selectedItem() == null);
    effect(() => {
      if (awaitsChoice()) later(() => this.openSelect());
    });
  }

  protected toggleFilter(): void {
    // Cleared first, so that no hidden selection stays in force.
    if (!this.isFilterHidden()) this.selectedItem.set(undefined);
    this.isFilterHidden.update((isHidden) => !isHidden);
  }

  private openSelect(): void {
    this.select().focus();
    this.select().open();
  }
}
