/*
 * Holds the form for naming a saved filter and decides whether submitting means saving or editing.
 * With no selected filter `submit` emits the current values as a new one; with one it emits an
 * edit of that filter. The form's two signals are filled on opening, and `canSubmit` guards both
 * ways.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  type ElementRef,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatMenuModule, MatMenuTrigger } from '@angular/material/menu';
import { MatTooltipModule } from '@angular/material/tooltip';
import { afterDrawing } from '../../filter-controls/after-drawing';
import type { DatatableFilterValues } from '../filter-values';
import {
  type SelectionFilter,
  type SelectionFilterEdit,
  type SelectionFilterId,
  selectionFilterName,
  type SelectionFilterSave,
} from '../selection-filter';

/** The star button, whose menu saves the current values under a name, or renames or deletes the filter they match. */
@Component({
  selector: 'table-saved-filter-menu',
  imports: [MatButtonModule, MatCheckboxModule, MatIconModule, MatInputModule, MatMenuModule, MatTooltipModule],
  templateUrl: './saved-filter-menu.component.html',
  styleUrl: './saved-filter-menu.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SavedFilterMenuComponent {
  readonly filters = input.required<readonly SelectionFilter[]>();
  readonly selectedFilter = input<SelectionFilter>();
  readonly values = input.required<DatatableFilterValues>();

  readonly save = output<SelectionFilterSave>();
  readonly edit = output<SelectionFilterEdit>();
  readonly delete = output<SelectionFilterId>();

  protected readonly name = signal('');
  protected readonly showOnDashboard = signal(false);

  /**
   * Such a filter can be neither renamed nor saved over, as `canSubmit` refuses it.
   */
  protected readonly isDefaultFilter = computed(() =>
    Boolean(this.selectedFilter()?.defaultFilter || this.selectedFilter()?.readonly),
  );
  protected readonly hoverText = computed(() => {
    if (this.isDefaultFilter()) return 'Default Filter';
    return this.selectedFilter() ? 'Edit Filter' : 'Save Filter';
  });

  protected readonly isNameTaken = computed(() => {
    const name = this.name().trim().toLowerCase();
    // The selected filter is left out, so that its own name does not count as taken while it is
    // edited.
    const others = this.filters().filter(({ id }) => id !== this.selectedFilter()?.id);
    return others.some((filter) => selectionFilterName(filter).trim().toLowerCase() === name);
  });

  protected readonly canSubmit = computed(() => {
    const name = this.name().trim();
    const selected = this.selectedFilter();
    if (!name || this.isNameTaken() || this.isDefaultFilter()) return false;
    // A new filter needs at least one value.
    if (!selected) return Object.keys(this.values()).length > 0;
    // An edit needs a difference. A missing dashboard flag equals false, so opening the form and
    // changing nothing leaves it disabled.
    return name !== selectionFilterName(selected) || this.showOnDashboard() !== Boolean(selected.showOnDashboard);
  });

  private readonly trigger = viewChild.required(MatMenuTrigger);
  private readonly nameField = viewChild<ElementRef<HTMLInputElement>>('nameField');
  private readonly afterDrawing = afterDrawing();

  protected onOpened(): void {
    // Filled anew on opening, so text left from an abandoned edit does not come back.
    this.name.set(selectionFilterName(this.selectedFilter()));
    this.showOnDashboard.set(this.selectedFilter()?.showOnDashboard ?? false);
    // The focus waits for drawing because the field may not exist yet at this point.
    this.afterDrawing(() => this.nameField()?.nativeElement.focus());
  }

  /** A menu takes Tab and letters for moving between its items; this one holds a form. */
  protected onKeydown(event: KeyboardEvent): void {
    // Escape is let through so that the menu can still close on it.
    if (event.key !== 'Escape') event.stopPropagation();
  }

  protected submit(): void {
    // Checked again here, so the rule holds however the form is submitted.
    if (this.canSubmit()) {
      const filter = { name: this.name().trim(), showOnDashboard: this.showOnDashboard() };
      const selected = this.selectedFilter();
      if (selected) {
        // Sends the filter's own stored values, not the current ones, which may include what the
        // page adds; a rename thus leaves the values as they were.
        this.edit.emit({ id: selected.id, filterValues: selected.filterValues ?? {}, ...filter });
      } else {
        this.save.emit({ filterValues: this.values(), ...filter });
      }
    }
    // Reached in either case, so a refused submit closes the menu as well.
    this.close();
  }

  protected remove({ id }: SelectionFilter): void {
    this.delete.emit(id);
    this.close();
  }

  protected close(): void {
    this.trigger().closeMenu();
  }
}
