import { LibService } from '../lib.service';

/** The connection of the main store, which has to be SQLite. */
const sqliteConnection = () => LibService.getSource().native!;

/** What SQLite's own checks find wrong with the main store. */
export function databaseDamage(): unknown[] {
  const database = sqliteConnection();
  const integrity = database.prepare('pragma integrity_check').pluck().all();
  return [...integrity.filter((line) => line !== 'ok'), ...database.prepare('pragma foreign_key_check').all()];
}

/** Lets the main store grow by `room` bytes; SQLite then fails as on a full disk. Answers the function that makes room. */
export function fillDatabase(room: number): () => void {
  const database = sqliteConnection();
  database.exec('vacuum');
  const limit = (count: number) => void database.pragma(`max_page_count = ${count}`);
  const setting = (name: string) => Number(database.pragma(name, { simple: true }));
  limit(setting('page_count') + Math.floor(room / setting('page_size')));
  return () => limit(2 ** 30);
}
