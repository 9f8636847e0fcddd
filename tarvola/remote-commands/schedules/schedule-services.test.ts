/*
 * Tests how the schedule editors behave as a group behind `ScheduleServices`: loading, late
 * answers, removal of rules, validation and what is finally sent. Most cases put rules in through
 * a service's own methods and then read the signals `errors`, `objection` and
 * `isFilledAndChanged`. Connected, remote and shell-written hosts are played by the options of
 * `initializeSchedules`, since the same rules are judged differently for each. The last cases
 * check the daily transmission limit of one collar model against the GPS editor.
 */
import { TestBed } from '@angular/core/testing';
import { DateTime } from 'luxon';
import { Subject } from 'rxjs';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { ScheduleDto, ScheduleRuleDto } from '#common/records/schedules/schedule';
import type { RuleScheduleType, ScheduleKey } from '../model/schedule-types';
import { cameraRuleWith, ruleWith } from '../testing/schedule-fixtures';
import { ScheduleConstraintErrorsService } from './schedule-constraint-errors.service';
import { ScheduleServices } from './schedule-services';

let schedules: ScheduleServices;
/**
 * Limits on end dates are measured from the current date, so fixed dates would change their
 * verdict with time.
 */
const inDays = (days: number) => DateTime.now().plus({ days }).toISODate();

beforeEach(() => {
  schedules = TestBed.inject(ScheduleServices);
  // No options are given, so a test starts without mandatory schedules, as neither remote nor
  // written by the shell.
  schedules.initializeSchedules([]);
});

describe('loading', () => {
  // Of the two GPS entries the one marked `userDefined` has to be taken, although it comes last.
  test("the user's schedule wins, and an edit can be discarded", () => {
    const own = [ruleWith({ skipCount: 1 }), ruleWith(), ruleWith()];
    schedules.initializeSchedules([
      { scheduleType: 'HIGH_ACTIVITY_GPS', rules: [] },
      { scheduleType: 'GPS', rules: [ruleWith()] },
      { scheduleType: 'GPS', userDefined: true, rules: own },
    ]);
    const { GPS } = schedules;
    // Loaded schedules are the unedited state, so there is nothing to send yet.
    expect([GPS.isChanged(), schedules.filledSchedules()]).toEqual([false, []]);

    GPS.onRemoveRule(0);
    // The 1 counts the GPS schedule, not its two remaining rules.
    expect([GPS.isChanged(), schedules.filledCountByKey()]).toEqual([true, { GPS: 1 }]);

    GPS.onRemoveSchedule();
    GPS.setToDefaultSchedule();
    GPS.onClickAddRule();
    // Spreading the array gives the keys 0 to 2, so the three rules are back and the new one
    // follows at 3. It is still empty, which keeps the schedule from being sent.
    expect(GPS.rules()).toEqual({ ...own, 3: {} });
    expect(GPS.isFilledAndChanged()).toBe(false);
  });

  test('a copied command is filled as far as it is sound, and names what is not', () => {
    const copied = [
      { scheduleType: 'VHF' as const, userDefined: true, rules: [ruleWith()] },
      { scheduleType: 'PROXIMITY' as const, userDefined: true, rules: [] },
      {
        scheduleType: 'CAMERA' as const,
        userDefined: true,
        cameraScheduleRules: [cameraRuleWith({ irLightEnabled: true })],
      },
    ];
    // The user's empty Proximity schedule is sent along, as a command may clear a schedule; the
    // empty GPS one is left out.
    schedules.initializeSchedules([{ scheduleType: 'GPS', rules: [] }, ...copied], { markEdited: true });
    expect([schedules.filledSchedules(), schedules.objection()]).toEqual([copied, undefined]);

    const ended = { scheduleType: 'GPS' as const, rules: [ruleWith({ endTime: '2025-06-30' })] };
    schedules.initializeSchedules([ended, ...copied], { markEdited: true });
    // An unsound schedule does not hold back the others in `filledSchedules`; it is `objection`
    // that reports it.
    expect(schedules.filledSchedules()).toEqual(copied);
    expect(schedules.objection()).toMatch(/^GPS Schedule: There should be always a rule/);
    schedules.initializeSchedules([ended]);
    // The same rule is still invalid, but it now counts as the device's own. `objection` looks at
    // edited schedules, so it stays silent.
    expect([schedules.GPS.isValid(), schedules.objection()]).toEqual([false, undefined]);
  });
});

