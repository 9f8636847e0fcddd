import { ChangeDetectionStrategy, Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { ActivatedRoute } from '@angular/router';
import { MobileService } from '#web/core/services/mobile.service';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { PointerDragDirective } from '#web/shared/pointer-drag/pointer-drag.directive';
import { GroupSelectionService } from '#web/table/selection/group-selection.service';
import { GroupDetailsLayoutComponent } from './details-layout/group-details-layout.component';
import { GroupsTableComponent } from './table/groups-table.component';
import { GroupsTopBarComponent } from './top-bar/groups-top-bar.component';

const minPanelWidth = 50;

/** The groups of the route's kind beside the selected one's details; in a narrow window, one or the other. */
@Component({
  selector: 'quillmark-groups-page',
  imports: [
    GroupDetailsLayoutComponent,
    GroupsTableComponent,
    GroupsTopBarComponent,
    MatButtonModule,
    MatIconModule,
    PointerDragDirective,
  ],
  templateUrl: './groups-page.component.html',
  styleUrl: './groups-page.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GroupsPageComponent {
  private readonly groupSelection = inject(GroupSelectionService);

  protected readonly isNarrow = inject(MobileService).isOn;
  protected readonly type = ItemTypeHelper.fromPathString(inject(ActivatedRoute).snapshot.routeConfig?.path ?? '');
  private readonly collection = inject(ItemEntityServices).of(this.type);
  protected readonly groups = this.collection.entities;
  protected readonly panelWidth = signal(500);
  protected readonly layoutWidth = signal(700);
  /** In a narrow window, its details stand alone. */
  protected readonly openedGroupId = signal<number | undefined>(undefined);

  /** Always the cached record: the selection holds the group as it was when it was selected. */
  protected readonly selectedGroup = computed(() => {
    const selectedId = this.collection.currentId(this.groupSelection.selectedGroup()?.id);
    return this.groups().find(({ id }) => id === selectedId);
  });
  /** Once the opened group is gone, the table comes back, and not the next group. */
  protected readonly isGroupAlone = computed(() => {
    const openedId = this.collection.currentId(this.openedGroupId());
    return this.isNarrow() && openedId !== undefined && openedId === this.selectedGroup()?.id;
  });
  protected widthAtDragStart = 0;

  constructor() {
    effect(() => {
      const groups = this.groups();
      const selected = this.selectedGroup();
      untracked(() => {
        if (selected) this.groupSelection.updateGroup(selected);
        else if (groups.length > 0) this.groupSelection.selectGroup(groups[0]);
      });
    });
  }

  protected onResizing(travel: number): void {
    const width = Math.round(this.widthAtDragStart - travel);
    if (width >= minPanelWidth) this.panelWidth.set(width);
  }
}
