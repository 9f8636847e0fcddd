/*
 * Lets the user export a schedule as a JSON file or store it as a template under a typed name.
 * Both handlers take the schedule from the given service when they run, so later edits there do
 * not reach a save that has started. The name, the open overlay and the running request are
 * signals of this component, and the first and last of them decide whether a save may start. A
 * successful save closes the overlay only while its own name still stands in the field.
 */
import { CdkTrapFocus } from '@angular/cdk/a11y';
import { OverlayModule } from '@angular/cdk/overlay';
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatMenuModule } from '@angular/material/menu';
import { catchError, EMPTY, finalize } from 'rxjs';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { ScheduleTemplatesProviderService } from '../../../command/schedule-templates-provider';
import { exportScheduleJsonFile } from '../../../model/schedule-json';
import type { AnyScheduleService } from '../any-schedule-service';

const ruleTexts = { template: 'Template', json: 'JSON' };
const cameraTexts = { template: 'Save as Template', json: 'Export JSON' };

/** "Save as"; nothing until the schedule is complete and valid. */
@Component({
  selector: 'rc-schedule-save-menu',
  imports: [CdkTrapFocus, FormsModule, MatButtonModule, MatIconModule, MatInputModule, MatMenuModule, OverlayModule],
  templateUrl: './schedule-save-menu.component.html',
  styleUrl: './schedule-save-menu.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScheduleSaveMenuComponent {
  /**
   * Optional, so the menu also works where no template store is provided; confirming a template
   * then does nothing.
   */
  private readonly templates = inject(ScheduleTemplatesProviderService, { optional: true });
  private readonly snackbar = inject(SnackbarService);

  readonly service = input.required<AnyScheduleService>();
  readonly showTemplate = input(true);

  protected readonly isNameOpen = signal(false);
  protected readonly templateName = signal('');
  private readonly isSaving = signal(false);

  protected readonly texts = computed(() => (this.service().scheduleType === 'CAMERA' ? cameraTexts : ruleTexts));
  /**
   * A name of spaces alone does not count, and a pending request blocks a second one.
   */
  protected readonly canSave = computed(() => this.templateName().trim() !== '' && !this.isSaving());
  /**
   * One usable entry is enough: with templates shown, a complete and valid schedule is offered
   * even if it cannot be exported.
   */
  protected readonly isOffered = computed(() => {
    const service = this.service();
    return service.isFilled() && service.isValid() && (this.showTemplate() || service.canExport());
  });

  protected onExportJson(): void {
    exportScheduleJsonFile(this.service().toSchedule());
  }

  /** After a failure, which the road has shown, the overlay stays open with the name. */
  protected onConfirmSaveTemplate(): void {
    if (!this.templates || !this.canSave()) return;
    // Kept apart from the signal, which may hold another name by the time the answer arrives.
    const templateName = this.templateName();
    // Set before the request starts and reset by finalize on completion or failure. A failed save
    // becomes an empty stream, so the success steps below are skipped.
    this.isSaving.set(true);
    this.templates
      .add({ templateName, schedule: this.service().toSchedule() })
      .pipe(
        catchError(() => EMPTY),
        finalize(() => this.isSaving.set(false)),
      )
      .subscribe(() => {
        this.snackbar.success(`Template "${templateName}" saved successfully`);
        // Another name has been typed for the next template.
        if (this.templateName() !== templateName) return;
        this.isNameOpen.set(false);
        this.templateName.set('');
      });
  }
}
