/*
 * Pins down the item ids, the split between the web and the user API, and the order of the share
 * roles. The tests call static methods of `ItemHelp` and `RoleHelp` that need no database.
 */
import { expect, test } from 'vitest';
import { ItemHelp } from './item.help';
import { RoleHelp } from './role.help';

test('every item id reads back as its kind and number; a malformed one does not', () => {
  for (const kind of ItemHelp.all()) {
    expect(ItemHelp.fromItemId(ItemHelp.toItemId(kind, 12))).toEqual([kind, 12]);
  }
  // Words match by exact case, so `Collar` finds no class, and the empty text after `_` gives NaN
  // rather than 0.
  expect(ItemHelp.fromItemId('Collar_')).toEqual([undefined, NaN]);
});

test.each([
  ['collar', 'update', true],
  ['collar', 'delete', false],
  ['animal', 'getAll', true],
  ['animal', 'update', false],
  ['trapGroup', 'getAll', false],
] as const)('the web API serves %s.%s: %s', (kind, action, isWebApi) => {
  expect(ItemHelp.isWebApi(kind, action)).toBe(isWebApi);
});

// `ADMIN` has no place in the order and so reaches no given minimum, whereas a missing minimum
// lets `OWNER` through.
test.each([
  ['ANIMAL_READER', 'READER', false],
  ['READER', 'READER', true],
  [{ role: 'DEVICE_MANAGER' }, 'DATA_MANAGER', true],
  [undefined, 'ANIMAL_READER', false],
  ['OWNER', undefined, true],
  ['ADMIN', 'ANIMAL_READER', false],
] as const)('%j is at least %s: %s', (role, atLeast, expected) => {
  expect(RoleHelp.isAtLeast(role, atLeast)).toBe(expected);
});

test('an animal reader is no role to assign or to upgrade from', () => {
  expect(RoleHelp.all()).toEqual(['READER', 'DATA_MANAGER', 'DEVICE_MANAGER', 'OWNER']);
  expect(RoleHelp.isUpgraded('ANIMAL_READER', 'OWNER')).toBe(false);
  expect(RoleHelp.isUpgraded('READER', 'OWNER')).toBe(true);
});
