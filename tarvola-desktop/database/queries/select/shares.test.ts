/*
 * Checks who sees which shares and which rows the share statements reach. Before each test five
 * users sign in one after the other and each gets a different or equal role on animal 1; z, the
 * owner, comes last and stays signed in. The tests then switch or clear the user through
 * `Lib.userEmail` and compare what is left in the tables.
 */
import { beforeEach, expect, test } from 'vitest';
import type { RoleEnum } from '#common/records/role';
import { Lib } from '#desktop/support/lib';
import { ItemEntity } from '../../entities/items/item.entity';
import { grant, signIn } from '../../testing/seed';
import { describeOnBoth } from '../../testing/use-database';
import { DeleteQuery } from '../delete.query';
import { SelectQuery } from '../select.query';
import { UpdateQuery } from '../update.query';

/**
 * The order is neither that of the roles nor that of the addresses, so the expected lists can only
 * come from sorting.
 */
const roles: Record<string, RoleEnum> = { d: 'READER', c: 'READER', e: 'ANIMAL_READER', b: 'DATA_MANAGER', z: 'OWNER' };

describeOnBoth('shares', () => {
  beforeEach(async () => {
    for (const [email, role] of Object.entries(roles)) {
      await signIn(email);
      await grant('animal', [1], role);
    }
  });

  test('each role sees its part of the share list, the highest role first', async () => {
    // Manager b sees the others except animal reader e. Readers d and e see z, b and themselves,
    // but not c.
    const expected = { b: 'z b c d', d: 'z b d', e: 'z b e' };
    for (const [email, visible] of Object.entries(expected)) {
      Lib.userEmail = email;
      const shares = await SelectQuery.share.dtos('animal', 1, roles[email]);
      expect(shares.map((share) => share.email).join(' ')).toBe(visible);
      expect(shares.map((share) => share.role)).not.toContain('ANIMAL_READER');
    }
  });

  test('without a user or an address, share statements touch nothing', async () => {
    Lib.userEmail = '';
    await DeleteQuery.userShare('animal', 1, undefined);
    await UpdateQuery.shareFromItemDto('animal', { id: 1, label: 'nobody' });
    expect(await SelectQuery.item.ownIds('animal')).toEqual([]);
    // Reading by item does not depend on the signed-in user, so all five shares must still be
    // there, none of them with the new label.
    expect((await SelectQuery.share.byId('animal', 1)).map(({ label }) => label)).toEqual(Array(5).fill(undefined));
  });

  test('updates and deletes reach one user, in any letter case, and empty what the record lacks', async () => {
    await UpdateQuery.shareFromDto('animal', { email: 'C', role: 'DATA_MANAGER' }, 1);
    await DeleteQuery.userShare('animal', [1], 'D');
    await UpdateQuery.itemFromDto('animal', { id: 1, description: 'shy' });
    // The owner z is left out as the signed-in user, and d is gone although the delete named 'D'.
    expect((await SelectQuery.share.otherById('animal', 1)).map(({ userEmail, role }) => [userEmail, role])).toEqual([
      ['b', 'DATA_MANAGER'],
      ['c', 'DATA_MANAGER'],
      ['e', 'ANIMAL_READER'],
    ]);
    expect(await SelectQuery.all(ItemEntity)).toEqual([{ id: 'animal_1', description: 'shy' }]);
  });
});
