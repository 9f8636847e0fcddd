import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { ConvertedScheduleDto } from '#common/records/schedules/schedule-template';
import { failureMessage } from '#web/core/requests/failure-message';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmationDialogComponent } from '#web/shared/dialogs/confirmation-dialog/confirmation-dialog.component';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { ScheduleTemplatesProviderService } from '../../command/schedule-templates-provider';
import { takeChosenFile } from '../../model/chosen-file';
import { scheduleTypeLabel } from '../../model/schedule-types';
import { ScheduleServices } from '../schedule-services';

export const tessaryXFileExtensions: Partial<Record<ScheduleType, string>> = {
  GPS: '.qgsf',
  PROXIMITY: '.qgsf',
  VIRTUAL_FENCE: '.qgsf',
  VHF: '.qbsf',
  COMMUNICATION: '.qcsf',
  CAMERA: '.qisf',
};

export const defaultSkipCountNotSupportedMessage =
  'Default skip count is not supported in TARVOLA. Please confirm that default skip count will be transformed to skip count = 0.';

/** Loads a schedule file of Tessary X into an editor. The cloud does the conversion. */
@Injectable({ providedIn: 'root' })
export class TessaryXFileImportService {
  private readonly templates = inject(ScheduleTemplatesProviderService, { optional: true });
  private readonly schedules = inject(ScheduleServices);
  private readonly snackbar = inject(SnackbarService);
  private readonly dialogService = inject(DialogService);

  readonly loading = signal(false);

  isSupportedScheduleType(type: ScheduleType): boolean {
    return type in tessaryXFileExtensions;
  }

  getAcceptedFileExtension(type: ScheduleType): string | undefined {
    return tessaryXFileExtensions[type];
  }

  canLoad(type: ScheduleType, readonly = false): boolean {
    return this.isSupportedScheduleType(type) && !readonly;
  }

  /** Takes a file input's change event and tells whether rules were loaded. It shows its own notices. */
  async importScheduleFromEvent(event: Event, type: ScheduleType): Promise<boolean> {
    const file = this.isSupportedScheduleType(type) && takeChosenFile(event);
    if (!file) return false;
    const { templates } = this;
    if (!templates) return this.refuse('Tessary+X file import is not available.');

    const lines = await readLines(file).catch(() => undefined);
    if (!lines) return this.refuse(`Unable to read ${file.name}.`);

    this.loading.set(true);
    try {
      const converted = await this.convert((isConfirmed) =>
        firstValueFrom(templates.fromXmlString(type, lines, isConfirmed)),
      );
      return converted !== 'declined' && this.load(type, converted?.schedule, file.name);
    } catch {
      return this.refuse(`Unable to load ${scheduleTypeLabel(type)} schedule from ${file.name}.`);
    } finally {
      this.loading.set(false);
    }
  }

  private async convert(request: (isConfirmed: boolean) => Promise<ConvertedScheduleDto>) {
    try {
      return await request(false);
    } catch (failure) {
      if (!failureMessage(failure).includes(defaultSkipCountNotSupportedMessage)) throw failure;
      return (await this.confirmSkipCount()) ? request(true) : 'declined';
    }
  }

  private confirmSkipCount(): Promise<boolean> {
    return new Promise((resolve) =>
      this.dialogService.open(ConfirmationDialogComponent, {
        data: { title: 'Confirm Skip Count Transformation', message: defaultSkipCountNotSupportedMessage },
        afterConfirm: () => resolve(true),
        afterCancel: () => resolve(false),
      }),
    );
  }

  private load(type: ScheduleType, schedule: ScheduleDto | undefined, fileName: string): boolean {
    const label = scheduleTypeLabel(type);
    if (!this.schedules.loadSchedule(type, schedule)) {
      return this.refuse(`Imported ${type === 'CAMERA' ? 'camera' : label} schedule does not contain any rules.`);
    }
    this.snackbar.success(`Loaded ${label} schedule from ${fileName}.`);
    return true;
  }

  private refuse(message: string): false {
    this.snackbar.error(message);
    return false;
  }
}

async function readLines(file: File): Promise<string[]> {
  const lines = (await file.text()).split('\n');
  return lines.map((line) => line.trim()).filter(Boolean);
}
