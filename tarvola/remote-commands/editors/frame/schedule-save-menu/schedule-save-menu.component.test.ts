/*
 * Renders the save menu over a stubbed template store and checks that a late answer to one save
 * leaves a newer name in the field.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { expect, test } from 'vitest';
import { click, find, render, screenProviders, settle, type } from '#web/shared/testing/screen';
import { ScheduleTemplatesProviderService } from '../../../command/schedule-templates-provider';
import { ScheduleServices } from '../../../schedules/schedule-services';
import { ruleWith } from '../../../testing/schedule-fixtures';
import { ScheduleSaveMenuComponent } from './schedule-save-menu.component';

test('the name that is typed while another template is saved stays', async () => {
  // A subject leaves the save pending until the test answers it, so a second name can be typed in
  // between.
  const saved = new Subject<void>();
  const templates = { add: () => saved };
  TestBed.configureTestingModule({
    providers: [screenProviders, { provide: ScheduleTemplatesProviderService, useValue: templates }],
  });
  const { GPS } = TestBed.inject(ScheduleServices);
  GPS.loadRules([ruleWith()]);
  await render(ScheduleSaveMenuComponent, { service: GPS });
  await click('Save as');
  await click('Template');
  await type('input', 'Summer');
  await click('Save Template');
  await type('input', 'Winter');
  // The answer belongs to "Summer" while the field holds "Winter", so the component must neither
  // clear the field nor close the overlay.
  saved.next();
  await settle();
  expect(find<HTMLInputElement>('input').value).toBe('Winter');
});
