import { CdkTrapFocus } from '@angular/cdk/a11y';
import { OverlayModule } from '@angular/cdk/overlay';
import { ChangeDetectionStrategy, Component, computed, inject, input, output, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatMenuModule } from '@angular/material/menu';
import { filter, from, map, tap } from 'rxjs';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleTemplateDto } from '#common/records/schedules/schedule-template';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { importScheduleJson } from '../../../model/schedule-json';
import { TessaryXFileImportService } from '../../../schedules/files/tessary-x-file-import.service';
import { ScheduleServices } from '../../../schedules/schedule-services';
import { ScheduleTemplateSelectorComponent } from '../../../templates/schedule-template-selector/schedule-template-selector.component';

const ruleTexts = {
  template: 'Template',
  json: 'JSON',
  tessaryX: 'Tessary+X file',
  noRules: 'Imported schedule does not contain any rules.',
};
const cameraTexts = {
  template: 'Load from Template',
  json: 'Import JSON',
  tessaryX: 'Load Tessary+X file',
  noRules: 'Imported schedule does not contain any camera rules.',
};

/** "Load Schedule"; nothing when no source is offered. It loads files itself and leaves a template to its editor. */
@Component({
  selector: 'rc-schedule-load-menu',
  imports: [
    CdkTrapFocus,
    MatButtonModule,
    MatIconModule,
    MatMenuModule,
    OverlayModule,
    ScheduleTemplateSelectorComponent,
  ],
  templateUrl: './schedule-load-menu.component.html',
  styleUrl: './schedule-load-menu.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScheduleLoadMenuComponent {
  private readonly schedules = inject(ScheduleServices);
  private readonly snackbar = inject(SnackbarService);
  protected readonly fileImport = inject(TessaryXFileImportService);

  readonly scheduleType = input.required<ScheduleType>();
  readonly showTemplates = input(false);
  readonly showJson = input(true);
  readonly showTessaryXFile = input(false);
  readonly disabled = input(false);

  readonly templateSelected = output<ScheduleTemplateDto>();

  protected readonly isSelectorOpen = signal(false);
  protected readonly texts = computed(() => (this.scheduleType() === 'CAMERA' ? cameraTexts : ruleTexts));

  protected onTemplateSelected(template: ScheduleTemplateDto): void {
    this.isSelectorOpen.set(false);
    this.templateSelected.emit(template);
  }

  protected onImportJsonSelected(event: Event): void {
    const type = this.scheduleType();
    const schedule$ = from(importScheduleJson(event, type)).pipe(
      tap(({ error }) => error && this.snackbar.error(error)),
      filter(({ schedule }) => schedule !== undefined),
      map(({ schedule }) => schedule),
    );
    this.schedules.loadSchedule(type, schedule$).subscribe((isLoaded) => {
      if (isLoaded) this.snackbar.success(`Imported ${type} schedule from JSON.`);
      else if (isLoaded === false) this.snackbar.error(this.texts().noRules);
    });
  }
}
