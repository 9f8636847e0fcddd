/*
 * Prepares the ids for the hover card by pairing each with its role and sorting them, so that the
 * strongest roles come first.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { isShareRole, roleRank } from '#web/shared/roles/share-roles';
import { HoverCardComponent } from '../../shared/hover-card/hover-card.component';

export interface MemberCountRow {
  memberCount?: number | string;
  collarIds?: readonly number[];
  collarRoles?: Readonly<Record<string, string | undefined>>;
}

/** A number of items and, on hover, their ids in the colours of the roles held on them. */
@Component({
  selector: 'table-datatable-tooltip',
  imports: [HoverCardComponent],
  templateUrl: './datatable-ids-tooltip.component.html',
  styleUrl: './datatable-ids-tooltip.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableIdsTooltipComponent {
  readonly row = input<MemberCountRow>();

  protected readonly sortedCollars = computed(() => {
    // Without a role map the roles stay undefined; with one, a missing or unknown role becomes
    // "NONE".
    const roles = this.row()?.collarRoles;
    // Equal ranks are ordered by descending id, so 3, 7, 5 becomes 7, 5, 3. Sorting in place is
    // fine here, because map() has made a new array.
    return (this.row()?.collarIds ?? [])
      .map((id) => ({ id, role: roles && (isShareRole(roles[id]) ? roles[id] : 'NONE') }))
      .sort((first, second) => roleRank(second.role) - roleRank(first.role) || second.id - first.id);
  });
}