test.each<[string, () => void]>([
  ['another device', () => schedules.initializeSchedules([], { isConnected: true })],
  ['nothing', () => schedules.resetSchedules()],
  ['what the device holds', () => schedules.discardEdits()],
])('an answer that comes after the editors have got %s is dropped', (_name, replace) => {
  // A subject lets the test decide when the answer arrives, here after the editors were replaced.
  const answer = new Subject<ScheduleDto>();
  const outcome = vi.fn();
  schedules.loadSchedule('GPS', answer).subscribe(outcome);
  replace();
  answer.next({ scheduleType: 'GPS', rules: [ruleWith()] });
  // The undefined comes from the replacement itself, which wins the race in `loadSchedule`. The
  // later answer finds no subscriber and adds no second call.
  expect([schedules.editedServices(), outcome.mock.calls]).toEqual([[], [[undefined]]]);
});

test('a file that arrives late leaves the template and the rules that the user has chosen since', () => {
  const [file, template] = [new Subject<ScheduleDto>(), new Subject<ScheduleDto>()];
  const outcome = vi.fn();
  schedules.loadSchedule('GPS', file).subscribe(outcome);
  schedules.loadSchedule('GPS', template).subscribe(outcome);
  // A change to another type must not cancel a pending GPS answer.
  schedules.VHF.onClickAddRule();
  template.next({ scheduleType: 'GPS', rules: [ruleWith({ skipCount: 1 })] });
  file.next({ scheduleType: 'GPS', rules: [ruleWith({ skipCount: 2 })] });
  expect(schedules.GPS.ruleList()).toEqual([ruleWith({ skipCount: 1 })]);
  // Undefined comes first although the template was answered first: loading its rules signals a
  // change, which ends the file's request before the template's own true is passed on.
  expect(outcome.mock.calls).toEqual([[undefined], [true]]);
});

// The list of mandatory schedules is set anew by each initialisation; without that, a later host
// would inherit the demand for a GPS rule.
test('what a connected device demands ends with its editors', () => {
  schedules.initializeSchedules([], { isConnected: true });
  expect(schedules.GPS.errors()).toEqual(['There is no rule']);
  schedules.initializeSchedules([]);
  expect(schedules.GPS.errors()).toEqual([]);
});

