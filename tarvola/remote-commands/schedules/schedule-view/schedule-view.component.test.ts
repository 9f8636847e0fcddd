/*
 * Renders the schedule view together with the schedule services and drives it through the page:
 * clicks, typed text, pointer and key events. Each test fills the services first, acts on the
 * view, then compares what the page shows, what the services hold or what the submit output gave.
 * The services are the shared state, so a test can load or read rules behind the view's back.
 * Times in the rules are minutes from midnight, fix rates are seconds.
 */
import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { beforeEach, expect, test } from 'vitest';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import {
  click,
  control,
  emitted,
  find,
  render,
  screenProviders,
  setInputs,
  settle,
  texts,
  type,
} from '#web/shared/testing/screen';
import { ruleWith } from '../../testing/schedule-fixtures';
import { ScheduleServices } from '../schedule-services';
import { ScheduleViewComponent } from './schedule-view.component';

beforeEach(() => {
  TestBed.configureTestingModule({ providers: [screenProviders, provideHttpClient()] });
});

/**
 * The services are filled before the render, so the first pass of the view already sees the held
 * rules. Collars 1 and 2 are selected and both may receive GPS; a test's own inputs are spread
 * last and so replace these defaults.
 */
async function show(held: ScheduleDto[], inputs: Record<string, unknown> = {}) {
  const schedules = TestBed.inject(ScheduleServices);
  schedules.initializeSchedules(held);
  const selection = { selectedCollarIds: [1, 2], remoteSchedulesOverride: { GPS: [1, 2] } };
  const view = await render(ScheduleViewComponent, { showSubmit: true, ...selection, ...inputs });
  return { schedules, view };
}

const open = (setting: string) => click(find(`${setting} quillmark-header-item button`));
const field = (label: string) => `[data-testid="header-field-${label}"]`;

/**
 * The choice is clicked before the fields are filled, because it can decide which fields there
 * are. With no values the dialog is just opened and closed again.
 */
async function edit(setting: string, values: Record<string, string>, choice?: string) {
  await open(setting);
  if (choice) await click(choice);
  for (const [label, text] of Object.entries(values)) await type(field(label), text);
  await click('Close');
}

test('the submitted schedule holds exactly what was entered', async () => {
  const { view } = await show([], { permanentEndDate: '2038-01-01' });
  const submitted = emitted(view.componentInstance.submitSchedule);
  await click('Add GPS Schedule');
  await click('Add Rule');
  expect(texts('.action-bar')).toEqual([]);

  const second = 'rc-rule:nth-of-type(2)';
  await edit(`${second} rc-rule-duration`, { 'Start date': '2030-03-01', 'End date': '2030-04-15' }, 'Temporary');
  await edit(`${second} rc-rule-repeat`, { Day: '2' }, 'Custom');
  await edit(`${second} rc-rule-skip`, { Count: '3' }, 'Count');
  await click('Add Sequence');
  await edit(`${second} rc-sequence`, { Hour: '0.5', Minute: '45' });
  await edit(`${second} [heading=Start]`, { Hour: '6' });
  await edit(`${second} [heading=End]`, { Hour: '30' });
  await click('Submit');

  // Day 2 becomes 2 × 1440 = 2880 minutes. Start hour 6 is offset 360, and end hour 30 is minute
  // 1800, so the duration is 1800 − 360 = 1440. A rate of 0.5 hours and 45 minutes is 75 minutes,
  // or 4500 seconds.
  const temporary = { startTime: '2030-03-01', endTime: '2030-04-15', periodLength: 2880, skipCount: 3 };
  const rules = [
    ruleWith({ endTime: '2038-01-01' }),
    ruleWith(temporary, { offset: 360, duration: 1440, fixRate: 4500 }),
  ];
  // The outer list has one entry per emission, the inner one holds the schedules sent with it. The
  // first rule went unedited and carries the permanent end date from the input.
  expect(submitted).toEqual([[{ scheduleType: 'GPS', userDefined: true, rules }]]);
});

// The sequence runs from 650 (10:50) to 690 (11:30). Moving to 11:10 gives offset 670 and leaves
// 20 minutes. Were the hour stored by itself first, the start would be 11:50, past the end.
test('hour and minute move a start together, and leave the end in its place', async () => {
  const { schedules } = await show([{ scheduleType: 'GPS', rules: [ruleWith({}, { offset: 650, duration: 40 })] }]);
  await edit('[heading=Start]', { Hour: '11', Minute: '10' });
  expect(schedules.GPS.rules()[0].sequences).toMatchObject([{ offset: 670, duration: 20 }]);
});

// Closing a dialog must not store unchanged values, since updateRule marks a schedule as edited
// even when the rule is the same.
test('looking at the settings of a sequence is no edit', async () => {
  const { schedules } = await show([{ scheduleType: 'GPS', rules: [ruleWith()] }]);
  for (const setting of ['rc-sequence', '[heading=Start]', '[heading=End]']) await edit(setting, {});
  expect(schedules.filledServices()).toEqual([]);
});

