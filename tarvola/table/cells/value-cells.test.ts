/*
 * Drives the value cells as a user would, with clicks, typing and keys, and compares the shown
 * texts and the emitted values. `dropOffTooltip` is a plain function and is called without
 * rendering. The array from `emitted` is taken before the interaction, because it collects what
 * comes after.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test } from 'vitest';
import {
  click,
  emitted,
  eventually,
  find,
  press,
  render,
  screenProviders,
  texts,
  type,
} from '#web/shared/testing/screen';
import { DatatableCommandContentComponent } from './commands/command-content/datatable-command-content.component';
import { dropOffTooltip } from './devices/drop-off/drop-off-tooltip';
import { DatatableSvgComponent } from './display/svg/datatable-svg.component';
import { DatatableAutocompleteInputComponent } from './editors/autocomplete-input/datatable-autocomplete-input.component';
import { DatatableDateWithRelativeWeeksComponent } from './editors/date-with-relative-weeks/datatable-date-with-relative-weeks.component';
import { DatatableInputComponent } from './editors/input/datatable-input.component';
import { DatatableRmaDeviceSelectorComponent } from './returns/rma-device-selector/datatable-rma-device-selector.component';

beforeEach(() => {
  TestBed.configureTestingModule({ providers: screenProviders });
});

test('the text cell edits its uncut value; Escape discards and Enter submits as typed', async () => {
  const fixture = await render(DatatableInputComponent, { value: 'twelve chars', trim: 10, editable: true });
  const values = emitted(fixture.componentInstance.valueChange);
  // Ten of the twelve characters remain, and the dots come on top of `trim`.
  expect(texts('.prose')).toEqual(['twelve cha...']);
  await click('Edit');
  await type('input', 'discarded');
  await press('Escape');
  await click('Edit');
  // A reopened editor starts from `value` again, neither from the discarded text nor from the cut
  // one.
  expect(find<HTMLInputElement>('input').value).toBe('twelve chars');
  await type('input', ' abc ');
  await press('Enter');
  // The single entry shows that Escape emitted nothing and that the spaces around `abc` are kept.
  expect(values).toEqual([' abc ']);
});

test('Enter on a highlighted suggestion submits it', async () => {
  const fixture = await render(DatatableAutocompleteInputComponent, {
    options: ['Alpha', 'beta', 'ALPHABET'],
    editable: true,
  });
  const values = emitted(fixture.componentInstance.valueChange);
  await click('Edit');
  await type('input', 'alp');
  // Matching ignores case, while the options keep their own spelling and order.
  expect(texts('mat-option')).toEqual(['Alpha', 'ALPHABET']);
  await press('ArrowDown');
  await press('Enter');
  // The highlighted option goes out, not the typed `alp`.
  await eventually(() => expect(values).toEqual(['Alpha']));
});

// 13 January is 12 days after the base day and shows week 2 and day 5, yet Days 0 leads to 8
// January: the sum uses one whole week. 20 December is 12 days before; with Weeks set to 1 its -5
// days stay, and 7 - 5 = 2 days after the base day is 3 January. Text that is no number emits
// nothing.
test.each([
  { date: '2024-01-13', shown: ['2', '5'], field: 'Days', text: '0', moved: ['2024-01-08T00:00:00.000Z'] },
  { date: '2023-12-20', shown: ['-1', '-5'], field: 'Weeks', text: '1', moved: ['2024-01-03T00:00:00.000Z'] },
  { date: '2024-01-11', shown: ['1', '3'], field: 'Weeks', text: 'x', moved: [] },
])('the date cell at $date, with $field set to $text', async ({ date, shown, field, text, moved }) => {
  const fixture = await render(DatatableDateWithRelativeWeeksComponent, { date, baseDate: '2024-01-01T18:00:00Z' });
  const dates = emitted(fixture.componentInstance.dateOutput);
  expect(Array.from(document.querySelectorAll('input'), ({ value }) => value)).toEqual([date, ...shown]);
  await type(`[aria-label="${field}"]`, text);
  find(`[aria-label="${field}"]`).blur();
  // The 18:00 of `baseDate` plays no part: the dates come out at midnight UTC, and just once
  // although a blur follows the typing.
  expect(dates.map((day) => day?.toISO())).toEqual(moved);
});

test('the picture cell draws markup without its scripts', async () => {
  await render(DatatableSvgComponent, { svg: '<svg onload="alert(1)"><script>alert(1)</script><circle r="4"/></svg>' });
  // The `onload` handler goes as well as the script element, while the circle stays and a fixed
  // size is added.
  expect(find('svg').outerHTML).toBe('<svg width="40px" height="40px"><circle r="4"></circle></svg>');
});

// In mode `relative` the number counts seconds: 90000 is 25 hours, so 1d 1h. In mode `2` it counts
// milliseconds: 1209600000 is 14 days. The absolute time counts seconds from the start of 2000:
// 1252800 is 14.5 days, noon UTC on 15 January, which is already the 16th in some time zones.
// Units that are zero leave their spaces behind.
test.each([
  [{ releaseTimeMode: 'relative', relativeReleaseTime: '90000' }, /\n\nRelative Release Time: {2}1d {2}1h $/],
  [{ releaseTimeMode: '2', relativeReleaseTime: '1209600000' }, /\n\nRelative Release Time: 2w {3}$/],
  [{ releaseTimeMode: '1', absoluteReleaseTime: '1252800' }, /\nAbsolute Release Time:2000-01-1[56] \d\d:\d\d\n$/],
])('the drop-off tooltip for %o', (release, ending) => {
  expect(dropOffTooltip({ dropOffId: 12, ...release })).toMatch(ending);
});

test('a command lists its content, and only one is expanded at a time', async () => {
  const content = {
    deviceCommand: { deviceCommandType: 'DROP_OFF_RELEASE', data: '12' },
    schedules: [{ scheduleType: 'GPS' }],
    parameterDataList: [{ parameterId: 'known' }, { parameterId: 'unknown' }],
    virtualFenceConstructionRules: [{}],
  };
  const parameters = [{ id: 'known', name: 'Delay', subcategory: 'Mortality' }];
  await render(DatatableCommandContentComponent, { row: { idCommand: 1, ...content }, parameters });
  // The content makes five chips, of which a collapsed cell shows the first and counts the other
  // four. A parameter without a definition appears under its id.
  await click('+4');
  expect(texts('.chip')).toEqual([
    'Drop Off Release: 12',
    'GPS Schedule',
    'Mortality Delay',
    'unknown',
    'Virtual Fence',
  ]);
  // The same content under another `idCommand` starts collapsed, so the expansion belongs to one
  // command and not to the content.
  await render(DatatableCommandContentComponent, { row: { idCommand: 2, ...content }, parameters });
  expect(texts('.chip')).toEqual(['Drop Off Release: 12', '+4']);
});

test.each([
  { schedules: undefined, shown: ['Remove Fences'] },
  { schedules: [{ scheduleType: 'GPS' }], shown: ['GPS Schedule'] },
])('an empty list of fences says something only by itself: $shown', async ({ schedules, shown }) => {
  await render(DatatableCommandContentComponent, { row: { schedules, virtualFenceConstructionRules: [] } });
  expect(texts('.chip')).toEqual(shown);
});

test('a return offers its identified device first, and does not stay on manual identification', async () => {
  const fixture = await render(DatatableRmaDeviceSelectorComponent, {
    identification: { deviceId: 9, state: 'IDENTIFIED' },
    connectedDevices: [{ deviceId: 7, type: 'NATIVE_BLUETOOTH', deviceType: { name: 'Collar' } }, { type: 'USB' }],
  });
  const choices = emitted(fixture.componentInstance.selectDevice);
  // The second round shows that the select was reset: had it stayed on the manual entry, choosing
  // that entry again would be no change and would emit nothing.
  for (let round = 0; round < 2; round++) {
    await click(find('.mat-mdc-select-trigger'));
    // The USB device has no `deviceId` and is left out.
    expect(texts('mat-option')).toEqual(['Not Identified', 'Manual Identification', '9', '7 - Collar - BLE']);
    await click('Manual Identification');
  }
  expect(choices).toEqual(['MANUAL', 'MANUAL']);
});
