/*
 * Turns a group's member ids into chips and offers the members that can still join. Both lists
 * derive from the same id set, so an id in the group is a chip and not an option. An addition is
 * emitted at once, while a removal first goes through a confirmation dialog. Either way the parent
 * receives a whole group, and the chips change only when it passes a new group input.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, Output } from '@angular/core';
import type { GroupDto } from '#common/records/items/item';
import { AnswerOutput } from '#web/shared/dialog/answer-output';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { TableCollapseService } from '../../../selection/table-collapse.service';
import { chipOf, optionOf } from '../chip-entries';
import { ChipsCellComponent } from '../chips-cell/chips-cell.component';
import { confirmMemberRemoval, type GroupMember, type GroupUpdate, withMember } from '../group-membership';

/** The members of a group. */
@Component({
  selector: 'table-member-chips-cell',
  imports: [ChipsCellComponent],
  templateUrl: './member-chips-cell.component.html',
  styleUrl: '../chips-host.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MemberChipsCellComponent {
  readonly group = input<GroupDto>();
  readonly members = input<readonly GroupMember[]>();

  @Output() readonly updateGroup = new AnswerOutput<GroupUpdate>();

  protected readonly collapseService = inject(TableCollapseService);
  private readonly dialogService = inject(DialogService);

  private readonly memberIds = computed(() => new Set(this.group()?.membersIds));

  protected readonly items = computed(() => {
    const membersById = new Map(this.members()?.map((member) => [member.id, member]));
    // An id without an entry in members, for instance before that list has arrived, still gives a
    // chip that carries the bare id, which is enough to remove it.
    return Array.from(this.memberIds(), (id) => {
      const member: GroupMember = membersById.get(id) ?? { id };
      return chipOf(id, member.name, member);
    });
  });

  /**
   * The role matters only here: a reader is not offered, but one already in the group keeps the
   * chip.
   */
  protected readonly options = computed(() =>
    (this.members() ?? [])
      .filter(({ id, role }) => !this.memberIds().has(id) && role !== 'READER')
      .map((member) => optionOf(member.id, member.name, member)),
  );

  protected onSelected(group: GroupDto, member: GroupMember): void {
    this.updateGroup.emit(withMember(group, member.id));
  }

  protected onRemove(group: GroupDto, member: GroupMember): void {
    // Read again on confirmation, so a group input that changed while the dialog was open is not
    // overwritten with the older state; the clicked group serves only if the input is undefined by
    // then.
    const current = () => this.group() ?? group;
    confirmMemberRemoval(this.dialogService, current, member, (update) => this.updateGroup.emit(update));
  }
}