test('what is being typed for a rule does not reach the one that a file puts in its place', async () => {
  const { schedules } = await show([]);
  // A subject lets the test decide when the file arrives, here after the hour has been typed but
  // before the dialog is closed.
  const file = new Subject<ScheduleDto>();
  await click('Add GPS Schedule');
  schedules.loadSchedule('GPS', file).subscribe();
  await open('rc-sequence');
  await type(field('Hour'), '5');
  file.next({ scheduleType: 'GPS', rules: [ruleWith({}, { fixRate: 3600 })] });
  await settle();
  expect(document.querySelector(field('Hour'))).toBeNull();
  expect(schedules.GPS.ruleList()).toEqual([ruleWith({}, { fixRate: 3600 })]);
});

// The sequence runs from 480 to 1080, 08:00 to 18:00. Dragging its start to the left edge gives
// offset 0 and keeps the end, so the duration grows to 1080.
test('a handle counts as soon as it is let go, and not before', async () => {
  const { schedules } = await show([{ scheduleType: 'GPS', rules: [ruleWith({}, { offset: 480, duration: 600 })] }]);
  const stored = () => schedules.GPS.rules()[0].sequences?.[0];
  const handle = find('[aria-label="Schedule start"]');
  const track = find('.track');
  // The dispatched events are plain mouse events without a pointer id, so there is no pointer to
  // capture and the call is made to do nothing.
  track.setPointerCapture = () => {};
  handle.dispatchEvent(new MouseEvent('pointerdown'));
  track.dispatchEvent(new MouseEvent('pointermove', { clientX: 0 }));
  expect([handle.getAttribute('aria-valuetext'), stored()?.offset]).toEqual(['08:00', 480]);
  track.dispatchEvent(new MouseEvent('pointerup'));
  expect(stored()).toEqual({ offset: 0, duration: 1080, fixRate: 7200 });

  await settle();
  const keydown = () => handle.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight' }));
  keydown();
  keydown();
  expect(stored()?.offset).toBe(0);
  // Two key presses add up to 30 minutes and are stored together on release. The event goes to the
  // document, so the release has to be heard there and not on the handle.
  document.dispatchEvent(new KeyboardEvent('keyup'));
  expect(stored()?.offset).toBe(30);
});

// A rate of 21,600 seconds gives fixes at 00:00, 06:00, 12:00 and 18:00, of which a skip count of
// 1 leaves out every second one. The other rule has a fix at 06:00 that is transmitted, and this
// wins over the skipped one at the same time.
test('the calendar leads from the year to the fixes of a day', async () => {
  await show([
    {
      scheduleType: 'GPS',
      rules: [ruleWith({ skipCount: 1 }, { fixRate: 21_600 }), ruleWith({}, { offset: 360, duration: 1 })],
    },
  ]);
  for (const step of ['Show preview', 'Mar', '15']) await click(step);
  expect(texts('rc-calendar strong')).toEqual([`${new Date().getUTCFullYear()}-03-15`]);
  expect(texts('.fix[data-tone=transmission]')).toEqual(['00:00', '06:00', '12:00']);
  expect(texts('.fix[data-tone=skip]')).toEqual(['18:00']);
});

test('an editor is disabled while only some collars take its type, or while another schedule is being removed', async () => {
  await show([{ scheduleType: 'COMMUNICATION', rules: [ruleWith()] }], {
    remoteSchedulesOverride: { GPS: [1, 2], VHF: [2] },
  });
  // VHF may go to collar 2 but not to collar 1, so its editor is shown with this notice. GPS
  // covers both collars and stays usable.
  expect(texts('quillmark-alert')).toEqual(['This schedule is only available for 2']);
  expect(control('Add GPS Schedule')).toHaveProperty('disabled', false);

  await click('Remove schedule');
  expect(texts('quillmark-alert')).toEqual([expect.stringContaining('Removing this schedule')]);
  expect(control('Add GPS Schedule')).toHaveProperty('disabled', true);
  // The schedule being removed does not block itself, so a new rule can still take the removal
  // back.
  expect(control('Add Rule')).toHaveProperty('disabled', false);
});

test('a read-only view shows what the devices hold and opens nothing', async () => {
  const { view } = await show([{ scheduleType: 'VHF', rules: [ruleWith()] }], { readonly: true });
  await open('rc-rule-duration');
  expect(texts('h3')).toEqual(['Beacon Schedule']);
  expect(document.querySelector('mat-radio-group, [role=slider]')).toBeNull();

  // GPS is on the list but has no rules, and a read-only view offers no empty types, so it stays
  // hidden. PROXIMITY is forced and appears although the list leaves it out.
  await setInputs(view, { onlyShow: ['GPS'], forceShow: ['PROXIMITY'] });
  expect(texts('h3')).toEqual(['Proximity Schedule']);
});
