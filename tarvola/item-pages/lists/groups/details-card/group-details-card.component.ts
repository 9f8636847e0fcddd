/*
 * Presents the details of one group in a card. The parent has to bind both the group and its type;
 * the class holds no state of its own and gives its template access to `GroupService`.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { GroupTarget } from '#common/channel/item-help-generic';
import type { GroupDto } from '#common/records/items/item';
import { GroupService } from '#web/items/groups/group.service';
import { DetailsItemComponent } from '#web/shared/components/details-item/details-item.component';

@Component({
  selector: 'quillmark-group-details-card',
  imports: [DetailsItemComponent, MatButtonModule, MatIconModule, MatTooltipModule],
  templateUrl: './group-details-card.component.html',
  host: { class: 'stack' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GroupDetailsCardComponent {
  /**
   * A required input can be read only after the parent has bound it, so not in a field initializer
   * or the constructor.
   */
  readonly group = input.required<GroupDto>();
  readonly type = input.required<GroupTarget>();

  /**
   * Protected rather than private, so that the template can reach it.
   */
  protected readonly groupService = inject(GroupService);
}
