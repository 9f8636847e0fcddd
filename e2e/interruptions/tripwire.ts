// Node.js runs this before the shell's main script. It prints each statement that writes to SQLite as one more log line,
// so that a moment of the work can be named by counting lines, and sets off the kill when that moment has come.
import { isMainThread } from 'node:worker_threads';
import Database from 'better-sqlite3';

export interface KillMoment {
  /** Default: the shell itself. The end of its browser or its terminal leaves it to finish its work. */
  victim?: 'browser' | 'terminal';
  /** Lines count from the first that holds this text. */
  from: string;
  /** Only lines that hold this text count. Default: all. */
  counting?: string;
  count: number;
  /** With 0 the shell dies on the spot, before the statement runs; else it is killed from outside so much later. */
  delayMs: number;
}

function printStatements(): void {
  const { prepare } = Database.prototype;
  Object.defineProperty(Database.prototype, 'prepare', {
    value(this: Database.Database, text: string) {
      const statement = prepare.call(this, text);
      const { run } = statement;
      return Object.defineProperty(statement, 'run', {
        value(...values: unknown[]) {
          console.log(`sql: ${text.slice(0, 80).replaceAll(/\s+/g, ' ')}`);
          return Reflect.apply(run, statement, values);
        },
      });
    },
  });
}

function watchLog({ victim, from, counting = '', count, delayMs }: KillMoment): void {
  const { log } = console;
  let seen: number | undefined;
  console.log = (...values: unknown[]) => {
    log(...values);
    const line = values.join(' ');
    if (line.includes(from)) seen ??= 0;
    if (seen === undefined || !line.includes(counting) || ++seen !== count) return;
    if (!victim && delayMs === 0) process.kill(process.pid, 'SIGKILL');
    else process.send?.('due');
  };
}

if (isMainThread) {
  printStatements();
  const moment = process.env['TARVOLA_KILL_MOMENT'];
  if (moment) watchLog(JSON.parse(moment));
}
