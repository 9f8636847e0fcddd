/*
 * Renders the template editor with GPS templates and checks which edits survive when the template
 * arrives again, and when saving is possible. The test takes the GPS service from the same
 * injector as the editor, so a rule changed directly on it counts as an edit made on the screen.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test } from 'vitest';
import { click, control, find, render, screenProviders, setInputs, type } from '#web/shared/testing/screen';
import { AppScheduleTemplatesProviderService } from '../../command/app-schedule-templates-provider.service';
import { ScheduleTemplatesProviderService } from '../../command/schedule-templates-provider';
import { ScheduleServices } from '../../schedules/schedule-services';
import { ruleWith } from '../../testing/schedule-fixtures';
import { EditScheduleTemplateComponent } from './edit-schedule-template.component';

const template = (templateName: string, fixRate: number) => ({
  templateName,
  schedule: { scheduleType: 'GPS', userDefined: true, rules: [ruleWith({}, { fixRate })] },
});

beforeEach(() => {
  TestBed.configureTestingModule({
    providers: [
      screenProviders,
      { provide: ScheduleTemplatesProviderService, useExisting: AppScheduleTemplatesProviderService },
    ],
  });
});

test('what is edited while a template is saved outlasts the answer, which replaces the rest', async () => {
  const { GPS } = TestBed.inject(ScheduleServices);
  const shown = () => [find<HTMLInputElement>('input').value, GPS.toSchedule().rules];
  const fixture = await render(EditScheduleTemplateComponent, { scheduleTemplate: template('Elk', 900) });
  await type('input', 'Elk II');
  // Only the name has been edited, so it stays, while the untouched rate follows the input from
  // 900 to 1800.
  await setInputs(fixture, { scheduleTemplate: template('Elk', 1800) });
  expect(shown()).toEqual(['Elk II', [ruleWith({}, { fixRate: 1800 })]]);

  GPS.updateRule(0, ruleWith({}, { fixRate: 3600 }));
  // The input has caught up with the name, as after a save. The rate of 3600 was set later and
  // outlasts the 1800 that arrives.
  await setInputs(fixture, { scheduleTemplate: template('Elk II', 1800) });
  expect(shown()).toEqual(['Elk II', [ruleWith({}, { fixRate: 3600 })]]);
  // The name no longer differs from the last input, so Wolf replaces it. The arriving rate equals
  // the edited one, which leaves nothing unsaved.
  await setInputs(fixture, { scheduleTemplate: template('Wolf', 3600) });
  expect(fixture.componentInstance.hasUnsavedChanges()).toBe(false);
  expect(shown()).toEqual(['Wolf', [ruleWith({}, { fixRate: 3600 })]]);
});

test('a template can be saved as it is, but not with a rule that has lost its sequences', async () => {
  await render(EditScheduleTemplateComponent, { scheduleTemplate: template('Elk', 900) });
  expect(control('Save Changes')).toHaveProperty('disabled', false);
  await click(find('rc-rule-repeat button'));
  // The new repeat interval leaves the rule without sequences, which blocks saving until one is
  // added.
  await click('Weekly');
  await click('Close');
  expect(control('Save Changes')).toHaveProperty('disabled', true);
  await click('Add Sequence');
  expect(control('Save Changes')).toHaveProperty('disabled', false);
});
