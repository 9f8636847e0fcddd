/*
 * Turns the list of action ids a page passes in into labelled items for the template. `isAdmin`
 * chooses the table in which the ids are looked up, and the items are computed again when either
 * input changes. The chosen id goes back to the page through `actionClicked`.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { InfoPopoverComponent } from '../../components/info-popover/info-popover.component';
import {
  type AdminActionId,
  adminSidebarActions,
  type MultiSelectActionId,
  type MultiSelectSidebarAction,
  multiSelectSidebarActions,
} from './multi-select-sidebar-actions';

/** Offers the actions that a page allows on its selected rows. The page carries them out. */
@Component({
  selector: 'quillmark-multi-select-sidebar',
  imports: [InfoPopoverComponent, MatButtonModule, MatIconModule, MatTooltipModule],
  templateUrl: './multi-select-sidebar.component.html',
  styleUrl: './multi-select-sidebar.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MultiSelectSidebarComponent<Id extends MultiSelectActionId | AdminActionId = MultiSelectActionId> {
  readonly selectedCount = input(0);
  readonly selectedItemsLabel = input('');
  readonly showSelectionInfo = input(true, { transform: booleanAttribute });
  readonly titleSuffix = input('Items Selected');
  /**
   * The order given here is the order of the items; an empty list yields none.
   */
  readonly actions = input<readonly Id[]>([]);
  readonly hideWhenEmpty = input(true, { transform: booleanAttribute });
  readonly isAdmin = input(false, { transform: booleanAttribute });

  readonly actionClicked = output<Id>();

  protected readonly actionItems = computed(() => {
    // The wider type lets an id of either union index either table and makes a missing entry
    // `undefined`.
    const table: Partial<Record<string, MultiSelectSidebarAction>> = this.isAdmin()
      ? adminSidebarActions
      : multiSelectSidebarActions;
    return this.actions().flatMap((id) => {
      const action = table[id];
      // An id from the other table is left out: 'showPositions' gives no item while `isAdmin` is
      // false.
      return action ? { id, ...action } : [];
    });
  });
}
