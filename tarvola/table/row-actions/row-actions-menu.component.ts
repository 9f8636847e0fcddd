/*
 * Renders prepared row actions as a Material menu that has no trigger of its own. The host is
 * hidden, as the menu's content opens in an overlay elsewhere in the page.
 */
import { ChangeDetectionStrategy, Component, input, viewChild } from '@angular/core';
import { MatMenu, MatMenuModule } from '@angular/material/menu';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { RowActionView } from './row-action-view';
import { TableIconComponent } from './table-icon.component';

/** The menu behind a row's "Actions" button and behind its right click. */
@Component({
  selector: 'table-row-actions-menu',
  imports: [MatMenuModule, MatTooltipModule, TableIconComponent],
  templateUrl: './row-actions-menu.component.html',
  host: { hidden: '' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RowActionsMenuComponent<Row> {
  readonly views = input.required<readonly RowActionView<Row>[]>();
  /**
   * Without a backdrop, clicks reach the page beneath while the menu is open.
   */
  readonly hasBackdrop = input(true);

  /**
   * Public, so that a parent can attach its trigger to it.
   */
  readonly panel = viewChild.required(MatMenu);
}
