/*
 * Pins down the REST names of item kinds and event types, and the pairing of members with their
 * groups. The expected strings also fix the order of the lists.
 */
import { expect, test } from 'vitest';
import { EventHelpGeneric } from './event-help-generic';
import { ItemHelpGeneric } from './item-help-generic';

test('item kinds have their REST names', () => {
  // The method can go to map bare: it takes one parameter, so the index is ignored, and it does
  // not use `this`.
  expect(ItemHelpGeneric.all().map(ItemHelpGeneric.toOpenApiTag).join(' ')).toBe(
    'Collars Traps DropOffs ExternalSensors Cameras ConfigurationDevices DataLoggers KX9Sensors Animals ' +
      'AnimalGroups CollarGroups TrapGroups',
  );
});

test('only animals, collars and traps have groups', () => {
  expect(ItemHelpGeneric.member().map(ItemHelpGeneric.toGroup)).toEqual(ItemHelpGeneric.group());
  expect(ItemHelpGeneric.group().map(ItemHelpGeneric.toMember)).toEqual(ItemHelpGeneric.member());
  expect(ItemHelpGeneric.toGroup('dropOff')).toBeUndefined();
  expect(ItemHelpGeneric.toMember('collar')).toBeUndefined();
});

test('event types have their REST names, with positions last', () => {
  // Needs the arrow function, since a bare method would get map's index as isGPS.
  const tags = (isGPS: boolean, isLogEvents: boolean) =>
    EventHelpGeneric.all().map((type) => EventHelpGeneric.toOpenApiTag(type, isGPS, isLogEvents));
  expect(tags(false, false).join(' ')).toBe(
    'Mortalities MortalityImplants Proximities Separations TrapEvents VaginalImplants VirtualFenceEvents ' +
      'Activities CollarLogs Positions',
  );
  // Each flag changes one name and leaves its neighbour alone.
  expect(tags(true, false).slice(-2)).toEqual(['CollarLogs', 'GPSPositions']);
  expect(tags(false, true).slice(-2)).toEqual(['CollarLogEvents', 'Positions']);
});
