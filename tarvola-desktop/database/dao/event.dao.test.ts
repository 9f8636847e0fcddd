import { beforeEach, expect, test, vi } from 'vitest';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { PositionDto } from '#common/records/events/position';
import { useFakeWindows } from '#desktop/platform/testing/fake-windows';
import { Lib } from '#desktop/support/lib';
import { AuthApi } from '#desktop/sync/rest/auth.api';
import { MovebankApi } from '#desktop/sync/clients/movebank.api';
import { ApiService } from '#desktop/sync/rest/api.service';
import { SyncService } from '#desktop/sync/sync.service';
import { COLLEAGUE_EMAIL, DEMO_EMAIL, DEMO_PASSWORD } from '#stand-ins/demo/accounts';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { MortalityImplantEntity } from '../entities/events/mortality-implant.entity';
import { MortalityEntity } from '../entities/events/mortality.entity';
import { PositionEntity } from '../entities/events/position.entity';
import { SeparationEntity } from '../entities/events/separation.entity';
import { VaginalImplantEntity } from '../entities/events/vaginal-implant.entity';
import { InsertQuery } from '../queries/insert.query';
import { SelectQuery } from '../queries/select.query';
import { hour, signIn } from '../testing/seed';
import { describeOnBoth } from '../testing/use-database';
import { EventDao } from './event.dao';
import { ItemDao } from './item.dao';
import { MapPositionDao } from './map-position.dao';
import { MovebankDao } from './movebank.dao';
import { SyncDao } from './sync.dao';

const cloud = await useStandIns('small');
useFakeWindows();

/**
 * Collars of the demo project. The user may import for the first two, while an import that names
 * the third is refused as a whole.
 */
const [FIRST, SECOND, READ_ONLY] = [41001, 41002, 41005];

/**
 * Carries earth-centred coordinates only, so a latitude found later must have been computed by the
 * import. The same collar number gives the same event, which makes a second import a duplicate.
 */
const fix = (idDevice: number): PositionDto => ({
  idDevice,
  acquisitionTime: hour(12),
  originCode: 'COLLAR',
  fixType: 'THREE_D_FIX_VALIDATED',
  ecefX: 4200938,
  ecefY: 172561,
  ecefZ: 4780108,
});
/**
 * The window reaches one hour to either side of the noon fix. The synchronised data has nothing in
 * it, so each row returned stems from an import.
 */
const imported = (...deviceIds: number[]) =>
  EventDao.getByCollar(PositionEntity, { deviceIds, afterUTC: hour(11), beforeUTC: hour(13) });

