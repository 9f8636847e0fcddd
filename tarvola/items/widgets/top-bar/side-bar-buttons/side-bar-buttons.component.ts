/*
 * Connects the shared side bar and table selection to a small group of buttons. The item comes
 * from the parent, while the two services tell whether the buttons apply and what is selected in
 * the table.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { ItemTarget } from '#common/records/enumerations/item';
import { SideBarService } from '#web/shared/layout/side-bar.service';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { OpenDetailsButtonComponent } from '../open-details-button/open-details-button.component';

/** What a top bar offers only while it stands in the side bar of a list page. */
@Component({
  selector: 'quillmark-side-bar-buttons',
  imports: [MatButtonModule, MatIconModule, MatTooltipModule, OpenDetailsButtonComponent],
  templateUrl: './side-bar-buttons.component.html',
  host: { style: 'display: flex' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SideBarButtonsComponent {
  /**
   * This and the next two inputs have the same names and types as those of the open-details
   * button, down to the default tooltip.
   */
  readonly kind = input.required<ItemTarget>();
  readonly itemId = input.required<number>();
  readonly browserTooltip = input('Open in new tab');

  protected readonly isInSideBar = inject(SideBarService).isOn;
  /**
   * Belongs to the service, so the buttons and the table work on one selection and no copy has to
   * be kept in step.
   */
  protected readonly selection = inject(TableSelectionService).singleSelection;
}
