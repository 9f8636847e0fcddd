/*
 * Ties a checkbox to the selection held in GroupSelectionService, which the template can read as
 * well. Each toggle selects the row's group in the service first and then tells the parent.
 */
import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { MatCheckboxModule } from '@angular/material/checkbox';
import type { GroupDto } from '#common/records/items/item';
import { GroupSelectionService } from '../../../selection/group-selection.service';

/** Marks the one selected group. Unticking does not clear the selection. */
@Component({
  selector: 'table-datatable-groups-checkbox',
  imports: [MatCheckboxModule],
  templateUrl: './datatable-groups-checkbox.component.html',
  styleUrl: '../../shared/checkbox-cell.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableGroupsCheckboxComponent {
  readonly row = input<GroupDto>();

  readonly checkboxToggle = output<boolean>();

  protected readonly groupSelection = inject(GroupSelectionService);

  protected select(group: GroupDto, checked: boolean): void {
    // Called for ticking and unticking alike; the checked state goes only to the output.
    this.groupSelection.selectGroup(group);
    this.checkboxToggle.emit(checked);
  }
}
