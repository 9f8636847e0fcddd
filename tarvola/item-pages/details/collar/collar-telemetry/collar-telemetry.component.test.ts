/*
 * Makes sure that a fresh record of the same collar disturbs neither a command being edited
 * elsewhere nor the way the telemetry view has been folded. Both tests render the component,
 * change something and then set a new collar object with the same id.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { user } from '#web/parameters/testing/parameter-records';
import { ScheduleServices } from '#web/remote-commands/schedules/schedule-services';
import { ruleWith } from '#web/remote-commands/testing/schedule-fixtures';
import { click, control, render, setInputs } from '#web/shared/testing/screen';
import { frameProviders } from '#web/shell/testing/frame-providers';
import { CollarTelemetryComponent } from './collar-telemetry.component';

test('a collar that is read anew leaves the command alone that is edited above it', async () => {
  TestBed.configureTestingModule({ providers: [frameProviders()] });
  const view = await render(CollarTelemetryComponent, { collar: { id: 1 } });
  // These come from the test bed's injector and stand for the editor. The component lists a
  // ParameterDataService among its own providers, so it should not touch this one.
  const [parameters, schedules] = [TestBed.inject(ParameterDataService), TestBed.inject(ScheduleServices)];
  parameters.record(user('power', '2'));
  schedules.GPS.onClickAddRule();

  // The id stays 1 but the object is new, so the component's effect runs again. The edited value 2
  // has to survive that.
  await setInputs(view, { collar: { id: 1, name: 'Elk' } });
  expect(parameters.changedParameterDataList()).toEqual([user('power', '2')]);
  expect(schedules.editedServices()).toEqual([schedules.GPS]);
});

test('a collapsed rule stays collapsed when its collar arrives anew', async () => {
  TestBed.configureTestingModule({ providers: [frameProviders()] });
  const collar = { id: 1, schedules: [{ scheduleType: 'GPS', rules: [ruleWith()] }] };
  const view = await render(CollarTelemetryComponent, { collar });
  await click('Collapse rule 1');
  // Only the collar object and its name are new; the spread keeps the very same schedules array.
  await setInputs(view, { collar: { ...collar, name: 'Elk' } });
  // The button's label tells the state: one that offers to expand belongs to a collapsed rule.
  expect(control('Expand rule 1')).toBeDefined();
});
