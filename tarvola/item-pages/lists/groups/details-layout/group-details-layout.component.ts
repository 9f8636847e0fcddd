/*
 * Lays out the details of a group: its card, its members and the roles of its users. Group, type
 * and width come from the parent, and the width decides the layout: at 800 pixels there is one
 * column, from 801 the host gets the class `two-columns`. The measure is the panel and not the
 * window, so the layout follows the panel when it is resized.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import type { GroupTarget } from '#common/channel/item-help-generic';
import type { GroupDto } from '#common/records/items/item';
import { GroupService } from '#web/items/groups/group.service';
import { ItemService } from '#web/items/item/item.service';
import { PendingRequests } from '#web/items/permission-requests/pending-requests';
import { UserRolesTableComponent } from '#web/items/shares/user-roles-table/user-roles-table.component';
import { UserService } from '#web/items/user/user.service';
import { CardComponent } from '#web/shared/components/card/card.component';
import type { HeaderIconButton } from '#web/shared/components/card/header-icon-button';
import { GroupDetailsCardComponent } from '../details-card/group-details-card.component';
import { GroupMembersTableComponent } from '../members-table/group-members-table.component';

@Component({
  selector: 'quillmark-group-details-layout',
  imports: [CardComponent, GroupDetailsCardComponent, GroupMembersTableComponent, UserRolesTableComponent],
  templateUrl: './group-details-layout.component.html',
  styleUrl: './group-details-layout.component.scss',
  host: { '[class.two-columns]': 'width() > 800' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GroupDetailsLayoutComponent {
  readonly group = input.required<GroupDto>();
  readonly type = input.required<GroupTarget>();
  /** Of the panel, in pixels. */
  readonly width = input.required<number>();

  protected readonly groupService = inject(GroupService);
  protected readonly itemService = inject(ItemService);
  protected readonly email = inject(UserService).email;
  /**
   * Gets the `type` signal itself and a function for the ids, not their values. Required inputs
   * have no value yet while the fields are initialized, and reading them here would throw. It also
   * follows a change of the group this way.
   */
  protected readonly requests = new PendingRequests(this.type, () => [this.group().id]);

  protected readonly memberButtons: HeaderIconButton[] = [
    {
      icon: 'add',
      hoverText: 'Add member',
      // Readers may not add members, so they do not see the button. The role is read at each call,
      // so it fits the group shown at the time.
      doHide: () => this.group().role === 'READER',
      onClick: () => this.groupService.addMemberModal(this.type(), this.group()),
    },
  ];
}