describe('removing a rule', () => {
  test.each([
    { type: 'PROXIMITY', isRemote: false, rules: {} },
    { type: 'PROXIMITY', isRemote: true, rules: { 0: {} } },
    { type: 'GPS', isRemote: false, rules: { 0: {} } },
  ] as const)('the only $type rule (remote: $isRemote) leaves $rules', ({ type, isRemote, rules }) => {
    // A host is either remote or connected here. A connected device must keep a GPS schedule but
    // not a Proximity one.
    schedules.initializeSchedules([{ scheduleType: type, rules: [ruleWith()] }], { isRemote, isConnected: !isRemote });
    schedules[type].onRemoveRule(0);
    expect(schedules[type].rules()).toEqual(rules);
    // Where an empty rule remains at 0, there is nothing complete to send. Where no rule remains,
    // the removal itself is the change.
    expect(schedules[type].isFilledAndChanged()).toBe(!(0 in rules));
  });

  test.each([
    { devices: 'without a schedule', differing: [], edited: [] },
    { devices: 'that differ', differing: ['PROXIMITY'], edited: ['PROXIMITY'] },
  ] as const)('the rule that has just been added for devices $devices leaves $edited', ({ differing, edited }) => {
    schedules.initializeSchedules([], { isConnected: true });
    // For devices that differ there is no common schedule to show, so an empty editor does not
    // mean that they are empty.
    schedules.follow([], new Set<ScheduleKey>(differing));
    schedules.PROXIMITY.onAddSchedule();
    schedules.PROXIMITY.onRemoveRule(0);
    // Adding and removing cancel out for devices without a schedule. For differing devices the
    // removal is still an edit, since it would clear what some of them hold.
    expect(schedules.editedServices().map(({ scheduleType }) => scheduleType)).toEqual(edited);
  });

  test.each([
    { type: 'PROXIMITY', outcome: 'is there to be removed', edits: [[]], shown: 0 },
    { type: 'GPS', outcome: 'shows again, as the device keeps it', edits: [], shown: 1 },
  ] as const)('a new $type schedule that is taken back while it is written $outcome', ({ type, edits, shown }) => {
    schedules.initializeSchedules([], { isConnected: true });
    schedules[type].loadRules([ruleWith()]);
    // Taken before the removal, to play a write that is under way while the user goes on editing.
    const written = schedules.filledSchedules();
    schedules[type].onRemoveRule(0);
    written.forEach((schedule) => schedules.markStored(schedule));
    // The devices now report the written rule, although the editor has dropped it.
    schedules.follow(written);
    // `[[]]` is one schedule without rules, which clears Proximity on the device; `[]` is nothing
    // to send, as GPS must be kept.
    expect([schedules.objection(), schedules.filledSchedules().map(({ rules }) => rules)]).toEqual([undefined, edits]);
    expect(schedules[type].ruleList()).toHaveLength(shown);
  });

  test('rules are renumbered with their transmission counts; camera rules keep their indexes, also once they are stored', () => {
    schedules.GPS.loadRules([0, 1, 2].map((skipCount) => ruleWith({ skipCount })));
    schedules.GPS.fixPerTransmission.set({ 1: 3, 2: 5 });
    schedules.GPS.onRemoveRule(1);
    expect(schedules.GPS.rules()).toMatchObject({ 0: { skipCount: 0 }, 1: { skipCount: 2 } });
    // The 3 goes with its rule, and the 5 moves from index 2 to 1 along with the rule it belongs
    // to. Otherwise the count would apply to the wrong rule.
    expect(schedules.GPS.fixPerTransmission()).toEqual({ 1: 5 });

    schedules.CAMERA.loadRules([cameraRuleWith(), cameraRuleWith(), cameraRuleWith()]);
    schedules.CAMERA.onRemoveRule(1);
    // Hands the editor's own state back as the stored one, which must end the edit although the
    // indexes have a gap.
    schedules.follow([schedules.CAMERA.toSchedule()]);
    expect(schedules.CAMERA.isEdited()).toBe(false);
    schedules.CAMERA.onClickAddRule();
    // The new rule gets the highest index plus one; the gap at 1 is not filled.
    expect(schedules.CAMERA.rulesIndexes()).toEqual([0, 2, 3]);
  });
});

// The patterns have to match the errors in number and order. Neighbouring values mark the limits:
// a repeat interval of 65,535 passes and 65,536 does not, a GPS skip count of 95 passes and 96
// does not. An end date of yesterday breaks two rules at once and so needs two patterns.
test.each<[RuleScheduleType, Partial<ScheduleRuleDto>, RegExp[]]>([
  ['GPS', { periodLength: 65_535 }, []],
  ['GPS', { periodLength: 65_536 }, [/Repeat interval/]],
  ['GPS', { periodLength: 0, sequences: [] }, [/Repeat interval/]],
  ['GPS', { skipCount: 95 }, []],
  ['GPS', { skipCount: 96 }, [/Skip count/]],
  ['DUVRIN_GPS', { skipCount: 255 }, []],
  ['GPS', { sequences: [{ offset: 0, duration: 1440 }] }, [/Fix rate/]],
  ['COMMUNICATION', { sequences: [{ offset: 0, duration: 1440 }] }, [/Communication interval/]],
  ['VHF', { sequences: [{ offset: 0, duration: 1440 }] }, []],
  ['GPS', { sequences: [{ offset: 1440, duration: 60, fixRate: 60 }] }, [/does not fit/]],
  ['GPS', { endTime: inDays(365) }, [/3 years/]],
  ['PROXIMITY', { endTime: inDays(0) }, []],
  ['PROXIMITY', { endTime: inDays(-1) }, [/in the future/, /current date/]],
  ['PROXIMITY', { startTime: inDays(2), endTime: inDays(1) }, [/after start date/, /current date/]],
])('a %s rule with %j has the errors %s', (type, fields, errors) => {
  const service = schedules[type];
  service.updateRule(0, ruleWith(fields));
  expect(service.errors()).toEqual(errors.map((error) => expect.stringMatching(error)));
  // A single error is enough to keep the schedule from being sent.
  expect(service.isFilledAndChanged()).toBe(errors.length === 0);
});

