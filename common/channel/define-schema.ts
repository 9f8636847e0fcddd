import { capitalizeFirstLetter } from '../text';
import { type } from './placeholder';

/** Table makers by key. Every call makes a new table, so that callers may fill it with what they like. */
type TableMakers = Record<string, () => object>;

type Tables<Makers extends TableMakers> = { [Key in keyof Makers]: ReturnType<Makers[Key]> };

type NameLists<Makers extends TableMakers> = {
  [Key in keyof Makers]: () => (keyof ReturnType<Makers[Key]> & string)[];
};

type EventMakers<Events> = { [Key in keyof Events & string as `on${Capitalize<Key>}`]: Events[Key] };

type JoinedTables<Requests extends TableMakers, Events extends TableMakers> = {
  [Key in keyof Requests]: ReturnType<Requests[Key]> & (Key extends keyof Events ? ReturnType<Events[Key]> : unknown);
};

/** The name of a channel on the wire. */
export function keyChannel<Key extends string, Channel extends string>(
  key: Key,
  channel: Channel,
): `${Key}.${Channel}` {
  return `${key}.${channel}`;
}

export function toKeys<Table extends object>(table: Table): (keyof Table & string)[] {
  return Object.keys(table) as (keyof Table & string)[];
}

/** The compiler cannot follow a record that is built key by key, so the caller names its type. */
function build<Result>(keys: readonly string[], entry: (key: string) => [string, unknown]): Result {
  return Object.fromEntries(keys.map(entry)) as Result;
}

function tables<Makers extends TableMakers>(makers: Makers): Tables<Makers> {
  return build(toKeys(makers), (key) => [key, makers[key]()]);
}

function nameLists<Makers extends TableMakers>(makers: Makers) {
  return {
    ...build<NameLists<Makers>>(toKeys(makers), (key) => [key, () => toKeys(makers[key]())]),
    key: () => toKeys(makers),
    toKeys,
  };
}

/** The three views of a schema: `It` gives tables, `Invoke` the names of request channels and `On` those of events. */
export function defineSchema<Requests extends TableMakers, Events extends TableMakers>(
  requests: Requests,
  events: Events,
  schemaOrder: readonly (keyof Requests & string)[] = toKeys(requests),
) {
  const eventMakers = build<EventMakers<Events>>(toKeys(events), (key) => [
    `on${capitalizeFirstLetter(key)}`,
    events[key],
  ]);
  return {
    It: {
      ...requests,
      ...eventMakers,
      invoke: () => tables(requests),
      on: () => tables(events),
      schema: () =>
        build<JoinedTables<Requests, Events>>(schemaOrder, (key) => [key, { ...requests[key](), ...events[key]?.() }]),
      type,
      keyChannel,
    },
    Invoke: nameLists(requests),
    On: { ...nameLists(events), all: () => Object.values(events).flatMap((table) => Object.keys(table())) },
  };
}
