import { describe, expect, test, vi } from 'vitest';
import { DesktopDeviceEntity } from '#desktop/database/entities/desktop/desktop-device.entity';
import { CollarDownloadEntity } from '#desktop/database/entities/downloads/collar-download.entity';
import { DeploymentDownloadEntity } from '#desktop/database/entities/downloads/deployment-download.entity';
import { MortalityEntity } from '#desktop/database/entities/events/mortality.entity';
import { PositionEntity } from '#desktop/database/entities/events/position.entity';
import { LibService } from '#desktop/database/lib.service';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { InsertCustomQuery } from '#desktop/database/queries/write/insert-custom.query';
import { openPostgres } from '#desktop/database/source/open-postgres';
import { cloudPosition } from '#desktop/database/testing/seed';
import { describeOnBoth, useDatabase } from '#desktop/database/testing/use-database';
import { Lib } from '#desktop/support/lib';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { TimeUtil } from '#desktop/support/time.util';
import { DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { SyncService } from '../sync.service';
import { readWaitingWork } from '../upload/waiting-work';
import { useSynchronisation } from '../testing/use-synchronisation';
import { EventPrepareSync } from './event-prepare.sync';
import { EventUploadSync, lockName } from './event-upload.sync';

const cloud = await useStandIns('small');
/**
 * The path is matched as a pattern: the `$` in 'gps/get-data$' keeps the requests by animals out.
 */
const bodies = (path: string) => cloud.control.requests(path).map(({ body }) => JSON.parse(body));
const positionsOf = (id: number) => SelectQuery.count.byKey(PositionEntity, ['idDevice', id]);

/**
 * Positions lie at hours 0 to count - 1, so a second import for the same collar repeats the first
 * ones. Importing 3 and then 4 adds only one.
 */
async function importPositions(collarId: number, count: number): Promise<void> {
  await InsertQuery.localEvents(
    PositionEntity.fromCsvDtos(Array.from({ length: count }, (_, hours) => cloudPosition(collarId, hours))),
  );
}

// How pages are stored depends on the database: one after another on SQLite, side by side
// otherwise.
describeOnBoth('the event download', (home) => {
  const { run } = useSynchronisation(home, cloud);

  test('comes in pages, and a run cancelled between them is completed by the next', async () => {
    await run();
    SyncService.downloadSliceSize = 100;
    const [id] = cloud.control.seedCollars({ count: 1, positionsEach: 250 });
    // The first page gets through and the second hangs, so the run is caught between two pages.
    cloud.control.addFault({ path: 'gps/get-data$', after: 1, stall: true });
    // The expectation is attached before the run is cancelled, so the rejection never goes
    // unhandled.
    const cancelled = expect(run()).rejects.toMatch('cancel');
    await expect.poll(() => bodies('gps/get-data$')).toHaveLength(2);
    ProgressWindowService.close();
    await cancelled;
    expect([Lib.offline, await positionsOf(id)]).toEqual([true, 100]);

    cloud.control.clearFaults();
    await run();
    // The cancelled run stored no marker, so the next one starts again at page 0 and gets 100, 100
    // and 50 rows. The 100 rows already stored are not doubled.
    expect(bodies('gps/get-data$').map(({ page }) => page)).toEqual([0, 1, 2]);
    expect(await positionsOf(id)).toBe(250);
  });
});

describe('events', () => {
  const { run } = useSynchronisation(useDatabase(), cloud);

  const pending = () => SelectQuery.count.byKey(PositionEntity, ['isLocal', true], ['isUploaded', false]);

  test('no marker gets ahead of another kind of event that fails late', async () => {
    // The delay lets the positions arrive well before the mortality request fails. A marker that
    // did not wait would be stored by then.
    cloud.control.addFault({ path: 'mor/get-data$', delayMs: 500, status: 400 });
    await expect(run()).rejects.toMatch('client');
    expect(await SelectQuery.all(CollarDownloadEntity)).toEqual([]);
    cloud.control.clearFaults();
    await run();
    expect(await SelectQuery.one(MortalityEntity)).toBeDefined();
  });

  test('position requests are sized by the expected rows', async () => {
    // The index serves as the collar id. The first two collars expect 110,000 rows together and
    // are split; the second and fourth expect 60,000 and share a request. So the slice size in
    // force must be at least 60,000 and below 110,000. The collar without positions gives the
    // entry without a request.
    const collars = [60_000, 50_000, 0, 10_000].map((positionCount, id) => ({ id, positionCount }));
    const entries = await EventPrepareSync.do({ items: new Map([['collar', collars]]), deployments: [] });
    const positionEntries = entries.filter(({ target }) => target === PositionEntity);
    expect(positionEntries.map(({ request }) => request?.deviceIds)).toEqual([[0], [1, 3], undefined]);
  });

  test("a foreign collar's deployment is asked for by its dates, then by its mark, and not once the collar is shared", async () => {
    await run();
    // Kept before the next run, whose request must carry the mark of this one.
    const mark = SyncService.gtId;
    expect(bodies('gps/get-data-by-animals')).toMatchObject([
      { animalIds: [106], gtId: 0, afterUTC: expect.any(String) },
    ]);
    await run();
    expect(bodies('gps/get-data-by-animals')).toMatchObject([{ animalIds: [106], gtId: mark }]);
    // From now on the collar is the user's own. Storing its collar marker removes the deployment
    // marker.
    cloud.control.putItem({ kind: 'collar', record: { id: 41006 }, shares: [{ email: DEMO_EMAIL, role: 'OWNER' }] });
    await run();
    expect(await SelectQuery.all(DeploymentDownloadEntity)).toEqual([]);
  });

  test('local events go up in slices; a failed slice waits for the next run', async () => {
    await run();
    await importPositions(41004, 2500);
    cloud.control.addFault({ path: 'event-upload', status: 400, times: 1 });
    await run();
    // Without a compare function, `toSorted` compares numbers as strings, which puts 1000 before
    // 500.
    expect(
      bodies('event-upload')
        .map(({ gpsPositions }) => gpsPositions.length)
        .toSorted(),
    ).toEqual([1000, 1000, 500]);
    // The slices go up in parallel, so the one refused may be the short one or a full one.
    expect([500, 1000]).toContain(await pending());
    expect(SyncService.getLatestSyncLeftovers()).toContain('but events of collar 41004 still wait.');
    await run();
    // What is left fits into one slice, whichever it was.
    expect([bodies('event-upload').length, await pending()]).toEqual([1, 0]);
    expect(SyncService.getLatestSyncLeftovers()).toBeUndefined();
    await run();
    expect(await SelectQuery.oneById(CollarDownloadEntity, 41004)).toMatchObject({
      doUpload: false,
      positionCount: 2500,
    });
    expect(await positionsOf(41004)).toBe(2500);
  });

  test('a position that lies in the future, as a slow clock sees it, goes up when its time has come', async () => {
    await run();
    // The hours from the seed's first position until now. Rounded up and with 48 added, they put
    // the position between 48 and 49 hours into the future.
    const hours = (Date.now() - Date.parse(cloudPosition(41004, 0).acquisitionTime ?? '')) / TimeUtil.hours(1);
    // Only positions without `idData` are judged anew before an upload, and the coordinates give
    // that judgement a fix to work on.
    const fix = { idData: undefined, ecefX: 3_834_000, ecefY: 885_000, ecefZ: 5_003_000 };
    const position = cloudPosition(41004, Math.ceil(hours) + 48, fix);
    await InsertQuery.localEvents(PositionEntity.fromCsvDtos([position]));
    await run();
    expect(bodies('event-upload')).toEqual([]);
    // The position is still pending, yet the run does not report it as left over; it shows up only
    // among the local waiting work.
    expect(SyncService.getLatestSyncLeftovers()).toBeUndefined();
    expect(await readWaitingWork()).toMatchObject({ unsent: [], local: ['events of collar 41004'] });

    // Three days are more than the 49 hours at most that the position lies ahead. Without fake
    // timers this changes only the date, so timeouts keep running.
    vi.setSystemTime(Date.now() + TimeUtil.days(3));
    await EventUploadSync.doSingle(PositionEntity, 41004).finally(() => vi.useRealTimers());
    expect(bodies('event-upload')).toMatchObject([{ gpsPositions: [{ isValid: true }] }]);
    expect(await pending()).toBe(0);
  });

  test('a run forgets no events that are stored while it uploads those of another collar', async () => {
    await run();
    await importPositions(41004, 1);
    // Collar 41001 is marked although it has nothing to send, so this run also clears its mark at
    // the end.
    await InsertCustomQuery.enableUpload(41001);
    cloud.control.addFault({ path: 'event-upload', stall: true });
    const running = run();
    await expect.poll(() => bodies('event-upload')).toHaveLength(1);
    // Stored while the run is held up by the other collar. If the marks were cleared without
    // looking again for waiting events, this one would be forgotten.
    await importPositions(41001, 1);
    cloud.control.clearFaults();
    await running;
    await run();
    expect(await pending()).toBe(0);
    expect(await SelectQuery.id.byKey(CollarDownloadEntity, ['doUpload', true])).toEqual([]);
  });

  test('an upload that begins during another one sends only what that one leaves', async () => {
    await importPositions(41004, 3);
    cloud.control.clearRequests();
    cloud.control.addFault({ path: 'event-upload', stall: true });
    const uploads = [EventUploadSync.doSingle(PositionEntity, 41004)];
    await expect.poll(() => bodies('event-upload')).toHaveLength(1);
    await importPositions(41004, 4);
    // Both wait their turn. The first finds the one position that the stalled upload did not
    // include, and the second finds nothing and sends no request.
    uploads.push(EventUploadSync.doSingle(PositionEntity, 41004), EventUploadSync.doSingle(PositionEntity, 41004));
    cloud.control.clearFaults();
    await Promise.all(uploads);
    expect(bodies('event-upload').map(({ gpsPositions }) => gpsPositions.length)).toEqual([3, 1]);
  });

  test('an event is read when its turn comes, and not sent if another upload has been quicker', async () => {
    await importPositions(41004, 3);
    // One event per slice and one request at a time leave two slices untaken while the first one
    // hangs.
    Object.assign(EventUploadSync, { uploadSliceSize: 1, maxUploadRequests: 1 });
    cloud.control.clearRequests();
    cloud.control.addFault({ path: 'event-upload', stall: true });
    const upload = EventUploadSync.doSingle(PositionEntity, 41004);
    await expect.poll(() => bodies('event-upload')).toHaveLength(1);
    // Plays the quicker upload. The remaining slices read their rows only when taken, find none
    // pending and send nothing.
    await UpdateQuery.byKey(PositionEntity, { isUploaded: true }, ['idDevice', 41004]);
    cloud.control.clearFaults();
    await upload;
    expect(bodies('event-upload')).toHaveLength(1);
  });

  test("the cloud's event limit switches the collar's synchronisation off, and the run completes", async () => {
    cloud.control.putItem({ kind: 'collar', record: { id: 41004, availableEventUploadCount: 5 } });
    // One more than the 5 events that the cloud still accepts for this collar.
    await importPositions(41004, 6);
    await run();
    expect(SyncService.getLatestSyncUploadLimitReachedCollarIds()).toEqual([41004]);
    expect(await SelectQuery.oneById(DesktopDeviceEntity, 41004)).toMatchObject({ disableSync: true });
    await run();
    // The collar is now left out, so its 6 events stay pending, and the list of collars at the
    // limit is empty because each upload step clears it first.
    expect([bodies('event-upload'), await pending(), SyncService.getLatestSyncUploadLimitReachedCollarIds()]).toEqual([
      [],
      6,
      [],
    ]);
  });
});

describe('events on a shared server', () => {
  const { run } = useSynchronisation(useDatabase('postgres'), cloud);

  test('are left to the desktop that is sending them, and not forgotten if it does not', async () => {
    await run();
    await importPositions(41004, 3);
    cloud.control.clearRequests();
    const other = await openPostgres(LibService.databaseConnection!.postgresConnection!);
    // A second connection holds the lock under the same name that the upload uses, as another
    // desktop would while sending. Both the run and the direct upload then skip the collar without
    // failing.
    await other.unlessTaken(lockName(PositionEntity, 41004), async () => {
      await run();
      await EventUploadSync.doSingle(PositionEntity, 41004);
    });
    await other.close();
    expect(bodies('event-upload')).toEqual([]);
    await run();
    // The skipped events kept the collar marked for upload, so the next run still finds and sends
    // them.
    expect(bodies('event-upload')).toHaveLength(1);
  });
});
