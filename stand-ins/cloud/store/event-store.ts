/*
 * Keeps events in one SQLite table and reads them back by source and request. Writing goes through
 * add, which numbers the events and drops known ones by means of the unique index. Both count and
 * texts build on selectEvents, and list parses what texts finds, while newest has a simpler query
 * of its own. The highest id is also held in memory, so add and clear must keep it in step with
 * the table.
 */
import type Database from 'better-sqlite3';
import type { EventType } from '#common/records/enumerations/event';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { EventRequestDto } from '#common/records/events/event-request';
import { type EventSource, pageClause, selectEvents } from './event-query';

/** The events of all devices, under one rising id. They are kept as JSON, ready to be sent. */
export class EventStore {
  /**
   * Keyed by the SQL text, which carries no request values, so requests with the same filters
   * share one statement.
   */
  private readonly statements = new Map<string, Database.Statement<unknown[], string | number>>();
  private lastId: number;

  constructor(private readonly database: Database.Database) {
    database.exec(`
      create table if not exists events (
        id integer primary key, type text not null, device integer not null,
        time integer not null, received integer not null, variant text not null, json text not null
      );
      create unique index if not exists events_by_time on events (type, device, time, variant)`);
    // Needs the table made just above. An empty table gives null, which becomes 0, so the first
    // event gets id 1.
    this.lastId = Number(this.statement('select max(id) from events').get());
  }

  get maxId(): number {
    return this.lastId;
  }

  /** Answers how many were new; an event that is already known is left as it is. */
  add(type: EventType, events: Iterable<AnyEventDto>): number {
    // Prepared directly, because the cached statements are plucked, and better-sqlite3 allows that
    // only for statements that return rows.
    const insert = this.database.prepare('insert or ignore into events values (?, ?, ?, ?, ?, ?, ?)');
    const now = new Date().toISOString();
    const idBefore = this.lastId;
    this.database.transaction(() => {
      for (const event of events) {
        // The id is used up only when the row goes in. With lastId 7, a known event tries 8 and
        // changes nothing, and the next one tries 8 again.
        const idData = this.lastId + 1;
        const scts = event.scts ?? now;
        const time = Date.parse(event.acquisitionTime ?? scts);
        // Tells apart events of one type, device and time. Missing parts join as empty text, as in
        // `,A,,3`; a null would defeat the unique index, since SQLite treats nulls as distinct.
        const variant = [event.idSensor, event.extendedMessageType, event.logType, event.value].join();
        // The order matters: an event may bring its own insertTs, but scts and idData replace
        // whatever it brought.
        const json = JSON.stringify({ insertTs: now, ...event, scts, idData });
        this.lastId += insert.run(idData, type, event.idDevice, time, Date.parse(scts), variant, json).changes;
      }
    })();
    return this.lastId - idBefore;
  }

  /**
   * Ignores page and count but respects lastX, so it gives the total across all pages.
   */
  count(type: EventType, sources: EventSource[], request: EventRequestDto = {}): number {
    const { text, values } = selectEvents(type, sources, request);
    return Number(this.statement(`select count(*) from (${text})`).get(values));
  }

  /** The matching events, each as its JSON text. */
  texts(type: EventType, sources: EventSource[], request: EventRequestDto = {}): string[] {
    const { text, values } = selectEvents(type, sources, request);
    const page = pageClause(request);
    // The outer query does the sorting, and `in` yields an event once even when two sources cover
    // it.
    return this.statement(`select json from events where id in (${text}) ${page.text}`)
      .all({ ...values, ...page.values })
      .map(String);
  }

  list(type: EventType, sources: EventSource[], request: EventRequestDto = {}): AnyEventDto[] {
    return this.texts(type, sources, request).map((text) => JSON.parse(text));
  }

  /** The newest events, newest first. */
  newest(type: EventType, sources: EventSource[], count = 1): AnyEventDto[] {
    const statement = this.statement(
      'select json from events where type = ? and device = ? and time between ? and ? order by time desc limit ?',
    );
    // One source may hold all of the newest, so each is asked for the full count: two sources and
    // a count of 3 give up to six events, of which three remain. Times are compared as text, which
    // relies on one common format.
    return sources
      .flatMap(({ device, from, to }) => statement.all(type, device, from, to, count))
      .map((text): AnyEventDto => JSON.parse(String(text)))
      .sort((a, b) => (b.acquisitionTime ?? b.scts ?? '').localeCompare(a.acquisitionTime ?? a.scts ?? ''))
      .slice(0, count);
  }

  clear(): void {
    this.database.exec('delete from events');
    this.lastId = 0;
  }

  private statement(text: string): Database.Statement<unknown[], string | number> {
    const statement = this.statements.get(text) ?? this.database.prepare<unknown[], string | number>(text).pluck();
    this.statements.set(text, statement);
    return statement;
  }
}
