// @vitest-environment node
import { expect, test } from 'vitest';
import * as mocks from './mock-connections';

/**
 * Takes in whatever the module exports, so a new mock is tested without being listed here.
 */
const records = Object.values(mocks);

test.each(Object.entries(mocks).filter(([, { isNotLoaded }]) => !isNotLoaded))('%s is complete', (_name, record) => {
  // The empty default only keeps the filter below from failing on undefined; a record without
  // writeable parameters is still rejected by the loop at the end.
  const { deviceId, device, deviceType, availableData, writeableParameters = [] } = record;
  const ids = deviceType?.availableParameters?.map(({ parameterId }) => parameterId) ?? [];
  // Comparing the offenders with an empty list makes a failure show which ids are wrong.
  expect(ids.filter((id) => !/^[0-9a-f]{24}$/.test(id))).toEqual([]);
  expect(new Set(ids).size).toBe(ids.length);
  expect(writeableParameters.filter((parameter) => !ids.includes(parameter.parameterId))).toEqual([]);
  expect(device?.id).toBe(deviceId);
  for (const list of [ids, writeableParameters, availableData, device?.parameterDataList, device?.schedules]) {
    expect(list).not.toHaveLength(0);
  }
});

test('a beacon pattern has a range for each byte and no limits as a whole', () => {
  const configs = records.flatMap(({ deviceType }) => deviceType?.availableParameters ?? []);
  // A minimum of '0' is a non-empty string and therefore counts as set.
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

test('no two records share an object', () => {
  const objectsIn = (value: unknown): unknown[] =>
    value && typeof value === 'object' ? [value, ...Object.values(value).flatMap(objectsIn)] : [];
  // The inner set drops repeats within one record, so only objects shared between records fail.
  // The structuredClone in notLoaded is what keeps its results apart from their source.
  const objects = records.flatMap((record) => [...new Set(objectsIn(record))]);
  expect(new Set(objects).size).toBe(objects.length);
});
