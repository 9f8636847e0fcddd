/*
 * Puts the template editor into a dialog with schedule services of its own. The providers stand on
 * the component, so the nested editor resolves them from here, and what it resets on closing is
 * the dialog's set rather than the shared one.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import type { ScheduleTemplateDto } from '#common/records/schedules/schedule-template';
import { OfflineAlertComponent } from '#web/core/desktop/offline-alert/offline-alert.component';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { TessaryXFileImportService } from '../../schedules/files/tessary-x-file-import.service';
import { provideOwnSchedules } from '../../schedules/schedule-services';
import { EditScheduleTemplateComponent } from '../edit-schedule-template/edit-schedule-template.component';
import type { EditedTemplate } from '../template-types';

export interface ScheduleTemplateModalData {
  /**
   * May be incomplete: the editor starts with an empty name and the admin as owner where these are
   * missing.
   */
  scheduleTemplate: Partial<ScheduleTemplateDto>;
  hideCustomerVisibility?: boolean;
  hideUserId?: boolean;
}

/**
 * Adds a template. Its schedules are its own: a collar that is plugged in meanwhile brings its page beneath the dialog,
 * which loads the collar's into the shared ones.
 */
@Component({
  selector: 'rc-schedule-template-modal',
  imports: [CardComponent, EditScheduleTemplateComponent, MatProgressSpinnerModule, OfflineAlertComponent],
  providers: [provideOwnSchedules(), TessaryXFileImportService],
  templateUrl: './schedule-template-modal.component.html',
  styleUrl: './schedule-template-modal.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScheduleTemplateModalComponent extends DialogContent<ScheduleTemplateModalData, EditedTemplate> {
  /**
   * Resolved from this component's own providers, so it reflects the imports of this dialog and
   * not those of a page beneath it.
   */
  protected readonly isImporting = inject(TessaryXFileImportService).loading;
}
