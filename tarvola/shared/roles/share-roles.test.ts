/*
 * Checks how items are sorted by the effect of a new role, and how roles are ordered.
 */
import { expect, test } from 'vitest';
import { compareRoles, splitByRoleChange, splitUpdatableIds } from './share-roles';

const roles = { 12: 'OWNER', 13: 'READER', 14: '', 15: 'DATA_MANAGER' };

test('splits items by what a new role would do to them', () => {
  expect(splitByRoleChange(roles, 'DATA_MANAGER')).toEqual({
    downgradeIds: [12],
    upgradeIds: [13],
    unchangedIds: [15],
  });
  // Item 16 has no role and so is in neither list.
  expect(splitUpdatableIds(roles, ['12', '13', '14', '15', '16'], 'DATA_MANAGER')).toEqual({
    updatableIds: ['13', '15'],
    skippedHigherRoleIds: ['12'],
  });
});

test('unknown roles are listed last', () => {
  // 'ANIMAL_READER' is not in `roleOrder`, so it gets 4, behind 'READER' with 3.
  expect(['READER', 'ANIMAL_READER', 'OWNER'].sort(compareRoles)).toEqual(['OWNER', 'READER', 'ANIMAL_READER']);
});
