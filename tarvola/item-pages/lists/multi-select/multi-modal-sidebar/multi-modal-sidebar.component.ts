/*
 * Shows the buttons that suit the selected items and either opens the next dialog itself or closes
 * with the chosen action. The visible buttons, the items and the kind come in as dialog data when
 * it is opened. TickedItems receives the action on closing and carries it out as if it came from
 * the side bar.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { ItemDto } from '#common/records/items/item';
import { MultiItemActionService } from '#web/items/selection/multi-item-action.service';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import {
  type MultiSelectSidebarAction,
  multiSelectSidebarActions,
} from '#web/shared/layout/multi-select-sidebar/multi-select-sidebar-actions';
import type { FloatingButtonTypes } from '#web/table/selection/floating-button-types';
import { multiManageButtons } from '../multi-manage-buttons';
import { type ListAction, type ListKind, roleOverAll } from '../offered-actions';

/**
 * The visible buttons are those the list offers at all, before any role is looked at; the dialog
 * checks the roles against the selected items.
 */
export interface MultiManageData {
  visibleButtons: readonly FloatingButtonTypes[];
  selectedItems: readonly ItemDto[];
  type: ListKind;
}

/** The actions on several ticked rows, for windows that are too narrow for the side bar. */
@Component({
  selector: 'quillmark-multi-modal-sidebar',
  imports: [CardComponent, MatButtonModule, MatIconModule, MatTooltipModule],
  templateUrl: './multi-modal-sidebar.component.html',
  styleUrl: './multi-modal-sidebar.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MultiModalSidebarComponent extends DialogContent<MultiManageData, ListAction> {
  private readonly multiItemActions = inject(MultiItemActionService);

  protected readonly isAtLeastOneSelected = this.data.selectedItems.length > 0;
  /**
   * Worked out once, when the dialog is created. The button's own fields are spread last, so a
   * label given there wins, as "Copy IDs" does, while a button without one keeps the side bar's.
   */
  protected readonly buttons = multiManageButtons
    .filter(({ value }) => this.data.visibleButtons.includes(value))
    .filter(({ condition }) => condition?.(this.data.selectedItems) ?? true)
    .map((button) => {
      const look: MultiSelectSidebarAction = multiSelectSidebarActions[button.action];
      return { ...look, ...button };
    });

  /** The three "Manage" dialogs open on top of this one; everything else is up to the page. */
  protected choose(action: ListAction): void {
    const { type, selectedItems } = this.data;
    const ids = selectedItems.map(({ id }) => id);
    // The checks on the kind also narrow its type for the call. An action that does not fit its
    // kind falls through to the last branch and closes the dialog with it.
    if (action === 'notification' && (type === 'collar' || type === 'trap')) {
      this.multiItemActions.openNotificationModal(type, ids);
    } else if (action === 'manageGroup' && type !== 'dropOff') {
      this.multiItemActions.openManageGroupModal(type, ids);
    } else if (action === 'managePermission') {
      // The permission dialog gets the role held on all the items together, so one item held as
      // reader makes it READER.
      this.multiItemActions.openManagePermissionModal(type, ids, roleOverAll(selectedItems));
    } else {
      // Closing with the action is what hands it to the page.
      this.close(action);
    }
  }
}