describeOnBoth('a synchronised project', (home) => {
  beforeEach(async () => {
    Object.assign(home.config.api, { homePath: cloud.url, authPath: cloud.url, retryTime: 5 });
    ApiService.set(home.config.api, home.config.app.version);
    SyncService.set(home.config.sync);
    home.provider.loginDto = { username: DEMO_EMAIL, password: DEMO_PASSWORD };
    ApiService.setToken(await AuthApi.login());
    await signIn(DEMO_EMAIL);
    await SyncService.do();
  });

  test('an imported position is computed, waits for its upload, and stays one row when the cloud sends it back', async () => {
    // Offline, an import stops after storing its rows, which leaves `isSynced` at false.
    Lib.offline = true;
    await EventDao.fileImport(PositionEntity, [fix(FIRST)]);
    // The duplicate counts as a success and adds nothing: the expected list below has exactly one
    // element.
    expect(await EventDao.fileImport(PositionEntity, [fix(FIRST)])).toEqual({ success: true });
    expect(await imported(FIRST)).toMatchObject([
      { latitude: expect.closeTo(48.86, 1), utmZone: 31, lightCondition: expect.any(String), isSynced: false },
    ]);

    Lib.offline = false;
    // Two rounds, so that the position can go up and also come back with the cloud's `idData`. It
    // must then still be one row.
    await SyncService.do();
    await SyncService.do();
    expect(await imported(FIRST)).toMatchObject([{ idData: expect.any(Number), isSynced: true }]);
  });

  test('a file of implant events, which leaves out the milliseconds, adds none to those that were read from the collar', async () => {
    const read = { idDevice: FIRST, idSensor: 77, acquisitionTime: hour(12), originCode: 'COLLAR' } as const;
    for (const kind of [MortalityImplantEntity, SeparationEntity, VaginalImplantEntity]) {
      const event = { ...read, extendedMessageType: 'STATUS', scts: '2024-05-01T10:00:00.123Z' } as const;
      // Goes past `fileImport`, to stand for an event that was read from the collar with its
      // milliseconds.
      await InsertQuery.localEvents([kind.fromDto(event)]);
      // The first row is the stored event cut to the whole second and must be recognised as such.
      // The second differs in its sensor and is new, so the result is 77 and 78, not 77 twice.
      const file = [
        { ...event, scts: '2024-05-01T10:00:00Z' },
        { ...event, idSensor: 78 },
      ];
      expect(await EventDao.fileImport(kind, file)).toEqual({ success: true });
      const stored = await SelectQuery.byKey(kind, ['idDevice', FIRST], ['acquisitionTime', Date.parse(hour(12))]);
      expect(stored.map(({ idSensor }) => idSensor).toSorted()).toEqual([77, 78]);
    }
  });

  test('what an import had stored when it broke off is uploaded by the next synchronisation', async () => {
    await SyncService.do();
    // The spy replaces the method on the class, so the real one is kept here for the mock to call.
    // Only the next call is replaced; later ones reach the real method again.
    const store = InsertQuery.localEvents;
    vi.spyOn(InsertQuery, 'localEvents').mockImplementationOnce(async (rows) => {
      await store(rows);
      throw 'broken off';
    });
    // The rows are in the database when the error is thrown, but the upload, which follows the
    // storing, is never reached. The error comes back as a result with `success: false`, not as a
    // rejection.
    expect(await EventDao.fileImport(PositionEntity, [fix(FIRST)])).toMatchObject({ success: false });
    await SyncService.do();
    expect(await imported(FIRST)).toMatchObject([{ isSynced: true }]);
  });

  test('an import uploads each managed collar whose synchronisation is on, and tells what was not uploaded', async () => {
    const importFor = (...ids: number[]) => EventDao.fileImport(PositionEntity, ids.map(fix));
    const synced = async () =>
      Object.fromEntries((await imported(FIRST, SECOND)).map((row) => [row.idDevice, row.isSynced]));
    // The roles for all collars of the file are checked before the first row is stored, so the
    // permitted collar gets nothing either.
    expect(await importFor(FIRST, READ_ONLY)).toEqual({ success: false, error: 'unauthorized' });
    expect(await synced()).toEqual({});

    // The fault hits one upload only. The first collar's fails, the loop goes on to the second,
    // and the failure is raised at the end: hence false for one and true for the other.
    cloud.control.addFault({ path: 'event-upload', status: 400, times: 1 });
    const notUploaded = (cause: string) => ({
      success: false,
      error: expect.stringMatching(`^stored, but not uploaded: .*${cause}`),
    });
    expect(await importFor(FIRST, SECOND)).toEqual(notUploaded('client'));
    expect(await synced()).toEqual({ [FIRST]: false, [SECOND]: true });

    // A cut connection, unlike a refused upload, switches `Lib.offline` on and ends the loop at
    // once. Both the fault and the flag are cleared below, since an import made offline would skip
    // the upload anyway and prove nothing about the switched-off collar.
    cloud.control.addFault({ path: 'event-upload', cut: true });
    expect(await importFor(FIRST, SECOND)).toEqual(notUploaded('need to be online'));
    expect(Lib.offline).toBe(true);
    cloud.control.clearFaults();
    Lib.offline = false;

    await SyncDao.disableCollarSync(FIRST);
    expect(await importFor(FIRST)).toEqual({ success: true });
    expect(await synced()).toMatchObject({ [FIRST]: false });
  });

  test('an import in portions is stored once all of them are there and pass, and ends with the upload of all', async () => {
    // Portions count from 0, and the one without `moreFollows` is the last, which sets off the
    // checks and the storing.
    const importPart = (importId: string, index: number, id: number, moreFollows = false) =>
      EventDao.fileImport(PositionEntity, [fix(id)], { importId, index, moreFollows });
    await importPart('forbidden', 0, FIRST, true);
    expect(await importPart('forbidden', 1, READ_ONLY)).toEqual({ success: false, error: 'unauthorized' });
    // Portion 1 of an import whose portion 0 never came cannot be completed.
    expect(await importPart('broken', 1, SECOND)).toEqual({
      success: false,
      error: expect.stringContaining('interrupted'),
    });

    // The page sends the next portion before it has the answer to this one.
    expect(await importPart('faulty', 0, 0.5, true)).toEqual({ success: true });
    // This portion is valid by itself. The error belongs to portion 0 with its fractional
    // `idDevice`, and is told with the last answer.
    expect(await importPart('faulty', 1, FIRST)).toEqual({
      success: false,
      error: expect.stringContaining('invalid input: idDevice'),
    });

    await importPart('whole', 0, FIRST, true);
    // The first portion has been accepted, but nothing of it may be visible before the last has
    // arrived.
    expect(await imported(FIRST, SECOND)).toEqual([]);
    await importPart('whole', 1, SECOND);
    expect(await imported(FIRST, SECOND)).toMatchObject([{ isSynced: true }, { isSynced: true }]);
  });

  test('an import stores nothing when a row at its end cannot be stored, and the widest numbers fit', async () => {
    Lib.offline = true;
    // The 5000 valid rows differ in their sensor, so none is a duplicate. The doubtful row comes
    // last, where storing row by row would already have left thousands behind.
    const importWith = (last: Partial<AnyEventDto>) =>
      EventDao.fileImport(VaginalImplantEntity, [
        ...Array.from({ length: 5000 }, (_, index) => ({ ...fix(FIRST), idSensor: index })),
        { ...fix(FIRST), ...last },
      ]);
    const count = () => EventDao.countByCollar(VaginalImplantEntity, { deviceIds: [FIRST], afterUTC: hour(11) });
    const before = await count();
    // Each case breaks one limit: no origin; 2147483648, one above the largest signed 32-bit
    // integer; a fraction where a whole number belongs; and two temperatures outside single
    // precision, 1e39 being too large and 1e-50 so small that it would become zero.
    for (const last of [
      { originCode: undefined },
      { activityLevel: 2 ** 31 },
      { activityLevel: 0.5 },
      { temperature: 1e39 },
      { temperature: 1e-50 },
    ]) {
      expect(await importWith(last)).toEqual({ success: false, error: expect.stringContaining('invalid input: ') });
    }
    expect(await count()).toBe(before);
    // -2147483648 is the smallest signed 32-bit integer and still has to pass.
    expect(await importWith({ activityLevel: -(2 ** 31) })).toEqual({ success: true });
  });

  test('right after a synchronisation, a first Movebank account can be set and a collar forwarded', async () => {
    // Removes the account in the cloud and synchronises, so that `set` below creates a first
    // account instead of changing one.
    await MovebankApi.delete();
    await SyncService.do();
    await MovebankDao.set('demo');
    expect(await MovebankDao.addDevices([FIRST])).toEqual([FIRST]);
    expect((await ItemDao.get('collar', FIRST)).movebankForwardingStatus).toBe('ON');
  });

  test("summaries and tracks hold the user's own events only", async () => {
    const events = [1, 2].map((hours) => ({
      idDevice: 41004,
      acquisitionTime: hour(hours),
      originCode: 'COLLAR' as const,
    }));
    expect(await EventDao.fileImport(MortalityEntity, events)).toEqual({ success: true });
    const details = await EventDao.getEventDetails('collar', 41004);
    // The later of the two hours must be the last mortality. A kind without events still gets its
    // count, here 0.
    expect(details).toMatchObject({ mortalityCount: 2, lastMortality: { acquisitionTime: hour(2) }, trapCount: 0 });
    expect(await MapPositionDao.getByCollar({ deviceIds: [FIRST], lastX: 2 })).toMatchObject([
      { id: FIRST, positions: { length: 2 } },
    ]);
    // A request by animal is refused by the method for collars, not answered with an empty list.
    await expect(EventDao.getByCollar(PositionEntity, { animalIds: [101] })).rejects.toBe('invalid input');

    await signIn(COLLEAGUE_EMAIL);
    // The events are still stored. A user without a share in the collar gets zero and an empty
    // list, not an error.
    expect(await EventDao.countByCollar(MortalityEntity, { deviceIds: [41004] })).toBe(0);
    expect(await MapPositionDao.getByCollar({ deviceIds: [41004] })).toEqual([]);
  });
});
