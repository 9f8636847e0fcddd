/*
 * Prepares the actions of one table row for display, either as separate buttons or combined behind
 * one menu. `rowActionViews` settles what the row offers, and the number of configured actions
 * decides between the two forms.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatMenuModule } from '@angular/material/menu';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { DatatableRowAction } from '../config/datatable-config';
import { rowActionViews } from './row-action-view';
import { RowActionsMenuComponent } from './row-actions-menu.component';
import { TableIconComponent } from './table-icon.component';

@Component({
  selector: 'table-row-actions',
  imports: [MatButtonModule, MatMenuModule, MatTooltipModule, RowActionsMenuComponent, TableIconComponent],
  templateUrl: './datatable-row-actions.component.html',
  styleUrl: './datatable-row-actions.component.scss',
  host: { '[class.compact]': 'isCompactMode()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableRowActionsComponent<Row> {
  readonly row = input.required<Row>();
  readonly actions = input.required<readonly DatatableRowAction<Row>[]>();
  /**
   * Without a threshold, two actions are enough to combine. With a threshold of 2, three actions
   * combine even if two are hidden, but not if all three are.
   */
  readonly combineActionsThreshold = input<number>();
  readonly isCompactMode = input(false);

  /**
   * Worked out again when an input changes. A row altered in place keeps its reference and does
   * not trigger that.
   */
  protected readonly views = computed(() => rowActionViews(this.actions(), this.row()));
  /** Hidden actions count, so that all rows of a table look alike. */
  protected readonly isCombined = computed(
    () => this.actions().length > (this.combineActionsThreshold() ?? 1) && this.views().length > 0,
  );
}
