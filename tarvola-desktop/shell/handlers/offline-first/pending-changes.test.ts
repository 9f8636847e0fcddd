/*
 * Checks changes that are still being sent when something else happens: a cut connection, a cloud
 * that stops answering, a second change or a logout. The tests start calls without awaiting them,
 * let a fault hold or break the requests, and then compare the local record with the store of the
 * cloud. What counts is that changes keep the order in which they were made and stay with the user
 * who made them.
 */
import { setTimeout as delay } from 'node:timers/promises';
import { beforeEach, expect, test, vi } from 'vitest';
import { ItemUploadEntity } from '#desktop/database/entities/uploads/item-upload.entity';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { describeOnBoth } from '#desktop/database/testing/use-database';
import { AuthService } from '#desktop/shell/auth/auth.service';
import { WindowService } from '#desktop/shell/windows/window.service';
import { Lib } from '#desktop/support/lib';
import { useSynchronisation } from '#desktop/sync/testing/use-synchronisation';
import { COLLEAGUE_EMAIL, DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { call, useHandlers } from '../testing/use-handlers';

const cloud = await useStandIns('small');
const groupsInCloud = (name: string) => cloud.store.items('animalGroup').filter(({ record }) => record.name === name);

describeOnBoth('changes that are still on their way to the cloud', (home) => {
  const { run, signIn } = useSynchronisation(home, cloud);
  useHandlers();
  beforeEach(run);

  async function editedAnimal() {
    const [animal] = await call('item', 'getAll', 'animal');
    // Both renames of a test spread the same copy of the animal, read once at the start, so the
    // second does not know of the first. The last name in the cloud therefore shows which request
    // came last.
    const rename = (name: string) => call('item', 'update', 'animal', { ...animal, name });
    const nameInCloud = () => cloud.store.item('animal', animal.id)?.record.name;
    return { animal, rename, nameInCloud };
  }

  test('an edit that has to be repeated still comes before the next', async () => {
    const { rename, nameInCloud } = await editedAnimal();
    cloud.control.addFault({ path: '/animals/', method: 'PUT', cut: true, times: 1 });
    await Promise.all([rename('first'), rename('second')]);
    expect([nameInCloud(), Lib.offline]).toEqual(['second', false]);
  });

  test('edits that the cloud does not answer are stored before those that follow offline', async () => {
    const { animal, rename, nameInCloud } = await editedAnimal();
    cloud.control.addFault({ stall: true });
    const { abortTime } = home.config.api;
    // Nothing is answered here, so the short limit cuts off no answer.
    home.config.api.abortTime = 500;
    const edits = [rename('first')];
    // The second edit starts while the first is still unanswered. If the limit of 500 ms counts
    // from each start, they give up at about 500 and 750 ms, and both must still be stored before
    // 'third', which is made once the desktop is offline.
    await delay(250);
    edits.push(rename('second'));
    const group = call('item', 'add', 'animalGroup', { id: null, name: 'Slow', membersIds: [] });
    await expect.poll(() => Lib.offline).toBe(true);
    await Promise.all([...edits, rename('third'), group]);
    expect((await call('item', 'get', 'animal', animal.id)).name).toBe('third');

    cloud.control.clearFaults();
    // The normal limit has to be back before the run, whose requests are answered again and could
    // take longer than 500 ms.
    home.config.api.abortTime = abortTime;
    await run();
    expect(nameInCloud()).toBe('third');
  });

  test('a group waits for the deletion of its member', async () => {
    const group = await call('item', 'get', 'animalGroup', 201);
    const deletion = call('item', 'delete', 'animal', 103);
    // The deletion would arrive between the two requests of the edit.
    cloud.control.addFault({ path: 'animals/groups/201', method: 'PUT', delayMs: 1200, times: 1 });
    const note = call('item', 'update', 'animalGroup', group, false, { label: 'Without Baldur' });
    expect(await note).toMatchObject({ label: 'Without Baldur', membersIds: [101] });
    await deletion;
  });

  test('at logout they are stored for the next synchronisation of their user, and never sent as another', async () => {
    vi.spyOn(WindowService, 'logout').mockResolvedValue();
    const user = await call('user', 'get');
    if (!user) throw new Error('The account is missing');
    for (const change of [
      { method: 'PUT', path: 'user/account' },
      { method: 'POST', path: 'animals/groups' },
    ]) {
      // Each of the two changes is to be sent, cut, sent again and then left hanging. That makes
      // two requests for each, the four that the poll below waits for, so the logout falls while
      // both are unanswered.
      cloud.control.addFault({ ...change, stall: true });
      cloud.control.addFault({ ...change, cut: true, times: 1 });
    }
    const changes = [
      call('user', 'update', { ...user, newsletter: !user.newsletter }),
      call('item', 'add', 'animalGroup', { id: null, name: 'Mine', membersIds: [] }),
    ];
    await expect.poll(() => cloud.control.requests('user/account$|animals/groups$').length).toBeGreaterThanOrEqual(4);

    await AuthService.logout();
    expect([Lib.userEmail, Lib.offline]).toEqual(['', false]);
    // The calls were started before the logout and must still settle without an error, although
    // their user is gone.
    await Promise.all(changes);
    cloud.control.clearFaults();
    await signIn(COLLEAGUE_EMAIL);
    await run();
    expect(await SelectQuery.owns(ItemUploadEntity)).toEqual([]);
    expect(cloud.control.requests('account$').filter(({ method }) => method === 'PUT')).toEqual([]);
    expect(Lib.offline).toBe(false);

    await signIn(DEMO_EMAIL);
    await run();
    expect((await call('user', 'get'))?.newsletter).toBe(!user.newsletter);
    for (const { shares } of groupsInCloud('Mine')) {
      expect(shares).toEqual([expect.objectContaining({ email: DEMO_EMAIL, role: 'OWNER' })]);
    }
    // The loop above would pass on an empty list, so this makes sure that the group has arrived.
    // Its number is left open, because a request that was cut may be sent again.
    expect(groupsInCloud('Mine').length).toBeGreaterThan(0);
  });
});
