/*
 * Pins the spellings, the sort order and the request shape that the item and event helpers
 * produce, with a worked input for each rule.
 */
import { expect, test } from 'vitest';
import { compareItemsByName } from './compare-items';
import { EventTypeHelper } from './event-type-helper';
import { ItemTypeHelper } from './item-type-helper';

test('spells the kinds of item', () => {
  expect(ItemTypeHelper.toRoute('collarGroup', 3)).toBe('/collars/groups/3');
  expect(ItemTypeHelper.toDevicePath('kx9Sensor')).toBe('kx9-sensors');
  expect(ItemTypeHelper.fromActionName('Show Collar Groups')).toBe('collarGroup');
  expect(ItemTypeHelper.fromCellAction('trapGroups')).toBe('trapGroup');
  expect(() => ItemTypeHelper.fromPathString('collars')).toThrow('Incorrect path: collars');
});

test('spells the types of event', () => {
  // The method is passed to map unbound, so it must not rely on `this`.
  expect((['Activity', 'CollarLog'] as const).map(EventTypeHelper.toPageTitle)).toEqual(['Activities', 'Log Events']);
  expect(EventTypeHelper.toKey('Activity', 'Page')).toBe('activitiesEvents');
  expect(EventTypeHelper.toKey('Position', 'Map')).toBe('positionEventsMap');
});

test('a request for devices is a copy without animals', () => {
  const request = { animalIds: [1], lastX: 5 };
  // The strict comparison matters, because toEqual would also accept a leftover animalIds key that
  // holds undefined.
  expect(EventTypeHelper.setDeviceRequest([7, null], request)).toStrictEqual({ lastX: 5, deviceIds: [7] });
  expect(request).toStrictEqual({ animalIds: [1], lastX: 5 });
});

test('items sort naturally by name, then by id', () => {
  const items = [{ id: 1, name: 'Collar 10' }, { id: 3, name: 'collar 2' }, { id: 2, name: 'Collar 2' }, { id: 4 }];
  // The item without a name comes first, and 2 sorts before 10 because digits compare as numbers.
  // 'Collar 2' and 'collar 2' tie whatever their case, so ids 2 and 3 decide.
  expect(items.sort(compareItemsByName).map(({ id }) => id)).toEqual([4, 2, 3, 1]);
});
