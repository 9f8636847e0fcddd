import { booleanAttribute, ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { MobileService } from '#web/core/services/mobile.service';
import { LeftSidebarTabsComponent } from '#web/shared/layout/left-sidebar-tabs/left-sidebar-tabs.component';
import { TreeSelectionService } from '../tree-selection.service';
import { TreeviewComponent } from '../treeview/treeview.component';

/** A page about the items that are ticked in the tree, which stands at its left unless the window is narrow. */
@Component({
  selector: 'quillmark-tree-page',
  imports: [LeftSidebarTabsComponent, TreeviewComponent],
  templateUrl: './tree-page.component.html',
  styleUrl: './tree-page.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TreePageComponent {
  /** Otherwise the user chooses between collars and animals. */
  readonly showsTraps = input(false);
  readonly hideAnimals = input(false, { transform: booleanAttribute });

  protected readonly isNarrow = inject(MobileService).isOn;
  protected readonly treeSelection = inject(TreeSelectionService);
}
