/*
 * Drives the parameter view, and the dialog in the last test, through the rendered page: each test
 * loads the same values into the store, renders, then types or clicks and compares the texts on
 * screen, the store's change list or the emitted events. The five parameters differ in the one
 * property that some filter rule looks at. Tests that need another shape override single inputs,
 * so the shared values must keep fitting the ids used there.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test } from 'vitest';
import type { ParameterConfigDto } from '#common/records/catalogue/parameter';
import {
  click,
  emitted,
  openDialog,
  render,
  screenProviders,
  setInputs,
  texts,
  type,
} from '#web/shared/testing/screen';
import { ParameterDataService } from '../display/parameter-data.service';
import { factory, parameter, subsystems, user, visibilityFlags } from '../testing/parameter-records';
import { ParameterDialogComponent } from './dialog/parameter-dialog.component';
import { ParameterViewComponent } from './parameter-view.component';

// The void drops the returned TestBed: Vitest takes a function returned by this hook for a cleanup
// step.
beforeEach(() => void TestBed.configureTestingModule({ providers: screenProviders }));

const categories = [{ id: 'main', name: 'Main' }];
/**
 * gps and stray have neither a config nor a loaded value; stray's subcategory is not among the
 * categories, and no expected list has it.
 */
const parameters = [
  parameter('remote', { validValueRange: { min: 1, max: 9 } }),
  parameter('local'),
  parameter('secret', { write: false, advanced: true }),
  parameter('gps', { subsystemId: 'gps' }),
  parameter('stray', { subcategory: 'Unlisted' }),
];
/**
 * The access levels decide the cases below: remote can be written by remote command, local over a
 * local link, and secret by neither.
 */
const configs: ParameterConfigDto[] = [
  { parameterId: 'remote', userAccess: 'WRITE_REMOTE', minFirmwareVersion: { major: 2, minor: 0, release: 0 } },
  { parameterId: 'local', userAccess: 'WRITE_LOCAL', minPcbTypeId: 'board' },
  { parameterId: 'secret', userAccess: 'NONE' },
];
/**
 * remote has a user value over its factory value, so it reads 5 and resets to 3. local and secret
 * have a factory value alone.
 */
const values = [factory('remote', '3'), user('remote', '5'), factory('local', '1'), factory('secret', '2')];

/**
 * The store is filled before rendering, so that the first pass already has values. The given
 * inputs come last and win, even when undefined: that is how a case takes the configs away.
 */
function show(inputs: Record<string, unknown>) {
  TestBed.inject(ParameterDataService).init(values);
  return render(ParameterViewComponent, {
    viewType: 'tab',
    isEditable: true,
    parameters,
    categories,
    subsystems,
    deviceTypeParameterConfigWithAvailableList: configs,
    ...inputs,
  });
}

// Reading drops gps, which has no value to show, while editing keeps its empty row. With
// WRITE_LOCAL, gps passes although it has no config of its own, but without the whole config list
// nothing is listed. A customer sees local once the edits do not travel remotely. The subsystem
// visibility hides gps from allUser and leaves it to allFactory.
test.each([
  [{}, 'remote local secret gps'],
  [{ isEditable: false }, 'remote local secret'],
  [{ basicOrAdvanced: 'basic' }, 'remote local gps'],
  [{ userAccess: ['WRITE_LOCAL'] }, 'local gps'],
  [{ userAccess: ['WRITE_LOCAL'], deviceTypeParameterConfigWithAvailableList: undefined }, ''],
  [{ userOrFactory: 'customer' }, 'remote gps'],
  [{ userOrFactory: 'customer', isRemote: false }, 'remote local gps'],
  [{ userOrFactory: 'allUser', userSubsystemVisibility: [true, false] }, 'remote local'],
  [{ userOrFactory: 'allFactory', userSubsystemVisibility: [true, false] }, 'remote local gps'],
])('with %j the view lists "%s"', async (inputs, names) => {
  await show(inputs);
  expect(texts('.name').join(' ')).toBe(names);
});

// 10 lies outside the range 1 to 9, yet it is recorded and counted as a change. Typing 5, the
// loaded user value, leaves no change behind, so the badge, the mark and the message go together.
test('an edit is marked, counted and checked, and goes when the loaded value is typed again', async () => {
  await show({});
  await type('input', '10');
  expect(texts('.badge, .changed-parameter .name, [role="alert"]')).toEqual(['1', 'remote', 'value out of range']);
  await type('input', '5');
  expect(texts('.badge, .changed-parameter, [role="alert"]')).toEqual([]);
});

