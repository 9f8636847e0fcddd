/*
 * Binds the editing views to the view-model that an ancestor provides under the token. The
 * view-model holds the edits and decides which tabs exist, so this component keeps no state
 * besides the preview switch.
 */
import { ChangeDetectionStrategy, Component, inject, model } from '@angular/core';
import { ParameterViewComponent } from '#web/parameters/view/parameter-view.component';
import { DropoffScheduleComponent } from '../../command/drop-off/drop-off-schedule/drop-off-schedule.component';
import { ParametersIdentifierService } from '../../command/parameters-identifier.service';
import { ScheduleViewComponent } from '../../schedules/schedule-view/schedule-view.component';
import { REMOTE_COMMAND_MODAL_SERVICE } from '../remote-command-modal-view-model';

/** The tabs of the remote-command dialog: parameters, schedules, the fence map and the drop-offs. */
@Component({
  selector: 'rc-command-editor',
  imports: [DropoffScheduleComponent, ParameterViewComponent, ScheduleViewComponent],
  templateUrl: './command-editor.component.html',
  styleUrl: './command-editor.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CommandEditorComponent {
  /**
   * A model, so a parent can bind it both ways; without a binding the previews start out shown.
   */
  readonly showPreview = model(true);

  /**
   * Injection fails if no ancestor provides the token, so the editor cannot stand outside a
   * remote-command dialog.
   */
  protected readonly viewModel = inject(REMOTE_COMMAND_MODAL_SERVICE);
  protected readonly builder = this.viewModel.builder;
  protected readonly presetPatternParameter = inject(ParametersIdentifierService).presetPatternParameter;
}
