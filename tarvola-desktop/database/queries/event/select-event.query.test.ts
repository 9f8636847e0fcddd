/*
 * Checks event reading from the request down to the rows on both kinds of database. Events go in
 * through the insert queries or raw SQL, and the results are mostly compared as short labels of
 * device and hour. The cases cover filters, the ways of finding a page, temporary tables,
 * deployments, shares and the choice of events to upload. Each test starts with a signed-in user
 * who holds collars 1 and 2, and adds the other shares it needs.
 */
import { sql } from 'kysely';
import { beforeEach, expect, test } from 'vitest';
import type { EventRequestDto } from '#common/records/events/event-request';
import type { PositionDto } from '#common/records/events/position';
import { CollarDownloadEntity } from '../../entities/downloads/collar-download.entity';
import { CollarLogEntity } from '../../entities/events/collar-log.entity';
import { PositionEntity } from '../../entities/events/position.entity';
import { TrapEventEntity } from '../../entities/events/trap-event.entity';
import { AnimalEntity } from '../../entities/items/animal.entity';
import { DeploymentEntity } from '../../entities/items/deployment.entity';
import { CollarEntity } from '../../entities/devices/collar.entity';
import { hydrate } from '../../schema/table';
import { sourceOf } from '../../source/sources';
import { cloudPosition, grant, hour, signIn } from '../../testing/seed';
import { describeOnBoth } from '../../testing/use-database';
import { InsertQuery } from '../insert.query';
import { SelectEventQuery } from './select-event.query';

const store = (positions: PositionDto[]) => InsertQuery.orSync(PositionEntity.fromDtos(positions));
const range = (length: number) => Array.from({ length }, (_, index) => index);
/**
 * Writes a position as its device and the hours since `hour(0)`: `1@2` is collar 1, two hours
 * later.
 */
const label = ({ idDevice, acquisitionTime }: PositionDto) =>
  `${idDevice}@${(Date.parse(acquisitionTime!) - Date.parse(hour(0))) / 3_600_000}`;
const list = async (request: EventRequestDto) => (await SelectEventQuery.dtos(PositionEntity, request)).map(label);
const count = (request: EventRequestDto) => SelectEventQuery.count(PositionEntity, request);

