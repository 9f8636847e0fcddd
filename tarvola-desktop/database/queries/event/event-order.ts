import { type RawBuilder, sql } from 'kysely';
import type { EventRequestDto } from '#common/records/events/event-request';

const TIE_BREAKERS = ['insertTs', 'scts', 'idData', 'acquisitionTime', 'idDevice', 'idSensor'];
const ORDER_KEY_COUNT = 4;

/** The requested column and its tie-breakers, as far as the request selects them. */
export function getOrders({ orderBy = 'acquisitionTime', columnKeywordsList }: EventRequestDto): string[] {
  return [...new Set([orderBy, ...TIE_BREAKERS])]
    .filter((key) => !columnKeywordsList?.length || columnKeywordsList.includes(key))
    .slice(0, ORDER_KEY_COUNT);
}

/** The `order by` clause of the combined rows; `reversed` turns the order round. */
export function orderOf(request: EventRequestDto, reversed = false): RawBuilder<unknown> {
  const isAscending = (request.orderDirection?.toUpperCase() === 'ASC') !== reversed;
  const direction = isAscending ? sql`asc nulls last` : sql`desc nulls first`;
  // A batch of locally read events ties on all other keys; without the row key, pages could repeat or skip rows.
  const keys = request.count ? [...getOrders(request), 'composite'] : getOrders(request);
  return keys.length ? sql`order by ${sql.join(keys.map((key) => sql`${sql.id(key)} ${direction}`))}` : sql``;
}

/** The columns to select; nothing for all of them. */
export function selectedColumns({ columnKeywordsList, count = 0 }: EventRequestDto): string[] | undefined {
  if (!columnKeywordsList?.length) {
    return undefined;
  }
  return [...new Set(count > 0 ? [...columnKeywordsList, 'composite'] : columnKeywordsList)];
}
