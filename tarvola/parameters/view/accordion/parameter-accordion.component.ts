/*
 * Shows the view's parameters in sections that open and close. Settings and items are read from
 * the view component passed in, while the set of open section ids is kept here. Clicks toggle ids
 * in that set, and a click on a category is also reported through the view.
 */
import { ChangeDetectionStrategy, Component, computed, input, linkedSignal, untracked } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { gridColumnsTemplate } from '#web/shared/devices/grid-columns-template';
import { ParameterViewHeaderComponent } from '../header/parameter-view-header.component';
import type { ParameterViewComponent } from '../parameter-view.component';
import { ParameterRowComponent } from '../row/parameter-row.component';

/** The parameters under headings that open and close, for reading. Several devices get a column each. */
@Component({
  selector: 'quillmark-parameter-accordion',
  imports: [MatIconModule, ParameterRowComponent, ParameterViewHeaderComponent],
  templateUrl: './parameter-accordion.component.html',
  styleUrl: './parameter-accordion.component.scss',
  host: { '[class.scrolls]': '!view().hideScroll()', '[class.full-screen]': 'view().isFullScreen()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ParameterAccordionComponent {
  readonly view = input.required<ParameterViewComponent>();

  protected readonly gridColumns = computed(() => {
    const { deviceColumns, columnWidth, columnWidthByDeviceCount } = this.view();
    return gridColumnsTemplate(deviceColumns().length, columnWidth(), columnWidthByDeviceCount());
  });

  /** Each category followed by its groups. An edit leaves the list as it is, and so keeps what is collapsed. */
  private readonly sectionIds = computed(
    () =>
      this.view()
        .items()
        .flatMap((item) => [item.category.id, ...item.subCategoriesWithParameters.map(({ id }) => id)]),
    { equal: (first, second) => first.join() === second.join() },
  );
  /**
   * Clicks write to this set, and it is computed afresh when a signal read inside changes, which
   * discards what the user opened or closed.
   */
  protected readonly expandedIds = linkedSignal((): ReadonlySet<string> => {
    const { componentId, hasItems, shouldInitiallyExpanded, valueOverrideByParameterId } = this.view();
    // Called only to depend on it: a new id starts the sections over.
    componentId();
    if (shouldInitiallyExpanded()) {
      // Also read only as a dependency, so new overrides open all sections again.
      valueOverrideByParameterId();
      return new Set(this.sectionIds());
    }
    // For the ids main, a, b, radio this opens main and its group a. Reading them untracked means
    // that a changed list does not reset the user's choice; hasItems is tracked, so the first
    // items to arrive do.
    const firstCategoryAndGroup = hasItems() ? untracked(this.sectionIds).slice(0, 2) : [];
    return new Set(firstCategoryAndGroup);
  });

  /**
   * Reported on closing as well as on opening.
   */
  protected onClickCategory(categoryId: string): void {
    this.toggle(categoryId);
    this.view().changeCategory.emit(categoryId);
  }

  protected toggle(id: string): void {
    // Removes the id if it is there and adds it if not. The result is a new set, which the signal
    // needs to notice the change.
    this.expandedIds.update((ids) => ids.symmetricDifference(new Set([id])));
  }
}
