import assert from 'node:assert/strict';
import { cpSync, existsSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import type { EventType } from '#common/records/enumerations/event';
import type { AnyEventDto } from '#common/records/events/any-event';
import { deploymentsOf } from '#stand-ins/cloud/items/access';
import type { CloudStore } from '#stand-ins/cloud/store/cloud-store';
import { duringDeployment, wholeDevice } from '#stand-ins/cloud/store/event-query';

export const dataFolder = (home: string) => join(home, 'tarvola-desktop-prod');
export const databaseFile = (home: string) => join(dataFolder(home), 'database.sql');

/**
 * Kept in ascending order, because the check of the collars listed offline compares its sorted ids
 * with this list as it stands.
 */
export const ownCollarIds = [41001, 41002, 41003, 41004, 41005];
const ownTrapIds = [51001, 51002];
const animalOnForeignCollar = 106;

/**
 * Both the local and the cloud list are built from these pairs, so a type without an entry here
 * would be compared on neither side.
 */
const eventTables: [EventType, string][] = [
  ['Activity', 'activity_entity'],
  ['CollarLog', 'collar_log_entity'],
  ['Mortality', 'mortality_entity'],
  ['MortalityImplant', 'mortality_implant_entity'],
  ['Position', 'position_entity'],
  ['Proximity', 'proximity_entity'],
  ['Separation', 'separation_entity'],
  ['Trap', 'trap_event_entity'],
  ['VaginalImplant', 'vaginal_implant_entity'],
  ['VirtualFence', 'virtual_fence_entity'],
];

/** Reads a copy, so that it is left to the shell to recover what a kill has left behind. */
function readDatabase<Result>(home: string, read: (database: Database.Database) => Result): Result {
  const folder = mkdtempSync(join(tmpdir(), 'tarvola-database-'));
  // Commits that SQLite has not yet moved into the main file are only in the write-ahead log.
  // SQLite finds that log by name, so it has to sit beside the copy as "copy-wal". After a clean
  // end there may be none.
  for (const suffix of ['', '-wal']) {
    if (existsSync(databaseFile(home) + suffix)) cpSync(databaseFile(home) + suffix, join(folder, `copy${suffix}`));
  }
  // Without fileMustExist a missing database would be created empty, and would then pass the
  // integrity check.
  const database = new Database(join(folder, 'copy'), { fileMustExist: true });
  try {
    return read(database);
  } finally {
    database.close();
    rmSync(folder, { recursive: true });
  }
}

export function checkDatabase(home: string): void {
  readDatabase(home, (database) => {
    assert.equal(database.pragma('integrity_check', { simple: true }), 'ok');
    assert.deepEqual(database.pragma('foreign_key_check'), []);
  });
}

export function rowCounts(home: string): Record<string, unknown> {
  return readDatabase(home, (database) => {
    const tables = database.prepare<[], string>(`select name from sqlite_master where type = 'table'`).pluck().all();
    const countOf = (table: string) => database.prepare(`select count(*) from "${table}"`).pluck().get();
    return Object.fromEntries(tables.map((table) => [table, countOf(table)]));
  });
}

type EventFacts = Pick<AnyEventDto, 'idDevice' | 'idSensor' | 'activity1'> & { acquisitionTime?: string | number };

/** Tells an event from all others. The activity value shows a migration that swapped the channels twice or never. */
export function eventName(type: EventType, { idDevice, acquisitionTime, idSensor, activity1 }: EventFacts): string {
  // Null and undefined both join as empty text, so a column that is NULL in SQLite matches a field
  // that the cloud's event lacks. A missing time becomes 1970-01-01T00:00:00.000Z.
  return [type, idDevice, new Date(acquisitionTime ?? 0).toISOString(), idSensor, activity1].join(' ');
}

export function localEvents(home: string): string[] {
  return readDatabase(home, (database) =>
    eventTables.flatMap(([type, table]) =>
      database
        .prepare<[], EventFacts>(`select * from ${table}`)
        .all()
        .map((row) => eventName(type, row)),
    ),
  );
}

/** Those that the demo account may see. */
export function cloudEvents(store: CloudStore): string[] {
  const sources = [
    ...[...ownCollarIds, ...ownTrapIds].map(wholeDevice),
    ...deploymentsOf(store, 'animal', animalOnForeignCollar).map(duringDeployment),
  ];
  return eventTables.flatMap(([type]) => store.events.list(type, sources).map((event) => eventName(type, event)));
}

/** Activity stays on the computer that has read it. */
export const forTheCloud = (events: string[]) => events.filter((name) => !name.startsWith('Activity'));

/** Fails on an event that is missing, and on one that is there more often than expected. */
export function checkEvents(place: string, found: string[], expected: string[]): void {
  // Found events count up and expected ones down. With A, A, B found and A, B, C expected, A ends
  // at 1, B at 0 and C at -1, so A is surplus and C is missing.
  const balance = new Map<string, number>();
  for (const name of found) balance.set(name, (balance.get(name) ?? 0) + 1);
  for (const name of expected) balance.set(name, (balance.get(name) ?? 0) - 1);
  const wrong = [...balance].filter(([, surplus]) => surplus !== 0);
  const examples = wrong.slice(0, 3).map(([name, surplus]) => `${name} is ${surplus > 0 ? 'surplus' : 'missing'}`);
  assert.ok(wrong.length === 0, `${wrong.length} events are wrong in ${place}: ${examples.join('; ')}`);
}
