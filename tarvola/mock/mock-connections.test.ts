// @vitest-environment node
import { expect, test } from 'vitest';
import * as mocks from './mock-connections';

const records = Object.values(mocks);

test.each([
  // Parameter configurations, values, values with data, schedules, fences, and the configurations by access level.
  ['mockAdminConnection36976', [150, 193, 144, 5, 3], [45, 17, 3, 8, 39]],
  ['mockAdminConnection36978', [150, 203, 139, 7, 2], [80, 15, 22, 11, 22]],
  ['mockAdminConnection39923', [158, 178, 151, 5, 2], [43, 24, 3, 8, 42]],
  ['mockNativeBleConnection39743', [81, 91, 81, 4, undefined], [54, 8, 10, 4, 5]],
  ['mockConnection36976', [147, 114, 66, 5, 3], [78, 15, 22, 11, 21]],
  ['mockConnection36978', [147, 112, 62, 7, 2], [78, 15, 22, 11, 21]],
  ['mockConnection39923', [152, 76, 52, 5, 2], [76, 17, 25, 11, 23]],
] as const)('%s is complete', (name, sizes, byAccess) => {
  const { device, deviceType } = mocks[name];
  const configs = deviceType?.availableParameters ?? [];
  const withData = device?.parameterDataList?.filter((entry) => 'data' in entry);
  const lists = [
    configs,
    device?.parameterDataList,
    withData,
    device?.schedules,
    device?.virtualFenceConstructionRules,
  ];
  expect(lists.map((list) => list?.length)).toEqual(sizes);

  const levels = ['NONE', 'READ_LOCAL', 'READ_REMOTE', 'WRITE_LOCAL', 'WRITE_REMOTE'];
  expect(levels.map((level) => configs.filter(({ userAccess }) => userAccess === level).length)).toEqual(byAccess);
  expect(configs.filter(({ parameterId }) => !/^[0-9a-f]{24}$/.test(parameterId))).toEqual([]);
});

test('the writeable parameters and the data amounts are complete', () => {
  const loaded = [
    mocks.mockConnection36976,
    mocks.mockConnection36978,
    mocks.mockConnection39923,
    mocks.mockNativeBleConnection39744,
  ];
  expect(loaded.map(({ writeableParameters }) => writeableParameters?.length)).toEqual([32, 30, 21, 35]);
  expect(loaded.map(({ availableData }) => availableData?.map(({ amount }) => amount))).toEqual([
    [242, 735, 165, 47, 0, 0, 0, 0, 3, 995, 998, null],
    [0, 150, 7, 581, 0, 72, 0, 0, 0, 54, 54, null],
    [6, 260, 4, 0, 0, 0, 2, 0, 2, 512, 3, null],
    [80, 3, 512, 512],
  ]);
});

test('a beacon pattern has a range for each byte and no limits as a whole', () => {
  const configs = records.flatMap(({ deviceType }) => deviceType?.availableParameters ?? []);
  expect(configs.filter(({ validValueRange, parsedMin }) => validValueRange?.bytewise && parsedMin)).toEqual([]);
});

test.each([
  ['mockAdminConnection36976', '2026-05-07T11:55:34.000Z', 3620, [3, 7, 6], 2],
  ['mockAdminConnection39923', '2026-05-07T12:53:08.000Z', 3660, [4, 1, 5], 1],
  ['mockConnection36976', '2026-04-27T11:47:06.000Z', 3620, [4, 1, 5], 1],
  ['mockConnection36978', '2000-01-01T00:00:02.000Z', undefined, [4, 2, 6], 0],
  ['mockConnection39923', '2026-04-27T11:43:07.000Z', 3660, [4, 2, 6], 0],
] as const)('%s tells its time, voltage and firmware', (name, time, voltage, [major, minor, release], updates) => {
  const { deviceTime, mainVoltage, firmwareVersion, newerFirmwareVersions } = mocks[name];
  expect([deviceTime, mainVoltage, firmwareVersion?.version]).toEqual([time, voltage, { major, minor, release }]);
  expect(newerFirmwareVersions).toHaveLength(updates);
});

test('no two of the ten records share an object', () => {
  const objectsIn = (value: unknown): unknown[] =>
    value && typeof value === 'object' ? [value, ...Object.values(value).flatMap(objectsIn)] : [];
  const objects = records.flatMap((record) => [...new Set(objectsIn(record))]);
  expect([records.length, new Set(objects).size]).toEqual([10, objects.length]);
});
