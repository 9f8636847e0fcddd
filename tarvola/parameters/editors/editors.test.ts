/*
 * Drives the parameter editors through a rendered view and compares what the fields show with the
 * edits that the data service holds. A test first calls edit, which loads one factory entry and
 * renders its editor, then types, chooses or presses keys. Because the view feeds each edit back
 * into the editor, the fields show the value after clamping and rounding. An empty list of pending
 * edits means that the value is back to what was loaded or stored, or that the entry is not
 * complete enough to record.
 */
import { TestBed } from '@angular/core/testing';
import { Settings } from 'luxon';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import type { ParameterConfigDto, ParameterDto } from '#common/records/catalogue/parameter';
import { click, find, press, render, screenProviders, settle, texts, type } from '#web/shared/testing/screen';
import { ParameterDataService } from '../display/parameter-data.service';
import { factory, parameter, subsystems, user, visibilityFlags } from '../testing/parameter-records';
import { ParameterViewComponent } from '../view/parameter-view.component';

beforeEach(() => void TestBed.configureTestingModule({ providers: screenProviders }));

const store = () => TestBed.inject(ParameterDataService);
/**
 * An undefined item is the withdrawal of a stored user value; an empty text is an edit that
 * empties the value.
 */
const pending = () =>
  store()
    .changedParameterDataList()
    .map(({ data }) => data);
const fields = () => Array.from(document.querySelectorAll('input'), ({ value }) => value);
const lastField = 'mat-form-field:last-of-type input';

/** Shows the editor inside a view, so that each edit comes back as the new value. */
async function edit(coding: Partial<ParameterDto>, data: string, config: Partial<ParameterConfigDto> = {}) {
  store().init([factory('a', data)]);
  // The id comes after the spread so that a coding with an id of its own still matches the entry
  // and the configuration; the length of 4 is only a default.
  await render(ParameterViewComponent, {
    viewType: 'tab',
    isEditable: true,
    categories: [{ id: 'main', name: 'Main' }],
    parameters: [parameter('a', { length: 4, ...coding, id: 'a' })],
    deviceTypeParameterConfigWithAvailableList: [{ parameterId: 'a', ...config }],
    subsystems,
  });
}

async function choose(option: string, selectIndex = 0) {
  await click(document.querySelectorAll<HTMLElement>('mat-select')[selectIndex]);
  await click(option);
}

test('a frequency is typed in megahertz and recorded in whole hertz', async () => {
  await edit({ unit: 'Hz' }, '150123400', { validValueRange: { min: 100e6, max: 250e6 } });
  expect([fields(), find('input').getAttribute('max')]).toEqual([['150.1234'], '250']);
  // This is 150125000.4 Hz, so the fraction is rounded away.
  await type('input', '150.1250004');
  expect(pending()).toEqual(['150125000']);
  await type('input', '');
  expect(pending()).toEqual(['']);
});

test('a number typed with an exponent is recorded as it is written and confirmed', async () => {
  await edit({}, '5');
  await type('input', '1e3');
  expect([fields(), pending()]).toEqual([['1000'], ['1000']]);
});

test('an enumeration offers the codings in the range of the device type, ordered as texts', async () => {
  // As texts the keys run 1, 10, 2, which puts Ten before Two. Three is missing from the list of
  // the device type, and the parameter's own maximum of 1 must not apply, or only One would be
  // left.
  const enumCoding = { 1: 'One', 2: '<b>Two</b>', 3: 'Three', 10: 'Ten' };
  const coding = { value: 'ENUMERATION', enumCoding, validValueRange: { max: 1 } } as const;
  await edit(coding, '1', { validValueRange: { list: [1, 2, 10] } });
  await click(find('mat-select'));
  expect(texts('mat-option')).toEqual(['One', 'Ten', 'Two']);
  await click('Two');
  expect(pending()).toEqual(['2']);
});

test('a change of the visibility flags switches off what is not on offer', async () => {
  // Bits 31, 21 and 9 belong to no subsystem on offer. The 5 sets bits 0 and 2; GPS adds bit 1 and
  // System takes away bit 0, which leaves 6 once the hidden bits are gone.
  const hidden = 2 ** 31 + 2 ** 21 + 2 ** 9;
  await edit(visibilityFlags, String(hidden + 5));
  await choose('GPS');
  expect(texts('mat-option')).toEqual(['System', 'GPS', 'UHF']);
  await click('System');
  expect(pending()).toEqual(['6']);
});

test('a time of day shows its bound, also when that is the time it had', async () => {
  await edit({ value: 'DAYTIME' }, '86399', { parsedMax: '86399' });
  // 24:59 is 89940 seconds and is clamped to 86399, the value it already had. Nothing is pending,
  // yet the select must go back from 24 to 23.
  await choose('24');
  expect([texts('mat-select'), pending()]).toEqual([['23', '59'], []]);
  await choose('7');
  expect(pending()).toEqual([String(7 * 3600 + 59 * 60)]);
});

