/*
 * Renders the comparison for two devices and reads sections and rows from the page, first with all
 * rows and then with differences alone. Opening the camera rule by clicks also shows that the open
 * GPS rule stays open.
 */
import { expect, test } from 'vitest';
import { click, render, setInputs, texts } from '#web/shared/testing/screen';
import { cameraRuleWith, ruleWith } from '../../../testing/schedule-fixtures';
import type { ComparedDevice } from '../schedule-groups';
import { ScheduleCompareComponent } from './schedule-compare.component';

const collars: ComparedDevice[] = [
  {
    id: 1,
    label: 'One',
    schedules: [
      { scheduleType: 'GPS', rules: [ruleWith({ periodLength: 60 })] },
      { scheduleType: 'GPS', userDefined: true, rules: [ruleWith({ startTime: '2000-01-01T00:00:00Z' })] },
      { scheduleType: 'VHF', rules: [ruleWith()] },
      { scheduleType: 'CAMERA', cameraScheduleRules: [cameraRuleWith({ size: 3725 })] },
    ],
  },
  {
    id: 2,
    label: 'Two',
    schedules: [
      { scheduleType: 'GPS', rules: [ruleWith({ skipCount: undefined }, { fixRate: 7230 })] },
      { scheduleType: 'VHF', rules: [ruleWith()] },
      { scheduleType: 'CAMERA', cameraScheduleRules: [cameraRuleWith({ size: 10 })] },
    ],
  },
];

test('differences are marked among all rows, or shown alone', async () => {
  const view = await render(ScheduleCompareComponent, { collars, hideHeaders: true });
  expect(texts('.section')).toEqual(['GPS Schedule', 'Beacon Schedule', 'Camera Schedule']);
  // Only the first section and its first rule start open, so these are rows of the GPS rule.
  expect(texts('.grid-row')).toHaveLength(7);
  // The period length of 60 causes no difference, because the user-defined GPS schedule replaces
  // the one that has it.
  expect(texts('.differing-row span')).toEqual(['Skip Count', '0', '—']);

  await setInputs(view, { showMode: 'differences' });
  await click('Camera Schedule');
  await click('Rule 1');
  expect(texts('.section')).toEqual(['GPS Schedule', 'Camera Schedule']);
  // The video size of 3725 seconds is 3600 + 2 × 60 + 5.
  expect(texts('.grid-row span')).toEqual(['Skip Count', '0', '—', 'Size', '1h 2m 5s', '10s']);
});
