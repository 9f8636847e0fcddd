/*
 * These tests drive the input components as a user would, by typing, key presses and clicks on the
 * rendered page, and compare the emitted values with what the page shows. Outputs are collected
 * right after rendering, before the first action, so that no emission is missed. Where a dialog or
 * an overlay answers later, the expectation is repeated through `eventually`.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl } from '@angular/forms';
import { beforeEach, expect, test } from 'vitest';
import { TimeService } from '../dates/time.service';
import {
  click,
  emitted,
  eventually,
  find,
  press,
  render,
  screenProviders,
  setInputs,
  texts,
  type,
} from '../testing/screen';
import { ChipsAutocompleteComponent } from './chips-autocomplete/chips-autocomplete.component';
import { ColorPickerComponent } from './color-picker/color-picker.component';
import { DatepickerComponent } from './datepicker/datepicker.component';
import { StatusSelectComponent } from './status-select/status-select.component';
import { TimezonePickerComponent } from './timezone-picker/timezone-picker.component';

// Providers must be in place before a test injects or renders anything, because a test module
// cannot be configured once it is in use. `void` keeps the hook from returning the TestBed to
// Vitest, which treats a returned function as clean-up.
beforeEach(() => void TestBed.configureTestingModule({ providers: screenProviders }));

// Berlin is one hour ahead of UTC in January, so 15 January starts at 23:00Z on the 14th; by the
// end of 31 March it is two hours ahead. "12" and "2024" must count as no date, although an ISO
// parser such as Luxon's accepts a bare year.
test.each([
  { inputs: {}, typed: '2024-03-05', value: '2024-03-05T00:00:00.000Z' },
  { inputs: { type: 'endOfDay' }, typed: '2024-03-05', value: '2024-03-05T23:59:59.999Z' },
  { inputs: { useLMT: true }, typed: '2024-01-15', value: '2024-01-14T23:00:00.000Z' },
  { inputs: { useLMT: true, type: 'endOfDay' }, typed: '2024-03-31', value: '2024-03-31T21:59:59.999Z' },
  { inputs: {}, typed: 'soon', value: undefined },
  { inputs: {}, typed: '12', value: undefined },
  { inputs: {}, typed: '2024', value: undefined },
])('typing $typed into a date picker with $inputs gives $value', async ({ inputs, typed, value }) => {
  // A fixed zone keeps the results independent of the machine's own. It is set for the UTC rows
  // too, which shows that they ignore it.
  TestBed.inject(TimeService).setUserPreferences(signal({ timezoneType: 'custom', timezone: 'Europe/Berlin' }));
  const fixture = await render(DatepickerComponent, { ...inputs, value: '2024-03-10T23:30:00.000Z' });
  const values = emitted(fixture.componentInstance.dateChange);
  expect(find<HTMLInputElement>('input').value).toBe(inputs.useLMT ? '2024-03-11' : '2024-03-10');
  await type('input', typed);
  expect(values).toEqual([value]);
});

test('a text that is no date does not stay in an empty date picker', async () => {
  await render(DatepickerComponent);
  // The value is undefined before and after, so no signal changes that could make a binding
  // rewrite the field; `onDateChange` has to empty it itself.
  await type('input', '12');
  expect(find<HTMLInputElement>('input').value).toBe('');
});

test('chips: Enter adds trimmed text, or picks the highlighted suggestion among those not yet chosen', async () => {
  // Each item's value is its position, so Alpha has 0, a falsy value that must still count as
  // chosen.
  const items = ['Alpha', 'Alps', 'Beta'].map((name, value) => ({ name, value }));
  const { componentInstance: chips } = await render(ChipsAutocompleteComponent, { items, selectedItems: [items[0]] });
  const [added, picked] = [emitted(chips.addItem), emitted(chips.selectItem)];

  // The second text is blank and must add nothing, which is why `added` holds a single entry at
  // the end.
  for (const text of [' abc ', '  ']) {
    await type('input', text);
    await press('Enter');
  }
  await type('input', 'AL');
  expect(texts('mat-option')).toEqual(['Alps']);
  // The arrow key makes Alps the active option. Without it, Enter would add "AL" as a new entry.
  await press('ArrowDown');
  await press('Enter');
  expect([added, picked, find<HTMLInputElement>('input').value]).toEqual([['abc'], [items[1]], '']);
});

test('a chip is removed only after the confirmation', async () => {
  const fixture = await render(ChipsAutocompleteComponent, { selectedItems: [{ name: 'Alpha', value: 1 }] });
  const deleted = emitted(fixture.componentInstance.deleteItem);
  await click('Remove Alpha');
  // The click has only opened the question, so nothing may have been reported yet.
  expect(deleted).toEqual([]);
  await click('Confirm');
  await eventually(() => expect(deleted).toHaveLength(1));
});

test('a status search keeps the empty option, and a choice shows only when the caller passes it back', async () => {
  const options = [
    { value: '', label: 'None' },
    { value: 'ok', label: 'Okay' },
    { value: 'warn', label: 'Warning' },
  ];
  const fixture = await render(StatusSelectComponent, { options, value: 'ok', editable: true, searchable: true });
  const chosen = emitted(fixture.componentInstance.valueChange);
  await click(find('.mat-mdc-select-trigger'));
  await type('input[placeholder="Search..."]', ' WAR');
  // The search ignores case and outer spaces, and "None" stays because its value is the empty
  // text, not because its label matches.
  expect(texts('mat-option .status')).toEqual(['None', 'Warning']);
  expect(find('input[placeholder="Search..."]').closest('[role="listbox"]')).toBeNull();
  await click('Warning');
  // The choice has been reported, yet the trigger still reads "Okay" because the `value` input is
  // still "ok".
  await eventually(() => expect([chosen, texts('mat-select-trigger')]).toEqual([['warn'], ['Okay']]));
  await setInputs(fixture, { value: 'warn' });
  expect(texts('mat-select-trigger')).toEqual(['Warning']);
});

test('the time-zone picker takes the first match on Enter and can be emptied', async () => {
  const control = new FormControl('');
  await render(TimezonePickerComponent, { control });
  // No arrow key follows, so Enter has to take the first match by itself.
  await type('input', 'berl');
  await press('Enter');
  expect(control.value).toBe('Europe/Berlin');
  await click('Remove');
  expect(control.value).toBe('');
});

// A text that is no colour code leaves the last good colour in place: "#abcd" has four digits,
// "#zz12" is not hexadecimal and "abc123" lacks the hash sign.
test.each([
  { typed: ['#abc', '#abcd'], color: '#abc' },
  { typed: ['#A1B2C3'], color: '#A1B2C3' },
  { typed: ['#zz12', 'abc123'], color: '#000105' },
])('typing $typed as a colour gives $color', async ({ typed, color }) => {
  const fixture = await render(ColorPickerComponent, { initialColor: '#000105' });
  const colors = emitted(fixture.componentInstance.colorChanged);
  await click('Choose colour');
  for (const text of typed) {
    await type('input', text);
  }
  await press('Enter');
  await eventually(() => expect(colors).toEqual([color]));
});
