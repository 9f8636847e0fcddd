/*
 * Drives the whole camera schedule editor through its rendered screen, with the schedule services
 * behind it. The helper show loads rules and renders the component, and edit works one pop-up from
 * opening to closing. The tests then compare three views of the result: the stored rule, the
 * schedules ready to be sent, and the texts on screen. Most expected numbers follow from the
 * limits and unit conversions of the editors.
 */
import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { By } from '@angular/platform-browser';
import { beforeEach, expect, test } from 'vitest';
import type { CameraScheduleRuleDto } from '#common/records/schedules/schedule';
import { click, control, find, press, render, screenProviders, settle, texts, type } from '#web/shared/testing/screen';
import { ScheduleServices } from '../../../schedules/schedule-services';
import { cameraRuleWith } from '../../../testing/schedule-fixtures';
import { ScheduleLoadMenuComponent } from '../../frame/schedule-load-menu/schedule-load-menu.component';
import { CameraScheduleComponent } from './camera-schedule.component';

beforeEach(() => {
  TestBed.configureTestingModule({ providers: [screenProviders, provideHttpClient()] });
});

/**
 * Without rules, undefined goes to initializeSchedules and the editor starts with no loaded
 * schedule. The formats offered are 1 for videos and 7 for photos, which several tests rely on.
 */
async function show(rules?: CameraScheduleRuleDto[], inputs: Record<string, unknown> = {}) {
  const schedules = TestBed.inject(ScheduleServices);
  schedules.initializeSchedules(rules && [{ scheduleType: 'CAMERA', userDefined: true, cameraScheduleRules: rules }]);
  const view = await render(CameraScheduleComponent, {
    videoFormatsOptions: [{ value: 1, label: 'HD' }],
    photoFormatsOptions: [{ value: 7, label: '5 MP' }],
    ...inputs,
  });
  // A function rather than a value, since edits replace the stored rule and a copy taken here
  // would go stale.
  return { schedules, view, stored: () => schedules.CAMERA.ruleList()[0] };
}

const item = (label: string) => `[data-testid="header-item-${label}"]`;
const field = (label: string) => `[data-testid="header-field-${label}"]`;

/**
 * Start and End are found by their heading, the other items by test id. The choice is clicked
 * before the fields are typed, because a choice such as "Temporary" can bring up the fields that
 * follow.
 */
async function edit(label: string, values: Record<string, string>, choice?: string) {
  await click(find(['Start', 'End'].includes(label) ? `[heading=${label}] button` : item(label)));
  if (choice) await click(choice);
  for (const [name, text] of Object.entries(values)) await type(field(name), text);
  await click('Close');
}

test('a weekly photo rule is stored as entered, and is sent only once it has a format', async () => {
  const { schedules } = await show();
  await click('Add Rule');
  await edit('Duration', { 'Start date': '2030-03-04', 'End date': '2030-04-15' }, 'Temporary');
  await edit('Repeat Interval', {}, 'Weekly');
  await edit('Start', { Hour: '8' });
  // From 8 to 10 o'clock makes the onTime of 7200 seconds expected below.
  await edit('End', { Hour: '10' });
  await edit('Mode', {}, 'Photo');
  // Four minutes are over the limit for the photo interval, which is why 180 seconds are stored.
  await edit('Count', { Count: '3', Minutes: '4' });
  await edit('Additional Condition', {}, 'No Proximity');
  // Everything but the format is set by now, so an empty result shows that the format alone holds
  // the rule back.
  expect(schedules.filledSchedules()).toEqual([]);
  await click(find(item('Format')));
  await click('5 MP');

  // The start date and the start hour merge into startTime, while endTime runs to the last second
  // of the chosen end date.
  expect(schedules.filledSchedules()[0].cameraScheduleRules).toMatchObject([
    {
      startTime: '2030-03-04T08:00:00Z',
      endTime: '2030-04-15T23:59:59Z',
      cycleTime: 604_800,
      onTime: 7200,
      cameraScheduleRuleType: 'PICTURE',
      size: 3,
      pictureInterval: 180,
      cameraFormatId: 7,
      ruleOnlyValidOnProximityState: false,
      ruleOnlyValidOnNoProximityState: true,
    },
  ]);
  await click('Collapse rule 1');
  expect(texts('.summary span:not([aria-hidden])')).toEqual([
    '2030-03-04 -> 2030-04-15',
    'Weekly',
    'PICTURE 3 / 3 min 5 MP',
    'TIMER 2h no proximity',
  ]);
  // 4 March 2030 is a Monday, so the weekday of a weekly window comes from the start date.
  expect(texts('.content > button')[0]).toContain('Mon 08:00 -> Mon 10:00');
});