// One zone lies behind UTC and the other ahead, so a day read in local time would shift in one
// direction or the other. The default zone is global to luxon and has to be restored after each
// run.
test.each(['America/Los_Angeles', 'Pacific/Auckland'])('a date and time is in UTC in %s', async (zone) => {
  Settings.defaultZone = zone;
  onTestFinished(() => void (Settings.defaultZone = 'system'));
  await edit({ value: 'DATE_TIME' }, '0', { parsedMin: '0' });
  await type('input', '1999-05-05');
  expect([fields(), texts('mat-select'), pending()]).toEqual([['2000-01-01'], ['0', '0'], []]);
  await type('input', '2000-01-02');
  // One day plus 24 hours is 172800 seconds, which is midnight of the day after, so the date moves
  // on to 3 January.
  await choose('24');
  expect([fields(), pending()]).toEqual([['2000-01-03'], ['172800']]);
  // Text that is no date withdraws the edit, and the factory value 0 shows again.
  await type('input', 'never');
  expect([fields(), pending()]).toEqual([['2000-01-01'], []]);
});

/**
 * One hour to seven days, in milliseconds.
 */
const week = { parsedMin: '3600000', parsedMax: '604800000' };

// 90061001 is a day, an hour, a minute, a second and a millisecond; the last two have no field but
// survive the edit. 40 days and -3 days end at the bounds of the week, and 75 minutes at 59.
// Without bounds there is a single field of milliseconds, and even 400 days go through unclamped.
test.each([
  { config: week, value: '90061001', field: 'input', text: '2', shown: ['2', '1', '1'], sent: '176461001' },
  { config: week, value: '86400000', field: 'input', text: '40', shown: ['7', '0', '0'], sent: '604800000' },
  { config: week, value: '86400000', field: 'input', text: '-3', shown: ['0', '1', '0'], sent: '3600000' },
  { config: week, value: '86400000', field: lastField, text: '75', shown: ['1', '0', '59'], sent: '89940000' },
  { config: {}, value: '1500', field: 'input', text: '1600', shown: ['1600'], sent: '1600' },
  { config: {}, value: '1500', field: 'input', text: '34560000000', shown: ['34560000000'], sent: '34560000000' },
])('$text typed into a time span of $value records $sent', async ({ config, value, field, text, shown, sent }) => {
  await edit({ value: 'TIME_SPAN' }, value, config);
  const loaded = fields();
  await type(field, text);
  expect([fields(), pending()]).toEqual([shown, [sent]]);
  await click('Discard changes');
  expect([fields(), pending()]).toEqual([loaded, []]);
});

test('a time span is 0 only until another field is filled; left so, it withdraws the value of the user', async () => {
  const hour = '3600000';
  await edit({ value: 'TIME_SPAN' }, hour, { parsedMax: hour });
  // With a maximum of one hour the fields are hours, minutes and seconds. The stored user value
  // matters at the end: there has to be something to withdraw for undefined to be pending.
  store().follow([factory('a', hour), user('a', '7200000')]);
  await settle();
  await type('input', '0');
  expect([fields(), pending()]).toEqual([['0', '0', '0'], []]);
  await type('mat-form-field:nth-of-type(2) input', '30');
  expect([fields(), pending()]).toEqual([['0', '30', '0'], ['1800000']]);
  await type('mat-form-field:nth-of-type(2) input', '0');
  // Only leaving the editor settles the zeros; the factory's hour then shows again.
  find('mat-form-field:nth-of-type(2) input').blur();
  await settle();
  expect([fields(), pending()]).toEqual([['1', '0', '0'], [undefined]]);
});

test('an hour waits for the date that is chosen after it', async () => {
  await edit({ value: 'DATE_TIME' }, '');
  await choose('7');
  expect([texts('mat-select')[0], pending()]).toEqual(['7', []]);
  await type('input', '2000-01-02');
  // 2 January starts 24 hours after the device's epoch, and the 7 hours chosen earlier are added.
  expect(pending()).toEqual([String((24 + 7) * 3600)]);
});

test('a time span has filled its other fields before the next key is pressed', async () => {
  await edit({ value: 'TIME_SPAN' }, '', week);
  const days = find<HTMLInputElement>('input');
  days.value = '1';
  // There is no settle before the check on purpose: the other fields must be filled while the
  // event is still being handled.
  days.dispatchEvent(new Event('change'));
  expect(fields()).toEqual(['1', '0', '0']);
});

