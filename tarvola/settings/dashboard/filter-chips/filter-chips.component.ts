import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import type { SavedSelectionFilter } from '#web/items/filters/saved-filters';

/** One chip for each filter with the number of items that it selects; in a row with the class `sideways`. */
@Component({
  selector: 'quillmark-filter-chips',
  templateUrl: './filter-chips.component.html',
  styleUrl: './filter-chips.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FilterChipsComponent {
  readonly filters = input.required<readonly SavedSelectionFilter[]>();
  readonly selectedId = input<number>();
  readonly chosen = output<number>();
}