test('"Custom" stays chosen until another rule is loaded, and a shorter cycle caps the window', async () => {
  const { schedules, stored } = await show([cameraRuleWith()]);
  await edit('Repeat Interval', {}, 'Custom');
  // This edit writes a new rule object without touching the cycle. "Custom" must survive it, so
  // the text stays 7d and does not become Weekly.
  await edit('Video Length', { Seconds: '20' });
  expect(texts(item('Repeat Interval'))).toEqual(['7d']);
  await edit('Repeat Interval', { Day: '2', Hour: '5' });
  await edit('Repeat Interval', { Day: '1', Hour: '20' });
  // One day and 20 hours are 44 hours, or 158,400 seconds. The window may not outlast the cycle
  // and is cut to the same length.
  expect(stored()).toMatchObject({ cycleTime: 158_400, onTime: 158_400 });
  await edit('Repeat Interval', { Day: '0', Hour: '3' });
  expect(stored()).toMatchObject({ cycleTime: 10_800, onTime: 10_800 });
  // Seven days are the 604,800 seconds of Weekly, yet the text stays 7d because they were typed
  // under "Custom".
  await edit('Repeat Interval', { Day: '7', Hour: '0' });
  expect(texts(item('Repeat Interval'))).toEqual(['7d']);

  // The same cycle of 604,800 seconds, but in a rule that was loaded and not typed, reads as
  // Weekly.
  schedules.CAMERA.loadRules([cameraRuleWith({ cycleTime: 604_800 })]);
  await settle();
  expect(texts(item('Repeat Interval'))).toEqual(['Weekly']);
});

// Each row holds the item, the changes to the stored rule, the typed fields and the text expected
// afterwards. Values out of range are cut, not refused: 45 days and 23 hours end at 45d 12h 15m,
// which is 65,535 minutes. The 30 hours of the last row are within range and merely read as 1d 6h.
test.each<[string, Partial<CameraScheduleRuleDto>, Record<string, string>, string]>([
  ['Video Length', {}, { Hours: '2' }, '1h'],
  ['Video Length', {}, { Seconds: '' }, '5 sec'],
  ['Count', { cameraScheduleRuleType: 'PICTURE' }, { Count: '-4' }, '1'],
  ['Count', { cameraScheduleRuleType: 'PICTURE' }, { Count: '500' }, '100 / 15 sec'],
  ['Time Interval', {}, { Hours: '23', Days: '45' }, '45d 12h 15m'],
  ['Time Interval', {}, { Hours: '0' }, '1 min'],
  ['Skip Count', { cameraScheduleRuleMainTrigger: 'GPS' }, { 'Skip Count': '20' }, '15'],
  ['Lock Time', { cameraScheduleRuleMainTrigger: 'PROXIMITY_PRELIMANARY' }, { Hours: '30' }, '1d 6h'],
])('%s of %j typed as %j reads %s', async (label, rule, values, shown) => {
  await show([cameraRuleWith(rule)]);
  await edit(label, values);
  expect(texts(item(label))).toEqual([shown]);
});

test('a change of trigger carries minutes over and starts everything else afresh', async () => {
  const { stored } = await show([cameraRuleWith()], { hasHighActivityCameraTrigger: true });
  // The order matters, as each trigger starts from what the one before left. Proximity takes over
  // the timer's 120 minutes, GPS drops them, and so Time at the end begins at 1 instead of 120.
  const steps = { Proximity: 120, GPS: 0, VIT: 1, 'High Activity (Beta)': undefined, Time: 1 };
  for (const [trigger, value] of Object.entries(steps)) {
    await edit('Type', {}, trigger);
    expect([trigger, stored().mainTriggerValue]).toEqual([trigger, value]);
  }
});

