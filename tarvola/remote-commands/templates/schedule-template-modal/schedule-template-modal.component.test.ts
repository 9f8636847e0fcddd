/*
 * Opens the dialog for a new template, loads a collar's schedule into the shared services while it
 * is open, and then creates the template. The dialog must return its own rate of 900 and the
 * shared GPS service must still hold the collar's 3600.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { click, openDialog, screenProviders, settle } from '#web/shared/testing/screen';
import { AppScheduleTemplatesProviderService } from '../../command/app-schedule-templates-provider.service';
import { ScheduleTemplatesProviderService } from '../../command/schedule-templates-provider';
import { ScheduleServices } from '../../schedules/schedule-services';
import { ruleWith } from '../../testing/schedule-fixtures';
import { ScheduleTemplateModalComponent } from './schedule-template-modal.component';

const schedule = (fixRate: number, scheduleType: ScheduleType = 'GPS'): ScheduleDto => ({
  scheduleType,
  userDefined: true,
  rules: [ruleWith({}, { fixRate })],
});

// With GPS both sides use the same type and would overwrite each other in a common service; the
// other type covers a template that differs from the collar.
test.each(['GPS', 'DUVRIN_GPS'] as const)(
  'a new %s template and the editor of a collar that is plugged in meanwhile leave each other alone',
  async (type) => {
    TestBed.configureTestingModule({
      providers: [
        screenProviders,
        { provide: ScheduleTemplatesProviderService, useExisting: AppScheduleTemplatesProviderService },
      ],
    });
    const scheduleTemplate = { templateName: 'Elk', schedule: schedule(900, type) };
    const { result } = await openDialog(ScheduleTemplateModalComponent, { scheduleTemplate });

    const ofCollar = TestBed.inject(ScheduleServices);
    ofCollar.initializeSchedules([schedule(3600)], { isConnected: true });
    // Effects set off by the load get to run before the template is created, so any influence on
    // the dialog would show in its result.
    await settle();
    await click('Create');

    expect(await result()).toMatchObject(scheduleTemplate);
    expect(ofCollar.GPS.toDeviceSchedule()).toEqual(schedule(3600));
  },
);