test('a pattern is clamped when committed, its period in milliseconds', async () => {
  await edit({ value: 'VHF_PATTERN', length: 3, validValueRange: { bytewise: '1;5..100;2..255' } }, '1,20,500');
  const pulse = find<HTMLInputElement>('input');
  pulse.value = '1';
  // An input event alone neither clamps nor records, so a 1 can be the start of a longer number.
  // The commit further down raises 3 to the lower bound of 5.
  pulse.dispatchEvent(new Event('input'));
  await settle();
  expect([fields(), pending()]).toEqual([['1', '500'], []]);
  await type('input', '3');
  await type(lastField, '1500');
  expect(pending()).toEqual(['1,5,1500']);
  // The third byte goes up to 255 and counts steps of 50 milliseconds, hence 12750.
  await type(lastField, '99999');
  expect(pending()).toEqual(['1,5,12750']);

  store().discardEdits();
  await settle();
  expect(fields()).toEqual(['20', '500']);
});

test('a pattern without all its parts is kept as an edit that says what it lacks', async () => {
  await edit({ value: 'VHF_PATTERN', length: 3 }, '');
  expect(texts('[role="alert"]')).toEqual([]);
  await type('input', '33');
  // The commas hold the places of the missing first and third parts.
  expect([texts('[role="alert"]'), pending()]).toEqual([['all three are needed'], [',33,']]);
  await type('input', '');
  expect([texts('[role="alert"]'), pending()]).toEqual([[], []]);
});

test('what is half-entered stays when the earlier edit has been written, and goes with the edits that are discarded', async () => {
  await edit({ value: 'LIST_UNSIGNED_INT_4', length: 16 }, '3');
  await type('input', '5');
  await press('Enter');
  // Setting the value without an event leaves it half-entered. Storing the 5 must not touch it,
  // while a discard empties the field although no edit is pending any more.
  find<HTMLInputElement>('input').value = '77';
  store().markStored([user('a', '5')]);
  await settle();
  expect([fields(), pending()]).toEqual([['77'], []]);
  store().discardEdits();
  await settle();
  expect(fields()).toEqual(['']);
});

test('Enter takes a time zone only for typed text', async () => {
  // The value counts quarter hours: -14 is -03:30, and 23 is +05:45.
  await edit({ value: 'TIME_ZONE' }, '-14');
  find('input').focus();
  await press('Enter');
  expect([fields(), pending()]).toEqual([['UTC-03:30 (NDT)'], []]);
  for (const text of ['', 'nowhere']) {
    await type('input', text);
    await press('Enter');
    expect([fields(), pending()]).toEqual([[text], []]);
  }
  await type('input', ':45');
  await press('Enter');
  expect([fields(), pending()]).toEqual([['UTC+05:45 (+0545)'], ['23']]);
});

test('a time zone that was typed but not taken goes when the field is left for another place in the page', async () => {
  await edit({ value: 'TIME_ZONE' }, '-14');
  await type('input', '+01:00');
  expect(texts('mat-option')).toEqual(['UTC+01 (CET)']);
  // The blur alone is not the whole way out; the click elsewhere closes the options and brings
  // back the zone in force.
  find('input').blur();
  await click(document.body);
  expect([texts('mat-option'), fields(), pending()]).toEqual([[], ['UTC-03:30 (NDT)'], []]);
});

test('a collar list takes each new id above 0 once, and leaves no edit without them', async () => {
  await edit({ value: 'LIST_UNSIGNED_INT_4', length: 16 }, '3');
  await type('input', '3');
  await press('Enter');
  expect([texts('mat-chip-row'), fields(), pending()]).toEqual([['3 (Factory)'], [''], []]);
  // 05 repeats 5, 3 is already in the factory's list, and 0, x, -8 and 1.5 give no id; 12x counts
  // as 12.
  await type('input', '5 7;05, 0,x,3 -8 1.5 12x');
  await press('Enter');
  expect([texts('mat-chip-row'), pending()]).toEqual([['5', '7', '12'], ['5,7,12']]);
  await click('Remove 5');
  await click('Remove 7');
  await click('Remove 12');
  expect(pending()).toEqual([]);
});

test.each([
  [{ value: 'PHONE', length: 20 }, '+49 (0) 151 / 234 567 89', 'text is longer than 20 bytes'],
  [{ value: 'PHONE', length: 20 }, '+49 151 23456789', undefined],
  [{ value: 'STRING', length: 4 }, 'Käse', 'text is longer than 4 bytes'],
  [{ length: 2, factor: 10 }, '255', 'the device cannot store this value exactly'],
  [{ length: 2, factor: 1.1 }, '33', undefined],
  [{ value: 'VHF_PATTERN', length: 3 }, '1,20,1020', 'the device cannot store this value exactly'],
] as const)('%o shows for "%s" the error %s', async (coding, data, message) => {
  await edit(coding, data);
  expect(texts('[role="alert"]')).toEqual(message ? [message] : []);
});
