/*
 * Checks how parameter values are shown, edited and exported. The format tests compare single
 * texts, the store tests make edits and read the lists computed from them, and the last test
 * compares a whole export document.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import type { ParameterDto } from '#common/records/catalogue/parameter';
import { factory, parameter, subsystems, user, visibilityFlags } from '../testing/parameter-records';
import { ParameterDataService } from './parameter-data.service';
import { buildParameterExportDocument } from './parameter-export';
import { ParameterFormatService } from './parameter-format.service';

const format = new ParameterFormatService();

// Each row holds the parameter's fields, the stored text and the expected one. Several sit at a
// limit: 1000 ms keeps its unit because only values above 1000 are scaled, and 1000000 bytes are
// not above the megabyte limit and so read in kB. The span of 93784000 ms has 4 seconds left over,
// which the limit of three units drops. The text "constructor" must not find the property that
// every object inherits.
test.each<[Partial<ParameterDto>, string, string | undefined]>([
  [{}, '12', '12'],
  [{ unit: 'ms' }, '1000', '1000 ms'],
  [{ unit: 'ms' }, '2500', '3 s'],
  [{ unit: 'mV' }, '1005', '1.01 V'],
  [{ unit: 'bytes' }, '1000000', '1000 kB'],
  [{ unit: 'byte' }, '2000001', '2 MB'],
  [{ unit: 'Hz' }, '150000000', '150.000 MHz'],
  [{ unit: 'ms', enumCoding: { 0: 'Off' } }, '0', 'Off'],
  [{ subsystemIdentifier: 14, identifier: 2 }, '1', ''],
  [{ value: 'DAYTIME' }, '45', '00:00:45'],
  [{ value: 'DAYTIME' }, '90000', '25:00'],
  [{ value: 'DATE_TIME' }, '61', '2000-01-01 00:01:01'],
  [{ value: 'DATE_TIME' }, '!12', '!12'],
  [{ value: 'DATE_AND_VERSION_1_1_1' }, '31,1.2.3', '1.2.3 (2000-02-01)'],
  [{ value: 'TIME_SPAN', factor: 1000 }, '93784000', '1 d 2 h 3 m'],
  [{ value: 'TIME_SPAN', factor: 60_000 }, '61000', '1 m'],
  [{ value: 'TIME_ZONE' }, '22', '05:30'],
  [{ value: 'TIME_ZONE' }, '-1', '-00:15'],
  [{ value: 'BAND_FLAGS', length: 2 }, '255', '0x00ff'],
  [{ value: 'BAND_FLAGS' }, '0', ''],
  [{ value: 'VHF_PATTERN' }, '1,20,500', 'Pulse Type: Single\nPulse Length: 20 ms\nPeriod Length: 500 ms'],
  [{ value: 'STRING', enumCoding: {} }, 'constructor', 'constructor'],
  [{ value: 'SIGNED_INT', unit: '°C' }, '-4', '-4 °C'],
  [visibilityFlags, '4292870149', 'System, UHF, Camera'],
  [{ value: undefined }, '1', undefined],
])('%j shows %s as %j', (fields, data, text) => {
  // Gives the pulse type its name: code 1 reads "Single". Other value types ignore it.
  const patterns = parameter('patterns', { enumCoding: { 1: 'Single' } });
  expect(format.getFormattedData({ data }, parameter('a', fields), patterns, subsystems)).toBe(text);
});

// The factory value is added only where it differs from the user's. In the last case the
// "(Factory)" label comes from the fourth argument, which is true for all rows.
test.each([
  { data: '5', showFactory: true, text: '5 (Factory: 3)' },
  { data: '5', showFactory: false, text: '5' },
  { data: '3', showFactory: true, text: '3' },
  { data: undefined, showFactory: true, text: '3 (Factory)' },
])('a user value of $data over the factory value reads "$text"', ({ data, showFactory, text }) => {
  const row = { parameter: parameter('a'), factory: factory('a', '3'), user: user('a', data) };
  expect(format.getReadOnlyFormat(row, undefined, showFactory, true)).toBe(text);
});

test('the store lists a factory reset with the value that it restores', () => {
  const store = TestBed.inject(ParameterDataService);
  store.init([factory('a', '3'), user('a', '5'), factory('b', '1')]);
  // Without data this is a factory reset, so the factory value follows it in the second list. The
  // empty text for `b` is an ordinary edit and brings no factory entry along.
  store.record(user('a'));
  store.record(user('b', ''));
  expect(store.updatedParameterDataList()).toEqual([factory('a', '3'), factory('b', '1'), user('a'), user('b', '')]);
  expect(store.changedParameterDataListWithFactoryReset()).toEqual([user('a'), factory('a', '3'), user('b', '')]);
  expect(store.isChanged()).toBe(true);

  // Set directly, because `record` would drop an edit that equals the loaded value.
  store.changedParameterDataList.set([user('a', '5')]);
  expect([store.isChanged(), store.isParameterChanged('a')]).toEqual([false, false]);
  // The entries become edits over an empty base, where even one without data counts as a change.
  store.init([user('a')], false);
  expect([store.isChanged(), store.parameterDataList()]).toEqual([true, []]);
});

test('a differing value whose edit is taken back while it is written leaves no edit', () => {
  const store = TestBed.inject(ParameterDataService);
  store.follow([factory('a', '3'), user('a')], new Set(['a']));
  store.record(user('a', '7'));
  store.undo('a');
  // With the edit undone, no value is shown for `a`. Were it compared with "7" all the same, an
  // edit without data would remain, which means a factory reset.
  store.markStored([user('a', '7')]);
  expect([store.changedParameterDataList(), store.updatedParameterDataList()]).toEqual([
    [],
    [factory('a', '3'), user('a', '7')],
  ]);
});

test('the export holds the header, the values in order, the schedules and the fence', () => {
  const fence = { insidePoint: { latitude: 1, longitude: 2 }, fencePoints: [] };
  // The parameter `unset` has no entry in the data list and is left out, as is the category that
  // no parameter belongs to. The user entry of `voltage` has no data, so the factory's 3700 mV are
  // written as "3.70 V".
  const document = buildParameterExportDocument({
    metadata: { device: 'Collar 1' },
    includeExportedAt: false,
    categories: [
      { id: 'unused', name: 'Unused' },
      { id: 'main', name: 'Main', subcategories: ['Power'] },
    ],
    parameters: [
      parameter('untyped', { value: undefined, orderInSubcategory: 2 }),
      parameter('blank', { orderInSubcategory: 1 }),
      parameter('unset'),
      parameter('voltage', { subcategory: 'Power', unit: 'mV' }),
    ],
    parameterDataList: [user('voltage'), factory('voltage', '3700'), user('untyped', '1'), user('blank')],
    filteredSchedules: [{ scheduleType: 'EXTERNAL_SENSOR_RECEIVER', userDefined: true, rules: [] }],
    virtualFenceConstructionRules: [fence],
  });
  // `orderInSubcategory` puts `blank` first. `untyped` has no `value`, because its type cannot be
  // shown and JSON leaves out undefined.
  const unsorted = [
    { id: 'blank', name: 'blank', value: '' },
    { id: 'untyped', name: 'untyped' },
  ];
  const schedule = { scheduleType: 'EXTERNAL_SENSOR_RECEIVER', rules: [] };
  // Comparing the texts also checks the order of the keys, which `toEqual` would ignore.
  expect(JSON.stringify(document)).toBe(
    JSON.stringify({
      device: 'Collar 1',
      categories: [
        {
          name: 'Main',
          subcategories: [
            { name: 'Power', parameters: [{ id: 'voltage', name: 'voltage', value: '3.70 V' }] },
            { name: 'No Subcategory', parameters: unsorted },
          ],
        },
        { name: 'Schedules', subcategories: [{ name: 'Unknown Schedule', data: schedule }] },
        { name: 'Virtual Fence Map', subcategories: [{ name: 'Rules', data: [fence] }] },
      ],
    }),
  );
});