describeOnBoth('event queries', (home, kind) => {
  beforeEach(async () => {
    await signIn();
    await grant('collar', [1, 2]);
  });

  test('filters, order and paging', async () => {
    // Two of these rows are missing from the default result: `1@2` is invalid, and collar 3 is not
    // granted to the user.
    await store([
      cloudPosition(1, 0, { mortalityStatus: 'NOTHING_DETECTED', dop: 2 }),
      cloudPosition(1, 1, { originCode: 'GSM_SMS', altitude: 900 }),
      cloudPosition(1, 2, { isValid: false }),
      cloudPosition(2, 3, { dop: 1 }),
      cloudPosition(3, 4),
    ]);
    // Some cases hinge on the difference between absent and empty. An undefined `deviceIds`
    // overrides the default list and selects nothing, and empty `originCodes` match nothing, but
    // `statusSearch` is removed for positions and has no effect. `1@1` has no `dop`, so it comes
    // first in descending order and last in ascending order.
    const cases: [EventRequestDto, string[]][] = [
      [{}, ['2@3', '1@1', '1@0']],
      [{ deviceIds: [3] }, []],
      [{ deviceIds: undefined }, []],
      [{ showInvalidPositions: true, afterUTC: hour(1), beforeUTC: hour(2) }, ['1@2', '1@1']],
      [{ originCodes: [] }, []],
      [{ originCodes: ['GSM_SMS'], minAltitude: 900, statusSearch: [] }, ['1@1']],
      [{ mortalityStatusCodes: ['NOT_AVAILABLE'] }, ['2@3', '1@1']],
      [{ gtId: 1_000_001 }, ['2@3']],
      [{ onlyLocal: true }, []],
      [{ lastX: 1 }, ['2@3', '1@1']],
      [{ orderBy: 'dop' }, ['1@1', '1@0', '2@3']],
      [{ orderBy: 'dop', orderDirection: 'asc' }, ['2@3', '1@0', '1@1']],
    ];
    for (const [fields, expected] of cases) {
      const request = { deviceIds: [1, 2, 3], ...fields };
      expect(await list(request), JSON.stringify(fields)).toEqual(expected);
      // The count must ignore paging, so it equals the length of the whole result.
      expect(await count(request), JSON.stringify(fields)).toBe(expected.length);
      // Page 1 with two rows a page starts at offset 2, hence the rest of the expected list from
      // there.
      expect(await list({ ...request, page: 1, count: 2 })).toEqual(expected.slice(2));
    }
  });

  test('names and values that the table does not have are refused', async () => {
    // The two column names fail in `normaliseRequest`; the unreadable time passes it and is
    // refused by `timeSpan`.
    const requests = [{ orderBy: 'id; DROP TABLE x' }, { columnKeywordsList: ['rssi'] }, { afterUTC: 'soon' }];
    for (const request of requests) {
      await expect(list({ deviceIds: [1], ...request })).rejects.toBe('invalid input');
    }
  });

  // Ordering by `dop` leaves `acquisitionTime` beyond the four order keys, so only `composite`
  // separates these rows.
  test('pages of rows that tie on every order key neither repeat nor skip a row', async () => {
    const read = range(30).map((index) => ({ idDevice: 1, acquisitionTime: hour(index), scts: hour(99), dop: 1 }));
    await store(read.map((position) => ({ ...position, originCode: 'COLLAR' })));
    const request = { deviceIds: [1], showInvalidPositions: true, orderBy: 'dop', count: 7 };
    // Four pages of 7 and a last one of 2 make up the 30 rows.
    const pages = await Promise.all(range(5).map((page) => list({ ...request, page })));
    expect(pages.flat()).toEqual(read.map(label).reverse());
  });

  test('a page far from both ends, the last page and the portions of the whole hold the same rows', async () => {
    // Large enough that pages in the middle lie more than `NEAR_ROWS` from both ends.
    const total = 25_003;
    // Three rows in a row share each acquisition time, so the order within them rests on
    // `composite`. Its values all have six digits, which makes their text order the same as their
    // numeric order.
    await sql`insert into position_entity (composite, "idDevice", "acquisitionTime", "originCode", "isValid", "satChannels")
      with recursive counter (n) as (select 0 union all select n + 1 from counter where n < ${sql.lit(total - 1)})
      select cast(100000 + n as text), 1 + n % 2, n / 3, 'IRIDIUM', ${sql.lit(true)}, '' from counter`.execute(
      sourceOf().db,
    );
    const request: EventRequestDto = { deviceIds: [1, 2], orderBy: 'acquisitionTime', count: 100 };
    const pageAt = (page: number, orderDirection: 'asc' | 'desc') =>
      SelectEventQuery.dtos(PositionEntity, { ...request, page, orderDirection });
    // Page 0 is read from the start. Pages 101, 125 and 150 go through `portions`; page 150 starts
    // at 15,000 and leaves 10,003 rows, just over the limit. Page 249 leaves 103 rows and is read
    // from the end, with limit 100 and offset 3.
    for (const page of [0, 101, 125, 150, 249]) {
      const rows = await pageAt(page, 'asc');
      const times = range(100).map((index) => new Date(Math.floor((page * 100 + index) / 3)).toISOString());
      expect(
        rows.map(({ acquisitionTime }) => acquisitionTime),
        `page ${page}`,
      ).toEqual(times);
    }
    // Page 250 starts at 25,000 and holds the last 3 rows, which are the first 3 of the opposite
    // order turned round. Page 251 starts beyond the end.
    expect(await pageAt(250, 'asc')).toEqual((await pageAt(0, 'desc')).slice(0, 3).toReversed());
    expect(await pageAt(251, 'asc')).toEqual([]);

    const portions = await Array.fromAsync(SelectEventQuery.portions(PositionEntity, request));
    // Twelve portions of 2000 and one of 1003 give 25,003 rows, so the request's own `count` of
    // 100 plays no part.
    expect(portions.map(({ length }) => length)).toEqual([...range(12).map(() => 2000), 1003]);
    expect(portions.flat()).toEqual(await SelectEventQuery.dtos(PositionEntity, { ...request, count: 0 }));
  });

  test('more than 400 devices give the result of one statement and leave no temporary table', async () => {
    // With `lastX` each device needs its own sub-query, so this makes 401 of them.
    const deviceIds = range(401);
    await grant('collar', deviceIds);
    // Every third collar has no `dop` and therefore sorts first in descending order.
    await store(deviceIds.flatMap((id) => range(3).map((h) => cloudPosition(id, h, { dop: id % 3 || undefined }))));
    const request = { deviceIds, lastX: 2, orderBy: 'dop', count: 500 };

    // Both pages are read at once, so each read needs a temporary table of its own; the counter in
    // the name keeps them apart even within one millisecond.
    const [first, second] = await Promise.all([list(request), list({ ...request, page: 1 })]);
    const temporary =
      kind === 'sqlite'
        ? sql`select name from sqlite_temp_master`
        : sql`select tablename from pg_tables where tablename like 'temp_table_%'`;
    // `readNear` has to drop its table even though the connection may live on.
    expect((await temporary.execute(sourceOf().db)).rows).toEqual([]);
    // Two latest events for each of 401 collars.
    expect(await count(request)).toBe(802);
    // 399 is the highest number divisible by 3, so it leads the collars without a `dop`.
    expect(first[0]).toBe('399@2');
    const portions = await Array.fromAsync(SelectEventQuery.portions(PositionEntity, request));
    expect(portions.flat().map(label)).toEqual([...first, ...second]);
    // With room for 450, all sub-queries fit in one statement and no temporary table is made; the
    // rows must stay the same.
    home.config.db.maxSqlParameter = 450;
    expect([...first, ...second]).toEqual(await list({ ...request, count: 802 }));
  });

  test('an animal gets the events inside its deployments, also on the map', async () => {
    await grant('animal', [3, 8], 'READER');
    await InsertQuery.do([3, 8].map((id) => hydrate(AnimalEntity, { id, itemId: `animal_${id}` })));
    await InsertQuery.do([5, 6].map((id) => hydrate(CollarEntity, { id })));
    // Collar 5 is worn for one whole day, hours 24 to 47, as the start and end dates are the same.
    // Collar 6 follows without an end.
    await InsertQuery.do(
      DeploymentEntity.fromDtos([
        { id: 1, animalId: 3, collarId: 5, startDate: '2024-01-02', endDate: '2024-01-02' },
        { id: 2, animalId: 3, collarId: 6, startDate: '2024-01-03' },
      ]),
    );
    // Collar 3 shares its number with the animal but has no deployment, so its events must not
    // appear. The user holds no share of collars 5 and 6; the animal's share is enough.
    await store([3, 5, 6].flatMap((id) => [23, 24, 47, 48].map((hours) => cloudPosition(id, hours))));

    expect(await list({ animalIds: [3, 8] })).toEqual(['6@48', '5@47', '5@24']);
    expect(await count({ animalIds: [3], lastX: 2 })).toBe(2);
    const columnKeywordsList = ['idDevice', 'acquisitionTime'];
    // Animal 9 is not granted and is left out, while animal 8 stays with an empty list. The
    // `composite` column that paging adds must not show up in the positions.
    const request = { animalIds: [3, 8, 9], deviceIds: [1], columnKeywordsList, count: 1 };
    expect((await SelectEventQuery.mapPositions(request)).toSorted((a, b) => a.id - b.id)).toEqual([
      { id: 3, name: 'animal 3', positions: [{ idDevice: 6, acquisitionTime: hour(48) }] },
      { id: 8, name: 'animal 8', positions: [] },
    ]);
    await signIn('bob@example.org');
    expect(await list({ animalIds: [3] })).toEqual([]);
  });

  test('trap events are placed by their scts, and system logs are hidden unless asked for', async () => {
    await grant('trap', [9]);
    // The two times run in opposite directions, so the latest event by `scts` is the earlier one
    // by acquisition time.
    const trapped = (time: number, scts: number) => ({ ...cloudPosition(9, time), scts: hour(scts), triggered: true });
    await InsertQuery.do(TrapEventEntity.fromDtos([trapped(1, 8), trapped(2, 7)]));
    await InsertQuery.do(CollarLogEntity.fromDto({ ...cloudPosition(1, 0), logType: 'SYSTEM_LOG', value: 0xffffffff }));

    // `afterUTC` lies after both acquisition times and would exclude both events if it were not
    // dropped for traps.
    const latest = await SelectEventQuery.dtos(TrapEventEntity, { deviceIds: [9], lastX: 1, afterUTC: hour(50) });
    expect(latest).toMatchObject([{ scts: hour(8), triggered: true }]);
    expect(await SelectEventQuery.count(CollarLogEntity, { deviceIds: [1] })).toBe(0);
    expect(await SelectEventQuery.count(CollarLogEntity, { deviceIds: [1], doHideSystemLogs: false })).toBe(1);
  });

  test('a share of a trap opens no events of the collar with its number, nor the other way round', async () => {
    await grant('trap', [9]);
    // Both tables hold events for the numbers 1 and 9, so only the kind of share can tell them
    // apart.
    await store([cloudPosition(1, 0), cloudPosition(9, 0)]);
    await InsertQuery.do(TrapEventEntity.fromDtos([cloudPosition(1, 0), cloudPosition(9, 0)]));

    expect(await list({ deviceIds: [1, 9] })).toEqual(['1@0']);
    expect((await SelectEventQuery.dtos(TrapEventEntity, { deviceIds: [1, 9] })).map(label)).toEqual(['9@0']);
  });

  test('the valid positions of a collar come oldest first and have a summary', async () => {
    await store([...range(6).map((hours) => cloudPosition(1, hours)), cloudPosition(1, 6, { isValid: false })]);

    // Each array is a time range with inclusive bounds: the first is open at its end, the last
    // takes in hours 0 and 1, and the empty one adds nothing. The invalid position at hour 6 stays
    // out.
    const positions = await SelectEventQuery.positions(1, [hour(4), undefined], [], [hour(0), hour(1)]);
    expect(positions.map(label)).toEqual(['1@0', '1@1', '1@4', '1@5']);
    expect(await SelectEventQuery.positionSummary(1, hour(7))).toBeUndefined();
    const bounds = { minLat: 52.004, maxLat: 52.005, minLon: 13, maxLon: 13 };
    expect(await SelectEventQuery.positionSummary(1, hour(4))).toEqual({
      count: 2,
      startDate: hour(4),
      endDate: hour(5),
      ...bounds,
    });
  });

  test('only local events of marked collars that the user manages wait for upload', async () => {
    await grant('collar', [3], 'READER');
    // Collar 1 is the one left unmarked.
    await InsertQuery.do([1, 2, 3].map((id) => new CollarDownloadEntity(id, 0, id !== 1)));
    await store([cloudPosition(1, 0)]);
    // Only this event is local, because its origin is the collar itself and not the cloud.
    await store([{ idDevice: 2, acquisitionTime: hour(0), originCode: 'COLLAR' }]);

    expect(await SelectEventQuery.findUploadDeviceIds()).toEqual([2]);
    expect(await SelectEventQuery.findUploadDeviceId(PositionEntity, [1, 2])).toBe(2);
    expect(await SelectEventQuery.upload(PositionEntity, 1)).toEqual([]);
  });
});
