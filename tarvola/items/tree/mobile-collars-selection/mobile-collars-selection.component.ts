import { ChangeDetectionStrategy, Component, output } from '@angular/core';
import { type MatTabChangeEvent, MatTabsModule } from '@angular/material/tabs';
import type { MemberTarget } from '#common/channel/item-help-generic';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { TreeviewComponent } from '../treeview/treeview.component';

export interface MobileSelectionDialogData {
  dialogTitle: string;
  /** "events" for collars and animals, "trap-events" for traps. */
  type: string;
  activeTabIndex?: number;
  hideAnimal?: boolean;
  autoFocusEnabled?: boolean;
}

/** The item trees in a dialog, for windows too narrow for a sidebar. */
@Component({
  selector: 'quillmark-mobile-collars-selection',
  imports: [CardComponent, MatTabsModule, TreeviewComponent],
  templateUrl: './mobile-collars-selection.component.html',
  styleUrl: './mobile-collars-selection.component.scss',
  // What is typed takes effect at once, so the frame has nothing to keep from being lost.
  host: { '(input)': '$event.stopPropagation()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MobileCollarsSelectionComponent extends DialogContent<MobileSelectionDialogData> {
  readonly collarsAnimalsToggle = output<MatTabChangeEvent>();

  protected readonly tabs = this.kinds().map((kind) => ({ kind, label: ItemTypeHelper.toTitle(kind) }));

  private kinds(): MemberTarget[] {
    if (this.data.type === 'events') return this.data.hideAnimal ? ['collar'] : ['collar', 'animal'];
    return this.data.type === 'trap-events' ? ['trap'] : [];
  }
}
