/*
 * Holds the selected group for the whole application and tells by id whether a group is the
 * selected one.
 */
import { Injectable, signal } from '@angular/core';
import type { GroupDto } from '#common/records/items/item';

@Injectable({ providedIn: 'root' })
export class GroupSelectionService {
  readonly selectedGroup = signal<GroupDto | undefined>(undefined);

  selectGroup(group: GroupDto | undefined): void {
    // The copy is a new reference, so selecting the same object again still notifies; undefined
    // clears the selection.
    this.selectedGroup.set(group && { ...group });
  }

  /** Notifies only when the group's contents differ. */
  updateGroup(group: GroupDto | undefined): void {
    if (JSON.stringify(group) !== JSON.stringify(this.selectedGroup())) this.selectGroup(group);
  }

  isSelected(id: number): boolean {
    return this.selectedGroup()?.id === id;
  }
}
