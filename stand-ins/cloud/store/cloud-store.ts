import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto } from '#common/records/items/any-item';
import { EventStore } from './event-store';
import { type CloudState, emptyState, type StoredItem, type StoredShare } from './state';

/** The cloud's memory: one document, and a table of events. Without a folder it lasts as long as the process. */
export class CloudStore {
  state: CloudState;
  readonly events: EventStore;
  /** Nothing was saved in the folder before. */
  readonly isNew: boolean;
  private readonly database: Database.Database;

  constructor(folder?: string) {
    if (folder) mkdirSync(folder, { recursive: true });
    this.database = new Database(folder ? join(folder, 'cloud.sqlite') : ':memory:');
    this.database.exec(`
      pragma journal_mode = wal;
      pragma synchronous = normal;
      create table if not exists state (id integer primary key, json text not null)`);
    this.events = new EventStore(this.database);
    const saved = this.database.prepare<[], string>('select json from state').pluck().get();
    this.isNew = saved === undefined;
    this.state = saved === undefined ? emptyState() : JSON.parse(saved);
  }

  nextId(): number {
    return ++this.state.lastId;
  }

  item(kind: ItemTarget, id: number): StoredItem | undefined {
    return this.state.items[kind][id];
  }

  items(kind: ItemTarget): StoredItem[] {
    return Object.values(this.state.items[kind]);
  }

  addItem(kind: ItemTarget, record: AnyItemDto, shares: StoredShare[]): StoredItem {
    return (this.state.items[kind][record.id] = { record, shares, requests: [] });
  }

  /** Starts over with what `fill` adds. Tokens stay good. */
  replaceContents(fill: () => void): void {
    this.database.transaction(() => {
      this.state = { ...emptyState(), tokens: this.state.tokens };
      this.events.clear();
      fill();
      this.save();
    })();
    // A whole project would otherwise lie on the disk twice.
    this.database.pragma('wal_checkpoint(truncate)');
  }

  save(): void {
    if (this.database.memory) return;
    this.database.prepare('replace into state values (1, ?)').run(JSON.stringify(this.state));
  }

  close(): void {
    this.database.close();
  }
}
