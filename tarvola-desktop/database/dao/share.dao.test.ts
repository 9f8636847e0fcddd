/*
 * Checks how roles on collars and collar groups follow from each other when shares, members,
 * owners or groups change. The tests act through ShareDao and ItemDao as the signed-in user,
 * switch users with signIn, and compare the resulting roles of one person through rolesOf. The
 * expectations rest on the order READER, DATA_MANAGER, DEVICE_MANAGER, OWNER, from low to high.
 */
import { beforeEach, expect, test } from 'vitest';
import type { ShareRole } from '#common/records/enumerations/item';
import { SelectQuery } from '../queries/select.query';
import { ANN, BO, CY, startProject } from '../testing/sample-project';
import { signIn } from '../testing/seed';
import { describeOnBoth } from '../testing/use-database';
import { ItemDao } from './item.dao';
import { ShareDao } from './share.dao';

/**
 * Builds the share list for one person. The role stays undefined for deletions, which need just
 * the email.
 */
const as = (email: string, role?: ShareRole) => [{ email, role }];
/**
 * Collects a person's roles on collars and groups in one object. Keys such as collar_1 and
 * collarGroup_1 carry the kind, so equal numbers do not overwrite each other.
 */
const rolesOf = async (email: string) =>
  Object.fromEntries(
    [...(await SelectQuery.share.many('collar', email)), ...(await SelectQuery.share.many('collarGroup', email))].map(
      ({ id, role }) => [id, role],
    ),
  );

