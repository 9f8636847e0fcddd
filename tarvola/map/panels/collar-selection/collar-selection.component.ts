/*
 * Offers a list of collars with checkboxes and reports the whole list after each change. The list
 * is rebuilt when the selected ids from outside change, and edited in place of them by the user's
 * clicks.
 */
import { ChangeDetectionStrategy, Component, input, linkedSignal, output, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { MatIconModule } from '@angular/material/icon';
import { FilterHeaderComponent } from '#web/table/filter-controls/filter-header/filter-header.component';

export interface CollarChoice {
  id: number;
  checked: boolean;
}

/** Chooses whose positions a fence map shows. A collar that was listed once stays in the list. */
@Component({
  selector: 'bm-collar-selection',
  imports: [FilterHeaderComponent, MatButtonModule, MatCheckboxModule, MatIconModule],
  templateUrl: './collar-selection.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CollarSelectionComponent {
  readonly selectedCollarIds = input<readonly number[] | null>();

  readonly changed = output<CollarChoice[]>();
  readonly zoomRequested = output<number>();

  protected readonly isOpen = signal(true);
  protected readonly choices = linkedSignal<readonly number[], CollarChoice[]>({
    source: () => this.selectedCollarIds() ?? [],
    computation: (selected, previous) => {
      // The set keeps known ids in their order and adds new ones at the end. With 3 and 5 listed,
      // a selection of 5 and 8 gives 3 unchecked, then 5 and 8 checked; null unchecks all of them.
      const ids = new Set([...(previous?.value.map(({ id }) => id) ?? []), ...selected]);
      return [...ids].map((id) => ({ id, checked: selected.includes(id) }));
    },
  });

  /**
   * Updates the own list before emitting, so listeners get every collar with its new state, not
   * just the one that changed.
   */
  protected onCollarIdChange(id: number, checked: boolean): void {
    this.choices.update((choices) => choices.map((choice) => (choice.id === id ? { id, checked } : choice)));
    this.changed.emit(this.choices());
  }
}
