/*
 * Works out which cached items belong to the group it is given and hands a member to its parent
 * when that member is to be removed. It changes neither the group nor the cache itself, so a
 * removal shows up only once the parent passes in a changed group.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { GroupTarget } from '#common/channel/item-help-generic';
import type { GroupDto, ItemDto } from '#common/records/items/item';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { memberKinds } from '#web/items/item/group-client';

@Component({
  selector: 'quillmark-group-members-table',
  imports: [MatButtonModule, MatIconModule, MatTooltipModule],
  templateUrl: './group-members-table.component.html',
  styleUrl: './group-members-table.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GroupMembersTableComponent {
  readonly group = input.required<GroupDto>();
  readonly type = input.required<GroupTarget>();
  readonly removeMember = output<ItemDto>();

  private readonly itemEntityServices = inject(ItemEntityServices);

  /**
   * Runs again when the group, its kind or the cached items change. The members come in the
   * cache's order, and an id without a cached item is left out: with membersIds [3, 1, 9] and
   * items 1, 2 and 3 in the cache, the result is 1 and 3.
   */
  protected readonly members = computed(() => {
    const ids = new Set(this.group().membersIds);
    return this.itemEntityServices
      .of(memberKinds[this.type()])
      .entities()
      .filter(({ id }) => ids.has(id));
  });
}
