import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { type RowId, TableSelectionService } from '../../selection/table-selection.service';

export interface CheckboxToggleEvent {
  checked: boolean;
  shiftKey: boolean;
  selectionId: RowId | undefined;
}

/** Ticks one row in the multiple selection. */
@Component({
  selector: 'table-datatable-checkbox',
  imports: [MatCheckboxModule],
  templateUrl: './datatable-checkbox.component.html',
  styleUrl: './datatable-checkbox.component.scss',
  host: { '[class.compact]': 'isCompactMode()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableCheckboxComponent {
  readonly selectionId = input<RowId>();
  readonly isCompactMode = input(false);

  readonly checkboxToggle = output<CheckboxToggleEvent>();

  private readonly selectionService = inject(TableSelectionService);

  protected readonly isChecked = computed(() => this.selectionService.isSelected(this.selectionId()));

  /** The checkbox's change event does not tell the modifier keys, so they are noted from the press before it. */
  private shiftKey = false;

  protected notePress(event: MouseEvent | KeyboardEvent): void {
    this.shiftKey = event.shiftKey;
    if (event.shiftKey && event instanceof MouseEvent) {
      // Otherwise the browser selects the text between the two rows.
      event.preventDefault();
    }
  }

  protected toggle(checked: boolean): void {
    const selectionId = this.selectionId();
    if (selectionId !== undefined) {
      this.selectionService.toggleCheckbox(selectionId);
    }
    this.checkboxToggle.emit({ checked, shiftKey: this.shiftKey, selectionId });
    this.shiftKey = false;
  }
}