test('the default skip count holds for a whole schedule', () => {
  const rules = [{ endTime: '2030-01-01', skipCount: undefined }, { startTime: '2030-01-02' }].map((rule) =>
    ruleWith(rule),
  );
  // Both types get the same mixture, with the default skip count in the first rule alone.
  for (const type of ['GPS', 'VHF'] as const) schedules[type].loadRules(rules);
  expect(schedules.objection()).toMatch(/^GPS Schedule: The default skip count/);
  schedules.GPS.updateRule(0, { ...rules[0], skipCount: 0 });
  // VHF still holds the mixture at this point, so the missing objection also shows that the demand
  // does not apply to it.
  expect(schedules.objection()).toBeUndefined();
});

// A video of 130 is too long for an interval of 2, as 2 × 60 = 120, but fits into 3 × 60 = 180.
// Errors are joined into one string, so `/^$/` stands for no errors. With an `onTime` of 0 even a
// huge size passes.
test.each([
  [{ size: 130, mainTriggerValue: 2 }, /Video length should not be greater than time interval for rule 1!/],
  [{ size: 130, mainTriggerValue: 3 }, /^$/],
  [{ cameraScheduleRuleType: 'PICTURE', size: 1 }, /^$/],
  [{ cameraScheduleRuleType: 'PICTURE', size: 3, pictureInterval: 10 }, /^Photo interval/],
  [{ cycleTime: 65_535 * 60 + 1 }, /^Repeat interval/],
  [{ mainTriggerValue: 65_536 }, /^Time interval/],
  [{ endTime: '2023-01-01T00:00:00Z' }, /^End date/],
  [{ onTime: 0, size: 99_999 }, /^$/],
] as const)('a camera rule with %j is judged %s', (fields, message) => {
  schedules.CAMERA.updateRule(0, cameraRuleWith(fields));
  expect(schedules.CAMERA.errors().join()).toMatch(message);
});

test.each([
  [{ size: 4000, mainTriggerValue: 120 }, /^Video length should be between 5 to 3600/],
  [{ cameraScheduleRuleType: 'PICTURE', size: 2, pictureInterval: 200 }, /^Photo interval should be between 15 to 180/],
  [{ cycleTime: 30, onTime: 30 }, /^invalid cycle time/],
] as const)(
  'a camera rule with %j suits a command to the cloud, but is not written by the shell',
  (fields, message) => {
    schedules.CAMERA.updateRule(0, cameraRuleWith(fields));
    expect(schedules.CAMERA.errors()).toEqual([]);
    // Initialising also clears the editor, so the same rule has to be entered again to be judged
    // by the stricter limits.
    schedules.initializeSchedules([], { isWrittenByShell: true });
    schedules.CAMERA.updateRule(0, cameraRuleWith(fields));
    expect(schedules.CAMERA.errors().join()).toMatch(message);
  },
);

test('a collar may keep a temporary schedule that the shell would not write', () => {
  const rules = [ruleWith({ endTime: inDays(90) })];
  // `isWrittenByShell` is not given and takes the value of `isConnected`, so the shell's limits
  // are in force here.
  schedules.initializeSchedules([{ scheduleType: 'PROXIMITY', rules }], { isConnected: true });
  expect(schedules.PROXIMITY.errors()).toEqual([]);
  // The same rules now count as an edit to be written, and the 90 days that were accepted as the
  // collar's own are refused.
  schedules.PROXIMITY.loadRules(rules);
  expect(schedules.objection()).toMatch(/^Proximity Schedule: .* 3 years$/);
  schedules.PROXIMITY.setEmptySchedule();
  // An empty schedule has no end date to object to, so clearing the collar remains possible.
  expect(schedules.objection()).toBeUndefined();
});

