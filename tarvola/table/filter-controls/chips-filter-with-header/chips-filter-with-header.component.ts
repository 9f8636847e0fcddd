/*
 * Puts a header that can be switched on and off above a list of chips. The selected items and the
 * hidden state are two-way models: a selection opens the filter, and closing the filter drops the
 * selection. An open filter without a selection moves the focus to the chip field. Having no items
 * is passed on as undefined, not as an empty list.
 */
import { ChangeDetectionStrategy, Component, computed, effect, input, model, viewChild } from '@angular/core';
import { ChipsFilterComponent } from '../chips-filter/chips-filter.component';
import { FilterHeaderComponent } from '../filter-header/filter-header.component';
import { type FilterItem, itemsMatch } from '../filter-item';

@Component({
  selector: 'quillmark-chips-filter-with-header',
  imports: [ChipsFilterComponent, FilterHeaderComponent],
  templateUrl: './chips-filter-with-header.component.html',
  styleUrl: '../filter-body.scss',
  host: { '[attr.title]': 'null' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChipsFilterWithHeaderComponent<Item = unknown> {
  readonly title = input.required<string>();
  readonly icon = input<string>();
  readonly svgIcon = input<string>();
  readonly availableFilterItems = input.required<readonly FilterItem<Item>[]>();
  readonly disabled = input(false);
  readonly selectedItems = model<readonly Item[] | undefined>();
  readonly isFilterHidden = model(true);

  /** A group that was renamed is no longer on offer, and still has to be seen. */
  protected readonly chips = computed(() =>
    (this.selectedItems() ?? []).map((item) => {
      // Stored items are copies, so they are matched by content. Without a match, a string serves
      // as its own label and other items get an empty one.
      const offered = this.availableFilterItems().find((entry) => itemsMatch(entry.item, item));
      return { item, label: offered?.label ?? (typeof item === 'string' ? item : '') };
    }),
  );

  private readonly chipList = viewChild.required(ChipsFilterComponent);

  constructor() {
    effect(() => {
      if (this.selectedItems()?.length) this.isFilterHidden.set(false);
    });
    // Being a computed boolean, this wakes the effect below only when it flips, so adding a second
    // item does not take the focus again.
    const awaitsChoice = computed(() => !this.isFilterHidden() && !this.selectedItems()?.length);
    effect(() => {
      if (awaitsChoice()) this.chipList().focusInput();
    });
  }

  protected toggleFilter(): void {
    // Clears the selection on closing, so that a hidden filter does not go on filtering.
    if (!this.isFilterHidden()) this.selectedItems.set(undefined);
    this.isFilterHidden.update((isHidden) => !isHidden);
  }

  protected add(item: Item): void {
    this.selectedItems.update((items) => [...(items ?? []), item]);
  }

  protected remove(index: number): void {
    const remaining = this.selectedItems()?.toSpliced(index, 1);
    this.selectedItems.set(remaining?.length ? remaining : undefined);
  }
}