test.each([{ readonly: false }, { readonly: true }])('a condition is shown under any trigger: %j', async (inputs) => {
  const conditions = { ruleOnlyValidInsideVirtualFence: true };
  await show([cameraRuleWith({ cameraScheduleRuleMainTrigger: 'VIT', mainTriggerValue: 1, ...conditions })], inputs);
  expect(texts(item('Additional Condition'))).toEqual(['inside virtual fence']);
});

// No support for high activity is passed in, so the input keeps its default of false. The editable
// rule loses the trigger and asks for a new one; the read-only rule keeps it and still shows its
// label.
test.each([
  { readonly: false, trigger: undefined, shown: 'Select' },
  { readonly: true, trigger: 'HIGH_ACTIVITY', shown: 'High Activity (Beta)' },
])('an unsupported high-activity trigger with readonly $readonly', async ({ readonly, trigger, shown }) => {
  const { stored } = await show([cameraRuleWith({ cameraScheduleRuleMainTrigger: 'HIGH_ACTIVITY' })], { readonly });
  expect([stored().cameraScheduleRuleMainTrigger, ...texts(item('Type'))]).toEqual([trigger, shown]);
});

// One key press moves the start by 15 minutes while the end stays at 01:00 on the next day, so the
// window shrinks from 7200 to 6300 seconds.
test('the slider moves the start within its UTC day', async () => {
  const { stored } = await show([cameraRuleWith({ startTime: '2024-01-01T23:00:00Z', onTime: 7200 })]);
  find('[aria-label="Schedule start"]').focus();
  await press('ArrowRight');
  expect(stored()).toMatchObject({ startTime: '2024-01-01T23:15:00Z', onTime: 6300 });
});

test('a video longer than its timer is not saved, and a removal sends an empty schedule', async () => {
  const { schedules } = await show([cameraRuleWith({ mainTriggerValue: 1 })]);
  expect(texts('rc-schedule-save-menu button')).toHaveLength(1);
  // The timer fires each minute, so a video of two minutes or more cannot fit. The save menu
  // disappears and nothing is ready to be sent.
  await edit('Video Length', { Minutes: '2' });
  expect(texts('quillmark-alert').join()).toContain(
    'Video length should not be greater than time interval for rule 1!',
  );
  expect([texts('rc-schedule-save-menu button'), schedules.filledSchedules()]).toEqual([[], []]);

  // Removing is itself something to send: the result is a schedule with an empty list of rules,
  // not an empty list of schedules.
  await click('Remove camera schedule');
  expect(texts('rc-schedule-removal-warning')).toHaveLength(1);
  expect(schedules.filledSchedules()).toEqual([{ scheduleType: 'CAMERA', userDefined: true, cameraScheduleRules: [] }]);
});

test('a template loses the formats that the camera lacks', async () => {
  const { schedules, view } = await show();
  // Both rules are videos. Format 1 is offered for videos, but 7 is offered for photos alone, so
  // the second rule loses it.
  const cameraScheduleRules = [cameraRuleWith(), cameraRuleWith({ cameraFormatId: 7 })];
  view.debugElement
    .query(By.directive(ScheduleLoadMenuComponent))
    .triggerEventHandler('templateSelected', { schedule: { cameraScheduleRules } });
  expect(schedules.CAMERA.ruleList().map(({ cameraFormatId }) => cameraFormatId)).toEqual([1, undefined]);
});

test('the calendar leads to a day with 20 captures on a page', async () => {
  // A timer of 30 minutes in a window of 41 half hours gives 41 captures, the last one 40 half
  // hours after midnight, at 20:00. With 20 on a page they fill two pages and leave one for the
  // third, which two clicks on "Next" reach.
  await show([cameraRuleWith({ mainTriggerValue: 30, onTime: 41 * 1800, endTime: '2099-01-01T00:00:00Z' })]);
  for (const name of ['Show preview', 'Mar', '15', 'Next', 'Next']) await click(name);
  expect(texts('.capture time')).toEqual(['20:00']);
  expect(control('Next')).toHaveProperty('disabled', true);
  // Another day opens on its first page again, hence a full 20 captures.
  await click('Next day');
  expect(texts('.capture time')).toHaveLength(20);
});
