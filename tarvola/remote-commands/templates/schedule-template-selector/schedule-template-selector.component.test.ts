/*
 * Checks that the selector offers only templates whose type suits its `scheduleType` input, even
 * when the list can be loaded just once. The real store runs over a stubbed REST service: one
 * refresh fills it, the component sets its filter, and the options are read from the opened panel.
 */
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { expect, test } from 'vitest';
import { AppScheduleTemplatesProviderService } from '../../command/app-schedule-templates-provider.service';
import { ScheduleTemplatesProviderService } from '../../command/schedule-templates-provider';
import { ScheduleTemplatesRestService } from '../../command/schedule-templates-rest.service';
import { ScheduleTemplateSelectorComponent } from './schedule-template-selector.component';

test('templates of another type are not offered while the list cannot be loaded again', async () => {
  const answers = [
    of([
      { id: '1', templateName: 'Beacon by day', schedule: { scheduleType: 'VHF', userDefined: true } },
      { id: '2', templateName: 'Hourly fixes', schedule: { scheduleType: 'GPS', userDefined: true } },
    ]),
  ];
  // `pop` empties the array on the first call, so the second and later calls fail with 'offline'.
  const getScheduleTemplates = () => answers.pop() ?? throwError(() => 'offline');
  TestBed.configureTestingModule({
    providers: [
      { provide: ScheduleTemplatesProviderService, useExisting: AppScheduleTemplatesProviderService },
      { provide: ScheduleTemplatesRestService, useValue: { getScheduleTemplates } },
    ],
  });
  TestBed.inject(ScheduleTemplatesProviderService).refresh().subscribe();
  const fixture = TestBed.createComponent(ScheduleTemplateSelectorComponent);
  // PROXIMITY is the type of neither template; `storedScheduleType` has to turn it into GPS for
  // 'Hourly fixes' to remain.
  fixture.componentRef.setInput('scheduleType', 'PROXIMITY');
  await fixture.whenStable();

  const host: HTMLElement = fixture.nativeElement;
  host.querySelector('input')?.dispatchEvent(new Event('focusin'));
  await fixture.whenStable();

  // The panel is rendered in an overlay outside the host element, hence the search through the
  // whole document.
  const offered = [...document.querySelectorAll('mat-option')].map((option) => option.textContent?.trim());
  expect(offered).toEqual(['Hourly fixes']);
});
