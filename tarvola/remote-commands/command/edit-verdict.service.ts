import { inject, Injectable } from '@angular/core';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { type EditedCatalogue, refusedEdit } from '#web/parameters/view/value/validation-message';
import { ScheduleConstraintErrorsService } from '../schedules/schedule-constraint-errors.service';
import { ScheduleServices } from '../schedules/schedule-services';
import { RemoteCommandsService } from './remote-commands.service';

/**
 * Whether the edits in the shared stores may leave. Every road to a device asks here: commands to the cloud and to a
 * terminal, and writes to one connected device or to several.
 */
@Injectable({ providedIn: 'root' })
export class EditVerdictService {
  private readonly parameterStore = inject(ParameterDataService);
  private readonly schedules = inject(ScheduleServices);
  private readonly constraints = inject(ScheduleConstraintErrorsService);
  private readonly remoteCommands = inject(RemoteCommandsService);

  /** Names the first parameter or schedule that cannot be sent, and says why. */
  objection(catalogue: EditedCatalogue): string | undefined {
    return (
      refusedEdit(this.parameterStore.changedParameterDataList(), catalogue) ??
      this.schedules.objection() ??
      this.constraints.orbethCedarGlobalstarError() ??
      this.remoteCommands.objection()
    );
  }
}
