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
  // Long enough for an answer that does come.
  beforeEach(() => void (home.config.api.abortTime = 1500));
  const { run, signIn } = useSynchronisation(home, cloud);
  useHandlers();
  beforeEach(run);

  const arrived = (path: string, count: number) =>
    vi.waitUntil(() => cloud.control.requests(path).length >= count, { timeout: 10_000 });

  async function editedAnimal() {
    const [animal] = await call('item', 'getAll', 'animal');
    const rename = (name: string) => call('item', 'update', 'animal', { ...animal, name });
    const nameInCloud = () => cloud.store.item('animal', animal.id)?.record.name;
    return { animal, rename, nameInCloud };
  }

  test('an edit that has to be repeated still comes before the next', async () => {
    const { rename, nameInCloud } = await editedAnimal();
    cloud.control.addFault({ path: '/animals/', method: 'PUT', stall: true, times: 1 });
    await Promise.all([rename('first'), rename('second')]);
    expect([nameInCloud(), Lib.offline]).toEqual(['second', false]);
  });

  test('edits that the cloud does not answer are stored before those that follow offline', async () => {
    const { animal, rename, nameInCloud } = await editedAnimal();
    cloud.control.addFault({ stall: true });
    const edits = [rename('first')];
    await delay(home.config.api.abortTime / 2);
    edits.push(rename('second'));
    const group = call('item', 'add', 'animalGroup', { id: null, name: 'Slow', membersIds: [] });
    await vi.waitUntil(() => Lib.offline, { timeout: 10_000 });
    await Promise.all([...edits, rename('third'), group]);
    expect((await call('item', 'get', 'animal', animal.id)).name).toBe('third');

    cloud.control.clearFaults();
    await run();
    expect(nameInCloud()).toBe('third');
  });

  test('at logout they are stored for the next synchronisation of their user, and never sent as another', async () => {
    vi.spyOn(WindowService, 'logout').mockResolvedValue();
    const user = await call('user', 'get');
    if (!user) throw new Error('The account is missing');
    cloud.control.addFault({ stall: true, method: 'PUT', path: 'user/account' });
    cloud.control.addFault({ stall: true, method: 'POST', path: 'animals/groups' });
    const changes = [
      call('user', 'update', { ...user, newsletter: !user.newsletter }),
      call('item', 'add', 'animalGroup', { id: null, name: 'Mine', membersIds: [] }),
    ];
    await arrived('user/account$|animals/groups$', 4);

    await AuthService.logout();
    expect([Lib.userEmail, Lib.offline]).toEqual(['', false]);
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
    expect(groupsInCloud('Mine').length).toBeGreaterThan(0);
  });
});
