/*
 * Checks the demo project as loaded into a fresh store, and the parameter catalogue on its own.
 * The first test counts events by type against a fixed present; the second looks for duplicates
 * and gaps.
 */
import { expect, test } from 'vitest';
import { EventHelpGeneric } from '#common/channel/event-help-generic';
import { ParameterValueType } from '#common/records/enumerations/catalogue';
import { CloudStore } from '../../cloud/store/cloud-store';
import { wholeDevice } from '../../cloud/store/event-query';
import { parameters } from '../catalogue/parameters';
import { DAY, iso } from '../time';
import { loadProject } from './load-project';

test('the demo project has events of every kind, up to today and none from the future', () => {
  const store = new CloudStore();
  // Twenty minutes past midnight is a hard case: an event set to a later hour of the current day
  // would lie in the future and fail the count below.
  const now = Date.UTC(2027, 2, 1, 0, 20);
  loadProject(store, 'demo', now);
  // Traps are needed beside the collars, because Trap events belong to them.
  const devices = [...store.items('collar'), ...store.items('trap')].map(({ record }) => wholeDevice(record.id));
  for (const type of EventHelpGeneric.all()) {
    expect(store.events.count(type, devices), type).toBeGreaterThan(0);
    expect(store.events.count(type, devices, { afterSCTS: iso(now) }), type).toBe(0);
  }
  expect(store.events.count('Position', devices, { afterUTC: iso(now - DAY) })).toBeGreaterThan(100);
  store.close();
});

test('no two parameters of the catalogue can be confused, and every value type occurs', () => {
  expect(new Set(parameters.map(({ id }) => id)).size).toBe(parameters.length);
  // Settings are looked up by this pair, so a duplicate would make a lookup ambiguous even with
  // distinct ids.
  const pairs = parameters.map(({ subsystemIdentifier, identifier }) => `${subsystemIdentifier}:${identifier}`);
  expect(new Set(pairs).size).toBe(parameters.length);
  const unused = Object.values(ParameterValueType).filter((type) => !parameters.some(({ value }) => value === type));
  expect(unused).toEqual([]);
});
