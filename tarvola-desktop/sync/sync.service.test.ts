import { expect, test, vi } from 'vitest';
import { ItemDao } from '#desktop/database/dao/item.dao';
import { CryptService } from '#desktop/database/crypt.service';
import { CameraFormatEntity } from '#desktop/database/entities/catalogue/camera-format.entity';
import { DeviceEntity } from '#desktop/database/entities/catalogue/device.entity';
import { CollarEntity } from '#desktop/database/entities/devices/collar.entity';
import { PositionEntity } from '#desktop/database/entities/events/position.entity';
import { NotificationRuleEntity } from '#desktop/database/entities/forwarding/notification-rule.entity';
import { AnimalEntity } from '#desktop/database/entities/items/animal.entity';
import { AnimalSpeciesEntity } from '#desktop/database/entities/items/animal-species.entity';
import { DeploymentEntity } from '#desktop/database/entities/items/deployment.entity';
import { ItemEntity } from '#desktop/database/entities/items/item.entity';
import { ShareEntity } from '#desktop/database/entities/items/share.entity';
import { ParameterDataEntity } from '#desktop/database/entities/parameters/parameter-data.entity';
import { ScheduleEntity } from '#desktop/database/entities/schedules/schedule.entity';
import { VirtualFenceRuleEntity } from '#desktop/database/entities/schedules/virtual-fence-rule.entity';
import { EntityHelp } from '#desktop/database/help/entity.help';
import { EventHelp } from '#desktop/database/help/event.help';
import { FirmwareVersionEntity } from '#desktop/database/entities/firmware/firmware-version.entity';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { cloudPosition } from '#desktop/database/testing/seed';
import { describeOnBoth } from '#desktop/database/testing/use-database';
import { Lib } from '#desktop/support/lib';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { COLLEAGUE_EMAIL, DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { SyncService } from './sync.service';
import { useSynchronisation } from './testing/use-synchronisation';
import { UserInsertSync } from './user-data/user-insert.sync';

const cloud = await useStandIns('small');
const { requests } = cloud.control;

describeOnBoth('a synchronisation', (home) => {
  const { run, signIn } = useSynchronisation(home, cloud);

  test("keeps the user's data as it was when it breaks off while replacing it", async () => {
    await run();
    // The failure comes inside the transaction, after the old data has been deleted, so the five
    // collars below are there only if it was rolled back. It is raised once: had the transaction
    // been retried, the run would have succeeded.
    vi.spyOn(UserInsertSync, 'item').mockRejectedValueOnce('broken off');
    await expect(run()).rejects.toBe('broken off');
    expect(await SelectQuery.share.ownIds('collar')).toHaveLength(5);
    cloud.control.clearFaults();
    await run();
    expect(await SelectQuery.count.all(PositionEntity)).toBeGreaterThan(0);
  });

  test('fills an empty database, and leaves what an offline login needs', async () => {
    // Gives the table of fence events a row, since each event table is expected to hold one.
    cloud.control.addEvents({ type: 'VirtualFence', events: [{ ...cloudPosition(41001, 0), vfEntered: true }] });
    const progress = vi.spyOn(ProgressWindowService, 'progress');
    await run();

    const tables = [
      ...EventHelp.all(),
      EntityHelp.firmwareBinary(),
      CameraFormatEntity,
      ParameterDataEntity,
      DeploymentEntity,
    ];
    // The table's name is the message, so a failure tells which table stayed empty.
    for (const table of tables) expect(await SelectQuery.one(table), table.name).toBeDefined();
    expect((await SelectQuery.share.ownIds('collar')).toSorted()).toEqual([41001, 41002, 41003, 41004, 41005]);
    // Collar 41006 is not among the user's own collars above, yet its positions are stored.
    expect(await SelectQuery.oneByKey(PositionEntity, ['idDevice', 41006]), 'seen through its animal').toBeDefined();
    const percentages = progress.mock.calls.map(([percent]) => percent);
    // Five steps are reported before the event download, and the last two values are the end of
    // that download and of the run. What the download reports in between is not compared.
    expect([...percentages.slice(0, 5), ...percentages.slice(-2)]).toEqual([5, 10, 15, 20, 25, 98, 100]);

    const completedAt = SyncService.getLatestSyncTimestamp();
    // With the value in memory gone, setLatest has to read the time from the user's row, which
    // shows that the run saved it.
    SyncService.latest = undefined;
    await SyncService.setLatest();
    // Without the fallback text, two undefined values would pass as equal.
    expect(SyncService.getLatestSyncTimestamp()).toBe(completedAt ?? 'a time');
    await CryptService.validatePassword('demo');
    expect(Lib.synchronizing).toBe(false);
  });

  test('takes in a record that lacks a member', async () => {
    // Undefined members drop out of the JSON, so the record arrives without them. They are
    // expected as an empty text and true.
    const bare = cloudPosition(41001, 0, { originCode: undefined, isValid: undefined });
    cloud.control.addEvents({ type: 'Position', events: [bare, cloudPosition(41001, 1)] });
    cloud.control.addFault({ path: 'user/traps/groups', status: 200, body: '[{"id":7,"name":"No role"}]' });
    await run();
    expect(await SelectQuery.share.ownIds('trapGroup')).toEqual([7]);
    const rows = await SelectQuery.byKey(PositionEntity, ['idDevice', 41001]);
    // Keeps the two positions added here, which lie before 02:00 UTC on 1 January 2024. A row
    // without a time would count as 0, so it would be kept and show up as well.
    const stored = rows.filter(({ acquisitionTime = 0 }) => acquisitionTime < Date.UTC(2024, 0, 1, 2));
    expect(stored.map(({ originCode, isValid }) => [originCode, isValid]).toSorted()).toEqual([
      ['', true],
      ['IRIDIUM', true],
    ]);
  });

  test('takes in numbers of more than 32 bits', async () => {
    // 2147483648 is one more than a signed 32-bit integer can hold.
    const id = 2 ** 31;
    const [rule] = cloud.control.state().notificationRules;
    cloud.control.putItem({ kind: 'collar', record: { id }, shares: [{ email: DEMO_EMAIL, role: 'OWNER' }] });
    // Copies a seeded rule, so that just the three numbers differ from one that is known to work.
    cloud.control.state().notificationRules.push({ ...rule, id, collarId: id, notificationAddressId: id });
    cloud.control.addEvents({ type: 'Position', events: [cloudPosition(id, 0, { idSensor: id, rawMessageId: id })] });
    await run();
    const position = await SelectQuery.oneByKey(PositionEntity, ['idDevice', id]);
    const notification = await SelectQuery.oneByKey(NotificationRuleEntity, ['deviceId', id]);
    expect([position, notification]).toMatchObject([{ rawMessageId: id }, { id, addressId: id }]);
  });

  test('leaves out what its catalogue lacks, but an animal keeps its species', async () => {
    // These parameters come from a seeded collar and are in the catalogue. The new collar gets
    // them besides one that is not.
    const known = cloud.store.item('collar', 41002)?.record.parameterDataList ?? [];
    const [elsewhere] = cloud.control.seedCollars({ count: 1 });
    cloud.control.putItem({ kind: 'animal', record: { id: 102, animalSpeciesId: 'elsewhere' } });
    cloud.control.putItem({
      kind: 'collar',
      record: {
        id: elsewhere,
        deviceTypeId: 'elsewhere',
        parameterDataList: [{ parameterId: 'elsewhere', data: '1', isUserData: true }, ...known],
      },
    });
    await run();
    expect((await SelectQuery.oneById(AnimalEntity, 102))?.animalSpeciesId).toBe('elsewhere');
    expect(await SelectQuery.oneById(AnimalSpeciesEntity, 'elsewhere')).toBeUndefined();
    // A device type that the catalogue lacks is replaced by UNKNOWN, whereas the animal above
    // keeps a species id that has no row.
    expect(await SelectQuery.oneById(DeviceEntity, `collar_${elsewhere}`)).toMatchObject({ deviceTypeId: 'UNKNOWN' });
    const stored = await SelectQuery.count.byKey(ParameterDataEntity, ['deviceId', `collar_${elsewhere}`]);
    // The first value guards the second: with no known parameters, 0 stored rows would match and
    // prove nothing.
    expect([known.length > 0, stored]).toEqual([true, known.length]);
  });

  test.each(['', 'null'])('takes "%s" in place of a list for an empty one', async (body) => {
    // The lookahead spares the parameter list version, which is not a list.
    const paths = 'deployments|filter-storage|get-data|withParameterData|device-storage/(?!parameter-list-version)';
    // An empty body goes with status 204, which allows none, and "null" with 200.
    cloud.control.addFault({ path: paths, status: body ? 200 : 204, body });
    await run();
    expect(await SelectQuery.share.ownIds('collar')).toHaveLength(5);
  });

  test('asks only for what is new', async () => {
    cloud.control.writeEmptyMembersAs('absent');
    await run();
    // The third run has to ask from this mark on, since the second found nothing newer.
    const mark = SyncService.gtId;
    await run();
    expect(requests('customer/parameters|download-binary|withParameterData|gps/get-data$')).toEqual([]);

    const before = await SelectQuery.count.all(PositionEntity);
    cloud.control.seedPositions({ collarId: 41002, count: 10 });
    cloud.control.bumpParameterListVersion();
    await run();
    // Only the collar with new positions is asked about, in a single request.
    expect(requests('gps/get-data$').map(({ body }) => JSON.parse(body))).toMatchObject([
      { deviceIds: [41002], gtId: mark },
    ]);
    expect(await SelectQuery.count.all(PositionEntity)).toBe(before + 10);
    // The raised version makes the run fetch the parameters again, which the second run did not
    // do.
    expect(requests('customer/parameters')).toHaveLength(1);
  });

  test('fetches the parameters that the cloud changed while a run waited for a slower answer', async () => {
    const { parameterDataList = [] } = cloud.store.item('collar', 41002)?.record ?? {};
    const changed = parameterDataList.find(({ isUserData }) => isUserData);
    // Holds one answer back, so the run stays open while the collar changes in the cloud.
    cloud.control.addFault({ path: 'user/deployments', stall: true });
    const slowRun = run();
    // The old parameters must have been delivered before the change, or the slow run would already
    // bring the new value.
    await expect.poll(() => requests('collars.withParameterData')).toMatchObject([{ status: 200 }]);
    // The empty id only satisfies the type in case no parameter was found; otherwise the spread
    // overwrites it.
    const record = { id: 41002, parameterDataList: [{ parameterId: '', ...changed, data: '77' }] };
    cloud.control.putItem({ kind: 'collar', record });
    cloud.control.clearFaults();
    await slowRun;
    // The change is older than the end of the slow run. Taking that end as the time of the last
    // fetch would miss it.
    await run();
    const stored = await SelectQuery.byKey(ParameterDataEntity, ['deviceId', 'collar_41002'], ['isUserData', true]);
    expect(stored.find(({ parameterId }) => parameterId === changed?.parameterId)?.data).toBe('77');
  });

  test('fetches the parameters of a collar that was registered here meanwhile', async () => {
    await run();
    const [id] = cloud.control.seedCollars({ count: 1 });
    // The local row has the cloud's own update time but no parameters. A comparison of times alone
    // would take the collar for up to date.
    await ItemDao.store('collar', { id, updateTs: cloud.store.item('collar', id)?.record.updateTs });
    await run();
    expect(await SelectQuery.count.byKey(ParameterDataEntity, ['deviceId', `collar_${id}`])).toBeGreaterThan(0);
  });

  test('an outdated firmware image goes even when its successor cannot be fetched, which the next run repeats', async () => {
    await run();
    const [{ id }] = await SelectQuery.all(EntityHelp.firmwareBinary());
    // A different checksum makes the stored image look outdated.
    await UpdateQuery.byId(FirmwareVersionEntity, { binaryChecksum: 'earlier' }, id);
    // Only one download fails, so the third run can succeed.
    cloud.control.addFault({ path: 'download-binary', status: 404, times: 1 });
    await run();
    expect(await SelectQuery.oneById(EntityHelp.firmwareBinary(), id)).toBeUndefined();
    await run();
    expect(requests('download-binary')).toHaveLength(1);
    expect(await SelectQuery.oneById(EntityHelp.firmwareBinary(), id)).toBeDefined();
  });

  test('a collar that is no longer shared goes, but not its events nor the items of another user', async () => {
    const [id] = cloud.control.seedCollars({ count: 1, positionsEach: 3 });
    // Borrows schedules and fence rules from a seeded collar, so that those tables have rows to
    // lose.
    const { schedules, virtualFenceConstructionRules } = cloud.store.item('collar', 41001)?.record ?? {};
    cloud.control.putItem({ kind: 'collar', record: { id, schedules, virtualFenceConstructionRules } });
    const [colleagues] = cloud.control.seedCollars({ count: 1 });
    const shares = [COLLEAGUE_EMAIL, 'carla@example.org'].map((email) => ({ email, role: 'OWNER' as const }));
    cloud.control.putItem({ kind: 'collar', record: { id: colleagues }, shares });
    // The colleague's run comes first, so that the database holds another user's items when the
    // demo user's runs delete theirs.
    await signIn(COLLEAGUE_EMAIL);
    await run();
    const ownCollars = async () => new Set((await SelectQuery.item.owns(CollarEntity)).map((collar) => collar.id));
    const colleaguesCollars = await ownCollars();
    await signIn(DEMO_EMAIL);
    await run();
    const rowsOfCollar = () =>
      Promise.all([
        SelectQuery.count.byId(CollarEntity, id),
        SelectQuery.count.byId(ItemEntity, `collar_${id}`),
        SelectQuery.count.byKey(ScheduleEntity, ['collarId', id]),
        SelectQuery.count.byKey(VirtualFenceRuleEntity, ['collarId', id]),
        SelectQuery.count.byKey(PositionEntity, ['idDevice', id]),
      ]);
    // Each table must hold rows at first, or the zeros below would prove nothing.
    expect(await rowsOfCollar()).not.toContain(0);

    cloud.control.putItem({ kind: 'collar', record: { id }, shares: [] });
    await run();
    // The counts follow the order of the queries above. The 3 are the seeded positions, which
    // outlive the collar.
    expect(await rowsOfCollar()).toEqual([0, 0, 0, 0, 3]);
    await signIn(COLLEAGUE_EMAIL);
    expect(colleaguesCollars.size).toBeGreaterThan(1);
    // No run follows this sign-in, so the comparison sees what the demo user's runs have left.
    expect(await ownCollars()).toEqual(colleaguesCollars);
    // Both shares of the colleague's collar are still there, although neither belongs to the demo
    // user.
    expect(await SelectQuery.count.byKey(ShareEntity, ['id', `collar_${colleagues}`])).toBe(2);
  });
});
