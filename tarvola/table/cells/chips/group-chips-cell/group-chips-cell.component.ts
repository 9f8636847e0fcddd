/*
 * Shows the groups of one member as chips and turns edits into updates of whole groups. Joining
 * emits the group with the member added, an unknown name emits a new group, and leaving asks first
 * and then emits an update or a deletion. The component changes no list itself: chips and
 * suggestions are derived from its inputs and follow when those change.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output, Output } from '@angular/core';
import type { GroupDto } from '#common/records/items/item';
import { AnswerOutput } from '#web/shared/dialog/answer-output';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { TableCollapseService } from '../../../selection/table-collapse.service';
import { chipOf, joinedLabels, optionOf } from '../chip-entries';
import { ChipsCellComponent } from '../chips-cell/chips-cell.component';
import { confirmMemberRemoval, type GroupMember, type GroupUpdate, withMember } from '../group-membership';

/**
 * `Required` makes the four fields mandatory even where GroupDto leaves them optional, and the
 * null id sets a new group apart from an existing one.
 */
export type NewGroup = Required<Pick<GroupDto, 'name' | 'label' | 'description' | 'membersIds'>> & { id: null };

/** The groups that an animal, a collar or a trap belongs to. */
@Component({
  selector: 'table-group-chips-cell',
  imports: [ChipsCellComponent],
  templateUrl: './group-chips-cell.component.html',
  styleUrl: '../chips-host.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GroupChipsCellComponent {
  readonly member = input<GroupMember>();
  readonly groupsWithMember = input<readonly GroupDto[]>();
  readonly groups = input<readonly GroupDto[]>();
  readonly isCompactModeActivated = input(false);

  readonly addGroup = output<NewGroup>();
  @Output() readonly updateGroup = new AnswerOutput<GroupUpdate>();
  /** The update would leave the group empty. */
  @Output() readonly deleteGroup = new AnswerOutput<GroupUpdate>();

  protected readonly collapseService = inject(TableCollapseService);
  private readonly dialogService = inject(DialogService);

  protected readonly items = computed(() =>
    (this.groupsWithMember() ?? []).map((group) => chipOf(group.id, group.name, group)),
  );
  /**
   * Holds the full names, the first one included, since shortening happens later in the shared
   * cell.
   */
  protected readonly overflowTooltip = computed(() => joinedLabels(this.items()));

  protected readonly options = computed(() => {
    // Chip ids are group ids, so a group the member already belongs to is not offered again, nor
    // is one held as READER.
    const joined = new Set(this.items().map(({ id }) => id));
    return (this.groups() ?? [])
      .filter(({ id, role }) => !joined.has(id) && role !== 'READER')
      .map((group) => optionOf(group.id, group.name, group));
  });

  /** Two groups of one name could not be told apart. */
  protected onAdd(name: string, member: GroupMember): void {
    // The match is exact, capitals included, and the first of several namesakes wins; another one
    // has to be picked from the suggestions.
    const offered = this.options().find(({ label }) => label === name);
    if (offered) this.onSelected(offered.data, member);
    else this.addGroup.emit({ id: null, name, label: '', description: '', membersIds: [member.id] });
  }

  protected onSelected(group: GroupDto, member: GroupMember): void {
    // The member's id is put into the group's list, so [9] becomes [9, 7] for member 7.
    this.updateGroup.emit(withMember(group, member.id));
  }

  protected onRemove(group: GroupDto, member: GroupMember): void {
    // The output is chosen once the dialog has built the update: members left over mean
    // `updateGroup`, an empty list means `deleteGroup`.
    confirmMemberRemoval(
      this.dialogService,
      () => group,
      member,
      (update) => (update.membersIds?.length ? this.updateGroup : this.deleteGroup).emit(update),
    );
  }
}