test('a camera rule needs a format of its mode and a trigger that the collars have', () => {
  // Both modes get the same label, so they can be told apart by the value alone.
  const offer = (value: number) => [{ value, label: 'Full HD' }];
  schedules.CAMERA.abilities.set({ VIDEO: offer(2), PICTURE: offer(0), hasHighActivityTrigger: false });
  // Format 0 is a real choice; a check for truth would take it for a missing one.
  const photos = { cameraScheduleRuleType: 'PICTURE', size: 1, cameraFormatId: 0 } as const;
  schedules.CAMERA.updateRule(0, cameraRuleWith(photos));
  expect(schedules.objection()).toBeUndefined();
  // The format stays at 0, which is offered for pictures but not for videos.
  schedules.CAMERA.updateRule(0, cameraRuleWith({ ...photos, cameraScheduleRuleType: 'VIDEO', size: 10 }));
  expect(schedules.objection()).toBe('Camera Schedule: Please select a format for rule 1');
  schedules.CAMERA.updateRule(0, cameraRuleWith({ ...photos, cameraScheduleRuleMainTrigger: 'HIGH_ACTIVITY' }));
  expect(schedules.objection()).toMatch(/High Activity is not available/);
});

/**
 * One fix in 24 hours; half of that below gives two.
 */
const daily = { fixRate: 86_400 };
const twice = { fixRate: 43_200 };
// The number is the count of fixes per transmission for rule 0, the boolean whether the limit is
// broken. Two fixes a day pass if every second one is skipped, as 12 h × 2 = 24 h, or if both go
// out together. An end date includes its day, so rules that end and start on 2030-01-01 clash,
// while a start on 2030-01-02 avoids it.
test.each([
  ['one fix a day', [ruleWith({}, daily)], 1, false],
  ['two', [ruleWith({}, twice)], 1, true],
  ['a window too short for the second', [ruleWith({}, { ...twice, duration: 60 })], 1, false],
  ['one skipped', [ruleWith({ skipCount: 1 }, twice)], 1, false],
  ['two in a transmission', [ruleWith({}, twice)], 2, false],
  ['no transmissions', [ruleWith({ periodLength: 1 }, { duration: 1, fixRate: 60 })], 0, false],
  [
    'rules that share a day',
    [ruleWith({ endTime: '2030-01-01' }, daily), ruleWith({ startTime: '2030-01-01' }, daily)],
    1,
    true,
  ],
  [
    'rules that share none',
    [ruleWith({ endTime: '2030-01-01' }, daily), ruleWith({ startTime: '2030-01-02' }, daily)],
    1,
    false,
  ],
  [
    'a breach after fifty years',
    [ruleWith({}, daily), ruleWith({ startTime: '2051-01-01', endTime: '2060-01-01' })],
    1,
    false,
  ],
])('Orbeth Cedar on Globalstar: %s', (_name, rules, fixPerTransmission, isRefused) => {
  const constraints = TestBed.inject(ScheduleConstraintErrorsService);
  schedules.GPS.loadRules(rules);
  // A second rule has no entry and falls back to one fix per transmission.
  schedules.GPS.fixPerTransmission.set({ 0: fixPerTransmission });
  // The spelling differs from the second context below, so the model has to be recognised
  // regardless of case.
  constraints.setDeviceContext.set({ deviceTypeCustomerName: 'ORBETH Cedar 2', comType: 'GLOBALSTAR' });
  expect(constraints.orbethCedarGlobalstarError() !== undefined).toBe(isRefused);

  // The rules stay as they are; the other network alone lifts the limit.
  constraints.setDeviceContext.set({ deviceTypeCustomerName: 'Orbeth Cedar', comType: 'IRIDIUM' });
  expect(constraints.orbethCedarGlobalstarError()).toBeUndefined();
});