// The range comes from the device type's config, in Hz, while typing and messages use MHz: 158 is
// above 157.2. In the second case the minimum exceeds the maximum, so no number could fit and the
// message names no bounds.
test.each([
  [{ min: 146_200_000, max: 157_200_000 }, 'value out of range: 146.2 to 157.2 MHz'],
  [{ min: 160_000_000, max: 157_200_000 }, 'no frequency suits all of these devices'],
])('a beacon frequency outside the band %j says "%s"', async (validValueRange, message) => {
  await show({
    parameters: [parameter('remote', { unit: 'Hz', length: 4 })],
    deviceTypeParameterConfigWithAvailableList: [{ ...configs[0], validValueRange }],
  });
  await type('input', '158');
  expect(texts('[role="alert"]')).toEqual([message]);
});

// No presetPatternParameter is given, so the view has to find names among its parameters. That
// parameter has no value and gets no row of its own here.
test('a pattern is read in words', async () => {
  const names = parameter('names', { subsystemIdentifier: 4, identifier: 28, enumCoding: { 1: 'Single Pulse' } });
  await show({ isEditable: false, parameters: [parameter('local', { value: 'VHF_PATTERN' }), names] });
  expect(texts('.value').join()).toContain('Pulse Type: Single Pulse');
});

// The empty text has to survive as a change of its own. If the field fell back to the factory
// value, it would show 3 while an empty value was waiting to be sent.
test('an emptied user value stays empty, as it will be sent, and can be discarded', async () => {
  await show({});
  await type('input', '');
  expect(TestBed.inject(ParameterDataService).changedParameterDataList()).toEqual([user('remote', '')]);
  expect(document.querySelector('input')?.value).toBe('');
  await click('Discard changes');
  expect(document.querySelector('input')?.value).toBe('5');
});

// The reset entry has no data, so the field falls back to the factory's 3. The second click on
// Submit comes after the connection is lost and must emit nothing, hence a single submission in
// the list.
test('a factory reset is submitted as a user value without data, and Reload drops it', async () => {
  const view = await show({ showReset: true, showSubmit: true, showReload: true, isFilled: true, isChanged: true });
  const submitted = emitted(view.componentInstance.submitParameter);
  await click('Reset to factory value: 3');
  expect(document.querySelector('input')?.value).toBe('3');
  await click('Submit');
  await setInputs(view, { isBluetoothLost: true });
  await click('Submit');
  expect(submitted).toEqual([[user('remote')]]);
  await click('Reload');
  expect(document.querySelector('input')?.value).toBe('5');
});

// Here the reset records the factory's 3 as a user value instead of an entry without data, and
// emptying the field is an error.
test('a signed number has a value at all times: a reset enters that of the factory, and it cannot be emptied', async () => {
  await show({ showReset: true, parameters: [parameter('remote', { value: 'SIGNED_INT' })] });
  await click('Reset to factory value: 3');
  expect(TestBed.inject(ParameterDataService).changedParameterDataList()).toEqual([user('remote', '3')]);
  await type('input', '');
  expect(texts('[role="alert"]')).toEqual(['not a number']);
});

// Of the new parameters just secret is left, which is advanced. Nothing answers the request by
// changing the input, so the basic list stays empty and the first custom page becomes the current
// one.
test('the view asks for the other mode when its own has no parameters', async () => {
  const view = await show({ basicOrAdvanced: 'basic', categoryTitles: [{ label: 'Schedule', value: 'GPS' }] });
  const modes = emitted(view.componentInstance.basicOrAdvancedChange);
  await setInputs(view, { parameters: [parameters[2]] });
  expect([modes, texts('[aria-current="true"]')]).toEqual([['advanced'], ['Schedule']]);
});

// The first three texts are the column headings. 5 turns into two names, 0 into an empty text, and
// the dash, which is no flags value, stays as it is. The empty text still counts as a text, so no
// column falls back to the store's value.
test('each device column shows its own visibility flags', async () => {
  const columns = ['5', '0', '—'].map((flags, id) => [`Device ${id}`, new Map([['flags', flags]])] as const);
  await show({ viewType: 'accordion', parameters: [visibilityFlags], valueOverrideByParameterId: new Map(columns) });
  expect(texts('.value')).toEqual(['Device 0', 'Device 1', 'Device 2', 'System, UHF', '', '—']);
  expect(document.querySelector('quillmark-parameter-value')).toBeNull();
});

// secret, whose access is NONE, is missing at first and joins the other two after the click.
test('the dialog shows what is not for customers only under "All"', async () => {
  const data = { parameterDataList: values, parameters, categories, deviceTypeParameterConfig: configs, idDevice: 7 };
  await openDialog(ParameterDialogComponent, data);
  expect(texts('h2, quillmark-parameter-value')).toEqual(['Device 7 - Parameter', '5 (Factory: 3)', '1 (Factory)']);
  await click('All');
  expect(texts('.name')).toEqual(['remote', 'local', 'secret']);
});
