/*
 * Turns a request for events into SQL text and the values bound to it. wholeDevice and
 * duringDeployment make the sources, that is, which device counts during which time; selectEvents
 * joins these with the request's filters into a query for ids. pageClause adds order and paging
 * separately, so that counting can leave it out. Request values travel as named parameters and do
 * not enter the text.
 */
import type { EventType } from '#common/records/enumerations/event';
import type { EventRequestDto } from '#common/records/events/event-request';
import type { DeploymentDto } from '#common/records/items/deployment';

/** The events of one device within a span of time, counted towards one device or animal. */
export interface EventSource {
  owner: number;
  device: number;
  from: number;
  to: number;
}

/**
 * The text refers to its values as `:name`, so both halves must be bound together.
 */
interface Clause {
  text: string;
  values: Record<string, string | number>;
}

/**
 * Beyond the last moment a Date can hold, yet still an exact integer after a trip through JSON.
 */
const END_OF_TIME = Number.MAX_SAFE_INTEGER;

export function wholeDevice(device: number): EventSource {
  return { owner: device, device, from: -END_OF_TIME, to: END_OF_TIME };
}

/** A deployment covers its first and its last UTC day in full. */
export function duringDeployment({ animalId, collarId, startDate, endDate }: DeploymentDto): EventSource {
  return {
    owner: animalId,
    device: collarId,
    from: new Date(startDate).setUTCHours(0, 0, 0, 0),
    to: endDate ? new Date(endDate).setUTCHours(23, 59, 59, 999) : END_OF_TIME,
  };
}

/**
 * The name goes into the SQL as it is, so pass constants only. An event without the field yields
 * null, which fails every comparison here.
 */
const field = (name: string) => `e.json ->> '${name}'`;
/**
 * The whole list is bound as one JSON text, so the SQL stays the same for lists of any length.
 */
const oneOf = (name: string) => `${field(name)} in (select value from json_each(?))`;

/**
 * Each condition holds exactly one `?`, which selectEvents swaps for the name beside it.
 */
const conditions: [keyof EventRequestDto, string][] = [
  ['gtId', 'e.id > ?'],
  ['afterUTC', 'e.time >= ?'],
  ['beforeUTC', 'e.time <= ?'],
  ['afterSCTS', 'e.received >= ?'],
  ['beforeSCTS', 'e.received <= ?'],
  ['originCodes', oneOf('originCode')],
  ['extendedMessageTypes', oneOf('extendedMessageType')],
  ['fixTypeSearch', oneOf('fixType')],
  ['mortalityStatusCodes', oneOf('mortalityStatus')],
  ['statusSearch', oneOf('status')],
  ['modeCodes', oneOf('activityModeCode')],
  ['vfEntered', `${field('vfEntered')} = ?`],
  ['minLatitude', `${field('latitude')} >= ?`],
  ['maxLatitude', `${field('latitude')} <= ?`],
  ['minLongitude', `${field('longitude')} >= ?`],
  ['maxLongitude', `${field('longitude')} <= ?`],
  ['minAltitude', `${field('altitude')} >= ?`],
  ['maxAltitude', `${field('altitude')} <= ?`],
];

/**
 * Undefined means "do not filter": it stands for null, an empty string and also an empty list.
 * Zero and false do filter, so a minLatitude of 0 keeps the north, and true becomes 1, as SQLite
 * reads it from JSON. Other strings are taken as dates.
 */
function toSqlValue(value: unknown): string | number | undefined {
  if (Array.isArray(value)) return value.length > 0 ? JSON.stringify(value) : undefined;
  if (typeof value === 'string') return value ? Date.parse(value) : undefined;
  return value == null ? undefined : Number(value);
}

/** Selects the ids of the events that a request asks for, in no order. */
export function selectEvents(type: EventType, sources: EventSource[], request: EventRequestDto): Clause {
  const values: Clause['values'] = { type, sources: JSON.stringify(sources) };
  const tests = [
    'e.type = :type',
    `e.device = s.value ->> 'device'`,
    `e.time between s.value ->> 'from' and s.value ->> 'to'`,
  ];
  for (const [name, condition] of conditions) {
    const value = toSqlValue(request[name]);
    if (value === undefined) continue;
    values[name] = value;
    tests.push(condition.replace('?', `:${name}`));
  }
  // Only an explicit false hides invalid positions; leaving the option out shows them.
  if (type === 'Position' && request.showInvalidPositions === false) tests.push(field('isValid'));

  // In SQLite, `cross join` keeps the sources as the outer loop, so the events are looked up by
  // device and time for each source.
  const matching = `from json_each(:sources) s cross join events e where ${tests.join(' and ')}`;
  if (!request.lastX) return { text: `select e.id ${matching}`, values };
  // Numbers the events that passed the filters, newest first, per owner. With lastX 2, an animal
  // that wore two collars gets its two newest events across both, not two from each.
  const age = `row_number() over (partition by s.value ->> 'owner' order by e.time desc)`;
  return {
    text: `select id from (select e.id, ${age} as age ${matching}) where age <= :lastX`,
    values: { ...values, lastX: request.lastX },
  };
}

const sortColumns = new Map([
  ['idData', 'id'],
  ['acquisitionTime', 'time'],
  ['scts', 'received'],
]);

/**
 * Keys without a column are looked up in the JSON through a bound value. The id settles ties, so
 * pages do not overlap. Page 2 with count 50 skips 100 rows; without a count the limit is -1,
 * which SQLite takes as none, and the page has no effect.
 */
export function pageClause({ orderBy, orderDirection, page, count }: EventRequestDto): Clause {
  const key = orderBy || 'acquisitionTime';
  const direction = orderDirection?.toLowerCase() === 'asc' ? 'asc' : 'desc';
  return {
    text: `order by ${sortColumns.get(key) ?? 'json ->> :key'} ${direction}, id ${direction} limit :limit offset :offset`,
    values: { key, limit: count || -1, offset: (page ?? 0) * (count ?? 0) },
  };
}
