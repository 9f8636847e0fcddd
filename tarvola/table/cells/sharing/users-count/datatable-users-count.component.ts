import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import type { ItemDto } from '#common/records/items/item';
import { Translator } from '#web/shared/format/translator';
import { HoverCardComponent } from '../../shared/hover-card/hover-card.component';

/** How many users an item is shared with and, on hover, who they are. */
@Component({
  selector: 'table-datatable-users-count',
  imports: [HoverCardComponent],
  templateUrl: './datatable-users-count.component.html',
  styleUrl: './datatable-users-count.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableUsersCountComponent {
  readonly row = input<Pick<ItemDto, 'shares'>>();

  protected readonly roleText = Translator.role;
  protected readonly shares = computed(() => this.row()?.shares ?? []);

  /** A no-break space lines one digit up with two. */
  protected readonly count = computed(() => {
    const count = this.row()?.shares?.length;
    return count === undefined ? '' : `${count < 10 ? '\u00a0' : ''}${count || ''}`;
  });
}
