import { type RawBuilder, sql } from 'kysely';
import type { EventRequestDto } from '#common/records/events/event-request';
import { ConvertUtil } from '#desktop/support/convert.util';
import { Lib } from '#desktop/support/lib';
import type { EventClass } from '../../entities/events/event-kinds';
import { TrapEventEntity } from '../../entities/events/trap-event.entity';
import type { RawRow } from '../../schema/table';
import { sourceOf } from '../../source/sources';
import { BuildQuery, type Condition } from '../build.query';
import { SelectBaseQuery } from '../select/select-base.query';
import { SelectShareQuery } from '../select/select-share.query';
import { slices } from '../write/slices';
import { baseWheres, brackets, timeKey } from './event-conditions';
import { getOrders, orderOf, selectedColumns } from './event-order';
import { normaliseRequest } from './normalise-request';

/** How far from an end of the order SQLite finds a page fast: it keeps the rows up to there, and drops all others. */
const NEAR_ROWS = 10_000;

let temporaryTableCount = 0;

/** Turns an event request into statements. */
export class EventQueryService {
  /** Normalises the request in place and keeps only the user's own animals and devices in it. */
  static async set(kind: EventClass, request: EventRequestDto): Promise<void> {
    normaliseRequest(kind, request);
    if (request.animalIds) {
      const own = new Set(await SelectShareQuery.ownIds('animal'));
      request.animalIds = request.animalIds.filter((id) => own.has(id));
    }
    if (request.deviceIds) {
      // A trap's number gives no right to the events of a collar with the same number, nor the other way round.
      const own = new Set(await SelectShareQuery.ownIds(kind === TrapEventEntity ? 'trap' : 'collar'));
      request.deviceIds = request.deviceIds.filter((id) => own.has(id));
    }
  }

  /** Normalises without the ownership step, for callers that have chosen the items from the user's shares. */
  static _set(kind: EventClass, request: EventRequestDto): void {
    normaliseRequest(kind, request);
  }

  static async setCount(kind: EventClass, request: EventRequestDto): Promise<void> {
    await EventQueryService.set(kind, request);
    ConvertUtil.deleteKey(request, 'orderBy', 'orderDirection', 'columnKeywordsList');
  }

  /** The ordered page of stored values that a normalised request selects. */
  static async raw(kind: EventClass, request: EventRequestDto): Promise<RawRow[]> {
    const { count = 0, page = 0 } = request;
    const offset = count * page;
    if (offset <= NEAR_ROWS) {
      return readNear(
        kind,
        request,
        count > 0 ? sql`${orderOf(request)} limit ${count} offset ${offset}` : orderOf(request),
      );
    }

    const left = (await EventQueryService.count(kind, request)) - offset;
    if (left <= 0) {
      return [];
    }
    if (left <= NEAR_ROWS) {
      const fromEnd = sql`limit ${Math.min(count, left)} offset ${Math.max(left - count, 0)}`;
      return (await readNear(kind, request, sql`${orderOf(request, true)} ${fromEnd}`)).toReversed();
    }
    for await (const rows of EventQueryService.portions(kind, request, count, offset)) {
      return rows;
    }
    return [];
  }

  /** All ordered rows that a normalised request selects, whatever its page, from `offset` on. */
  static async *portions(
    kind: EventClass,
    request: EventRequestDto,
    portionSize: number,
    offset = 0,
  ): AsyncGenerator<RawRow[]> {
    const { preparations, from } = await combinedRows(kind, request);
    if (from) {
      const statement = sql<RawRow>`select * from ${from} ${orderOf(request)}`;
      yield* sourceOf(kind).portions({ preparations, statement, portionSize, offset });
    }
  }

  /** The number of events that a normalised request selects, before paging. */
  static async count(kind: EventClass, request: EventRequestDto): Promise<number> {
    const counts = (await conditionSets(kind, request)).map((conditions) => {
      const from = SelectBaseQuery.from(kind, conditions);
      const counted = request.lastX ? sql`from (select 1 ${from} limit ${request.lastX}) as part` : from;
      return sql<{ count: number }>`select count(*) as count ${counted}`;
    });
    let total = 0;
    for (const batch of slices(counts, Lib.config.maxSqlParameter)) {
      const rows = await SelectBaseQuery.raw(kind, BuildQuery.unionAll(batch));
      total += rows.reduce((sum, { count }) => sum + count, 0);
    }
    return total;
  }
}

/** Reads rows that lie near one end of the order, which the database finds without sorting all of them. */
async function readNear(kind: EventClass, request: EventRequestDto, ending: RawBuilder<unknown>): Promise<RawRow[]> {
  const { preparations, from, table } = await combinedRows(kind, request);
  const statement = sql<RawRow>`select * from ${from} ${ending}`;
  if (!table) {
    return from ? SelectBaseQuery.raw(kind, statement) : [];
  }
  return sourceOf(kind).withConnection(async (runner) => {
    try {
      for (const preparation of preparations) {
        await preparation.execute(runner);
      }
      return (await statement.execute(runner)).rows;
    } finally {
      await sql`drop table if exists ${table}`.execute(runner);
    }
  });
}

interface CombinedRows {
  /** What to select the rows from; nothing when there can be none. */
  from?: RawBuilder<unknown>;
  /** The temporary table that `from` needs, and the statements that make and fill it. */
  table?: RawBuilder<unknown>;
  preparations: RawBuilder<unknown>[];
}

async function combinedRows(kind: EventClass, request: EventRequestDto): Promise<CombinedRows> {
  const columns = SelectBaseQuery.columns(selectedColumns(request));
  const subQueries = (await conditionSets(kind, request)).map((conditions) => {
    const select = sql`select ${columns} ${SelectBaseQuery.from(kind, conditions)} ${latestOnly(kind, request)}`;
    // SQLite needs a derived table around a member of a union; PostgreSQL plans hundreds of those very slowly.
    return sourceOf(kind).kind === 'sqlite' ? sql`select * from (${select})` : sql`(${select})`;
  });
  const batches = [...slices(subQueries, Lib.config.maxSqlParameter)].map((batch) => BuildQuery.unionAll(batch));
  if (batches.length <= 1) {
    return { from: batches.length ? sql`(${batches[0]}) as combined` : undefined, preparations: [] };
  }
  const table = sql.id(`temp_table_${Date.now()}_${temporaryTableCount++}`);
  const create = sql`create temporary table ${table} as select ${columns} ${SelectBaseQuery.from(kind)} limit 0`;
  return { from: table, table, preparations: [create, ...batches.map((batch) => sql`insert into ${table} ${batch}`)] };
}

async function conditionSets(kind: EventClass, request: EventRequestDto): Promise<Condition[][]> {
  const filters = baseWheres(kind, request);
  return (await brackets(kind, request)).map((bracket) => [bracket, ...filters]);
}

function latestOnly(kind: EventClass, request: EventRequestDto): RawBuilder<unknown> {
  if (!request.lastX) {
    return sql``;
  }
  const keys = new Set([timeKey(kind), ...getOrders(request).slice(1, 2), 'composite']);
  return sql`order by ${sql.join([...keys].map((key) => sql`${sql.id(key)} desc nulls last`))} limit ${request.lastX}`;
}
