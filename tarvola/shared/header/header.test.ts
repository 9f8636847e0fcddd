/*
 * Renders the header item and the header field and works them through clicks, typing and key
 * presses. The results are compared with what the page shows, what the control holds and what the
 * outputs have emitted.
 */
import { TestBed } from '@angular/core/testing';
import { FormControl } from '@angular/forms';
import { beforeEach, expect, test } from 'vitest';
import { click, emitted, find, press, render, screenProviders, setInputs, texts, type } from '../testing/screen';
import { HeaderFieldComponent } from './header-field/header-field.component';
import { HeaderItemComponent } from './header-item/header-item.component';

const options = [
  { label: 'One', value: 1 },
  { label: 'Two', value: 2 },
];

beforeEach(() => void TestBed.configureTestingModule({ providers: screenProviders }));

// Zero is a value and must show as "0". A missing value shows the prompt, or nothing when
// read-only, and then the click must not open the item either.
test.each([
  { inputs: { value: 0 }, shown: '0', opens: true },
  { inputs: {}, shown: 'Select', opens: true },
  { inputs: { readonly: true }, shown: '', opens: false },
])('an item with $inputs shows "$shown"', async ({ inputs, shown, opens }) => {
  const fixture = await render(HeaderItemComponent, inputs);
  await click(find('.value'));
  expect([texts('.value'), fixture.componentInstance.isOpen()]).toEqual([[shown], opens]);
});

test('an item closes when `isClosed` turns true, not while it stays so, and on Enter unless that has another use', async () => {
  const fixture = await render(HeaderItemComponent);
  const states = emitted(fixture.componentInstance.openChange);
  await click(find('.value'));
  await setInputs(fixture, { isClosed: true });
  // `isClosed` is still true here, yet the click opens the item again: the input acts only when it
  // changes.
  await click(find('.value'));
  // Plays the part of a widget that uses Enter itself. On the body it runs before the item's own
  // listener on the document, and `once` keeps it from touching later presses.
  document.body.addEventListener('keydown', (event) => event.preventDefault(), { once: true });
  await press('Enter');
  // Sent from `.value` so that the button is the event's target. A dispatched key event does not
  // press a button as a real key would, so only the item's Enter handling is tried.
  find('.value').dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
  find('.value').dispatchEvent(new KeyboardEvent('keyup', { key: 'Enter', bubbles: true }));
  // Opened, closed by the input, opened again: neither Enter so far has added a closing.
  expect(states).toEqual([true, false, true]);
  await press('Enter');
  expect(states).toEqual([true, false, true, false]);
});

// `written` is what the control holds and `reported` what `valueChange` emits. They differ for
// chips, where the control gets the list and listeners the single choice. Only list and select
// also end the editing.
test.each([
  { kind: 'list', open: async () => {}, written: 2, reported: 2, closes: [true] },
  { kind: 'select', open: () => click(find('mat-select')), written: 2, reported: 2, closes: [true] },
  { kind: 'multi', open: async () => {}, written: [2], reported: [2], closes: [] },
  { kind: 'radio', open: async () => {}, written: 2, reported: 2, closes: [] },
  { kind: 'autocomplete', open: () => type('input', 'x'), written: 2, reported: 2, closes: [] },
  { kind: 'chips', open: () => type('input', 'x'), written: [2], reported: 2, closes: [] },
])('a choice in a $kind field is written and reported', async ({ kind, open, written, reported, closes }) => {
  const control = new FormControl();
  const { componentInstance: field } = await render(HeaderFieldComponent, { type: kind, options, control });
  const [values, closings] = [emitted(field.valueChange), emitted(field.isClosedChange)];
  await open();
  await click('Two');
  expect([control.value, values, closings]).toEqual([written, [reported], closes]);
});

// "2" finds the option with the number 2 because labels are looked up by text; 7 has no option and
// shows as itself.
test.each([
  ['2', 'Two'],
  [7, '7'],
])('an autocomplete field shows the value %j as %s', async (value, shown) => {
  await render(HeaderFieldComponent, { type: 'autocomplete', options, control: new FormControl(value) });
  expect(find<HTMLInputElement>('input').value).toBe(shown);
});