describeOnBoth('shares', () => {
  beforeEach(async () => {
    await startProject();
    // Collar 3 stays outside the group, so that tests can add it later or put it in a group of its
    // own.
    await ItemDao.add('collarGroup', { id: 1, membersIds: [1, 2] });
  });

  test('a group share carries its members, present and future, and takes them along when it goes', async () => {
    await ShareDao.add('collar', 1, as(BO, 'READER'));
    await ShareDao.add('collar', 2, as(CY, 'DEVICE_MANAGER'));
    // BO rises from READER to DATA_MANAGER on collar 1, while CY keeps the higher DEVICE_MANAGER
    // on collar 2, since a group share raises a role but does not lower it.
    await ShareDao.add('collarGroup', 1, [...as(BO, 'DATA_MANAGER'), ...as(CY, 'READER')]);
    // Collar 3 joins after the group was shared, and both people get it with their group role.
    await ItemDao.update('collarGroup', { id: 1, membersIds: [1, 2, 3] });
    const manager = 'DATA_MANAGER';
    expect(await rolesOf(BO)).toEqual({
      collarGroup_1: manager,
      collar_1: manager,
      collar_2: manager,
      collar_3: manager,
    });

    // Leaving the group takes collar 1 from BO and CY, as their access to it came through the
    // group.
    await ItemDao.update('collarGroup', { id: 1, membersIds: [2, 3] });
    await ShareDao.delete('collarGroup', 1, as(BO));
    // The last argument keeps access to the members: CY loses the group but still reads collar 3,
    // whereas BO, removed without it, has nothing left.
    await ShareDao.delete('collarGroup', 1, as(CY), true);
    expect(await rolesOf(BO)).toEqual({});
    expect(await rolesOf(CY)).toEqual({ collar_2: 'DEVICE_MANAGER', collar_3: 'READER' });
  });

  test('a group passes on no more than its manager holds on each member, also to the manager', async () => {
    for (const [id, role] of [[1, 'READER'] as const, [2, 'DATA_MANAGER'] as const]) {
      await ShareDao.add('collar', id, as(BO, role));
    }
    await signIn(BO);
    await ItemDao.add('collarGroup', { id: 2, membersIds: [1, 2] });
    // BO owns the group but holds just READER on collar 1, so neither BO nor CY can gain more than
    // that there.
    await ShareDao.add('collarGroup', 2, [...as(BO, 'DATA_MANAGER'), ...as(CY, 'READER')]);
    // The upgrade reaches collar 2, where BO is DATA_MANAGER, and stops at READER on collar 1.
    await ShareDao.update('collarGroup', 2, as(CY, 'DATA_MANAGER'));
    expect(await rolesOf(BO)).toEqual({ collarGroup_2: 'OWNER', collar_1: 'READER', collar_2: 'DATA_MANAGER' });
    expect(await rolesOf(CY)).toEqual({ collarGroup_2: 'DATA_MANAGER', collar_1: 'READER', collar_2: 'DATA_MANAGER' });
  });

  test.each([
    ['the group share', () => ShareDao.delete('collarGroup', 1, as(BO))],
    ['the members', () => ItemDao.update('collarGroup', { id: 1, membersIds: [3] })],
    ['the group', () => ItemDao.delete('collarGroup', 1)],
  ])("removing %s leaves a member with its owner, and in the owner's own groups", async (_what, remove) => {
    await ShareDao.add('collarGroup', 1, as(BO, 'READER'));
    // BO now owns collar 1 but has collar 2 merely through Ann's group. Putting both in BO's own
    // group shows which of them survives the removal.
    await ItemDao.passOwnership('collar', 1, BO, 'DATA_MANAGER');
    await signIn(BO);
    await ItemDao.add('collarGroup', { id: 2, membersIds: [1, 2] });
    await signIn(ANN);
    await remove();

    await signIn(BO);
    // A loose match, because BO's own group is listed among the roles as well.
    expect(await rolesOf(BO)).toMatchObject({ collar_1: 'OWNER' });
    expect(await rolesOf(BO)).not.toHaveProperty('collar_2');
    // Collar 2 also leaves BO's own group, as a group cannot keep a member its owner has lost.
    expect(await ItemDao.get('collarGroup', 2)).toMatchObject({ membersIds: [1] });
  });

  test('an upgrade on the group raises the members; a downgrade or a loss of a member ends the group share', async () => {
    await ShareDao.add('collarGroup', 1, [...as(BO, 'READER'), ...as(CY, 'READER')]);
    await ShareDao.update('collarGroup', 1, as(BO, 'DATA_MANAGER'));
    // BO now has less on collar 1 than the group grants, so the group share ends. The role on
    // collar 2 stays as a share of its own.
    await ShareDao.update('collar', 1, as(BO, 'READER'));
    await ShareDao.delete('collar', 1, as(CY));
    expect(await rolesOf(BO)).toEqual({ collar_1: 'READER', collar_2: 'DATA_MANAGER' });
    expect(await rolesOf(CY)).toEqual({ collar_2: 'READER' });
  });

  test('emptying a group deletes it, and keeps access to the members only when asked to', async () => {
    await ItemDao.add('collarGroup', { id: 2, membersIds: [3] });
    await ShareDao.add('collarGroup', 1, as(BO, 'READER'));
    await ShareDao.add('collarGroup', 2, as(BO, 'READER'));
    await ItemDao.update('collarGroup', { id: 1, membersIds: [] });
    // Group 1 was emptied without asking to keep access, so BO loses collars 1 and 2. Here the
    // flag is set, and collar 3 stays readable.
    await ItemDao.delete('collarGroup', 2, true);
    expect(await ItemDao.getAll('collarGroup')).toEqual([]);
    expect(await rolesOf(BO)).toEqual({ collar_3: 'READER' });
  });

  test('nobody grants, changes or removes a role above their own, but everybody may leave', async () => {
    const dee = 'dee@example.org';
    await ShareDao.add('collar', 1, [...as(BO, 'DATA_MANAGER'), ...as(CY, 'DEVICE_MANAGER'), ...as(dee, 'READER')]);
    // Groups do not offer the device manager role at all, so even the owner gets this message
    // rather than a refusal for lack of rights.
    await expect(ShareDao.add('collarGroup', 1, as(BO, 'DEVICE_MANAGER'))).rejects.toBe(
      'role device manager is not available for this item',
    );
    await expect(ShareDao.add('collar', 1, as(BO))).rejects.toBe('invalid input');
    // Each entry pairs the user who signs in with a change beyond their role. The spellings with
    // capitals check that emails are compared without regard to case.
    const refused = [
      [ANN, () => ShareDao.add('collar', 2, as(BO, 'OWNER'))],
      [ANN, () => ShareDao.update('collar', 1, as('Ann@example.org', 'READER'))],
      [BO, () => ShareDao.add('collar', 1, as('eve@example.org', 'DEVICE_MANAGER'))],
      [BO, () => ShareDao.update('collar', 1, as(CY, 'READER'))],
      [BO, () => ShareDao.delete('collar', 1, as('CY@example.org'))],
      [dee, () => ShareDao.add('collar', 1, as('eve@example.org', 'READER'))],
      [dee, () => ShareDao.delete('collar', 1, as('eve@example.org'))],
    ] as const;
    // One after the other, since the signed-in user is shared state. The last one is dee, who is
    // therefore the one leaving below.
    for (const [user, change] of refused) {
      await signIn(user);
      await expect(change()).rejects.toBe('unauthorized');
    }
    // A READER may remove their own share though no one else's. The three entries left are the
    // owner, BO and CY.
    expect(await ShareDao.delete('collar', 1, as('Dee@example.org'))).toHaveLength(3);
    expect(await rolesOf(dee)).toEqual({});
  });
});
