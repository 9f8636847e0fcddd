/*
 * Runs schedules through export and import, and checks which texts are refused with which message
 * and how file names are built.
 */
import { expect, test } from 'vitest';
import { fileChoice, ruleWith } from '../testing/schedule-fixtures';
import { importScheduleJson, scheduleJsonFileName, toScheduleJsonExport } from './schedule-json';

test('an export loads into the editor of any GPS-like type, and no other', async () => {
  const text = JSON.stringify(
    toScheduleJsonExport({ scheduleType: 'PROXIMITY', userDefined: true, rules: [ruleWith()] }),
  );
  // PROXIMITY and VIRTUAL_FENCE are both stored as GPS, so the types match. The export has dropped
  // `userDefined`.
  expect(await importScheduleJson(fileChoice(text), 'VIRTUAL_FENCE')).toEqual({
    schedule: { scheduleType: 'GPS', rules: [ruleWith()] },
  });
  expect(await importScheduleJson(fileChoice(text), 'DUVRIN_GPS')).toEqual({
    error: 'Imported schedule type "GPS" does not match "DUVRIN_GPS".',
  });
});

// A null `skipCount` counts as absent. The version 2 file is not unwrapped, and its outer object
// has no `scheduleType`. Only text that is not JSON gives the last message.
test.each([
  ['{"scheduleType":"GPS","userDefined":true,"rules":[{"id":4,"skipCount":null}]}', undefined],
  ['{"version":2,"source":"remote-commands","schedule":{"scheduleType":"GPS"}}', 'Invalid schedule JSON file.'],
  ['{"scheduleType":"GPS","rules":[{"sequences":"many"}]}', 'Invalid schedule JSON file.'],
  ['null', 'Invalid schedule JSON file.'],
  ['<xml/>', 'Unable to import schedule JSON file.'],
])('importing %s gives the error %s', async (text, error) => {
  expect((await importScheduleJson(fileChoice(text), 'GPS')).error).toBe(error);
});

// In the last case the joined text is one run of replaced characters, so nothing remains and the
// fallback name is used.
test.each([
  ['GPS', ' Summer 2024 / Elk ', 'Summer-2024-Elk-GPS'],
  ['DUVRIN_GPS', '  ', 'DUVRIN_GPS'],
  ['../', undefined, 'schedule'],
])('type %s named %j is saved as %s', (type, name, base) => {
  expect(scheduleJsonFileName(type, name)).toBe(base);
});
