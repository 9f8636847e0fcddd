import { AsyncLocalStorage } from 'node:async_hooks';
import type { Database } from 'better-sqlite3';
import { type Kysely, sql } from 'kysely';
import { TimeUtil } from '#desktop/support/time.util';
import type { DatabaseKind } from '#desktop/migrations/schema/dialect';
import type { RawRow } from '../schema/table';
import { type LongResult, readPostgres, readSqlite } from './long-result';

/** Row classes describe the tables, so the statement builder itself knows no schema. */
export type AnyTables = Record<string, RawRow>;

export type Runner = Kysely<AnyTables>;

/** In milliseconds. */
const LOCK_PAUSE = 200;

interface Scope {
  /** Cleared when the scope ends, because work started inside it may outlive it. */
  runner?: Runner;
}

interface Done<Result> {
  result: Result;
}

async function untilDone<Result>(attempt: () => Promise<Done<Result> | undefined>, signal?: AbortSignal) {
  for (;;) {
    const done = await attempt();
    if (done) return done.result;
    signal?.throwIfAborted();
    await TimeUtil.wait(LOCK_PAUSE);
  }
}

/**
 * One open database. SQLite has a single connection: while a caller holds it through `transaction` or
 * `withConnection`, the statements of all other callers wait, so nothing slips into a foreign transaction.
 */
export class DataSource {
  private readonly scopes = new AsyncLocalStorage<Scope>();
  private readonly readings = new Set<AsyncGenerator<RawRow[]>>();
  private readonly closing = new AbortController();

  constructor(
    readonly kind: DatabaseKind,
    private readonly root: Runner,
    /** The bare SQLite connection. Use it only inside `transaction` or `withConnection`. */
    readonly native?: Database,
    /** Whoever works alone holds one of these connections, and needs others for the work. */
    private readonly locks = root,
  ) {}

  /** Where the caller's statements go: its own transaction or connection when it holds one. */
  get db(): Runner {
    return this.scopes.getStore()?.runner ?? this.root;
  }

  /**
   * Runs every statement that `work` sends to this source in one transaction; a nested call joins the outer one.
   * Wait for nothing but the database inside it.
   */
  transaction<Result>(work: () => Promise<Result>): Promise<Result> {
    return this.db.isTransaction ? work() : this.db.transaction().execute((runner) => this.within(runner, work));
  }

  /** Lets several reads see one state of the database. */
  snapshot<Result>(work: () => Promise<Result>): Promise<Result> {
    if (this.kind === 'sqlite' || this.db.isTransaction) {
      return this.withConnection(work);
    }
    return this.db
      .transaction()
      .setIsolationLevel('repeatable read')
      .execute((runner) => this.within(runner, work));
  }

  /** Keeps `work` on one connection, as temporary tables need. */
  withConnection<Result>(work: (runner: Runner) => Promise<Result>): Promise<Result> {
    const held = this.scopes.getStore()?.runner;
    return held ? work(held) : this.root.connection().execute((runner) => this.within(runner, work));
  }

  /** Of the desktops that share a server, lets one at a time do the work of this name. The others wait, or give up. */
  alone<Result>(name: string, signal: AbortSignal, work: () => Promise<Result>): Promise<Result> {
    return untilDone(() => this.unlessTaken(name, work), signal);
  }

  /** Does nothing while another desktop does the work of this name. */
  async unlessTaken<Result>(name: string, work: () => Promise<Result>): Promise<Done<Result> | undefined> {
    if (this.kind === 'sqlite') return { result: await work() };
    return this.locks.connection().execute(async (connection) => {
      const ask = sql<{ got: boolean }>`select pg_try_advisory_lock(hashtext(${name})) as got`;
      if (!(await ask.execute(connection)).rows[0].got) return undefined;
      try {
        return { result: await work() };
      } finally {
        await sql`select pg_advisory_unlock(hashtext(${name}))`.execute(connection);
      }
    });
  }

  /**
   * Runs `work` in a transaction, as soon as no desktop does anything alone under these names. Whoever waits holds no
   * connection, because there are few and reading must go on.
   */
  async beside<Result>(names: readonly string[], work: () => Promise<Result>): Promise<Result> {
    if (this.kind === 'sqlite') return this.transaction(work);
    const ask = sql<{ got: boolean }>`
      select bool_and(pg_try_advisory_xact_lock_shared(hashtext(name))) as got from unnest(${names}::text[]) as name`;
    const attempt = async () => ((await ask.execute(this.db)).rows[0].got ? { result: await work() } : undefined);
    return untilDone(() => this.transaction(attempt));
  }

  /** The rows of a long result in portions, from one state of the database and without holding up other callers. */
  async *portions(result: LongResult): AsyncGenerator<RawRow[]> {
    const { signal } = this.closing;
    const reading = this.native
      ? readSqlite(this.root, this.native.name, result, signal)
      : readPostgres(this.root, result);
    this.readings.add(reading);
    try {
      yield* reading;
      // What `close` has cut short must not pass for the whole result.
      signal.throwIfAborted();
    } finally {
      this.readings.delete(reading);
    }
  }

  /** Closes the source once the statements under way have finished. Long results end where they are. */
  async close(): Promise<void> {
    this.closing.abort();
    // Each holds a connection, which would keep the server's pool open and the SQLite file's write-ahead log in place.
    await Promise.allSettled([...this.readings].map((reading) => reading.return(undefined)));
    if (this.native?.open) {
      await this.withConnection(async () => undefined);
    }
    await Promise.all([this.root.destroy(), this.locks.destroy()]);
  }

  private async within<Result>(runner: Runner, work: (runner: Runner) => Promise<Result>): Promise<Result> {
    const scope: Scope = { runner };
    try {
      return await this.scopes.run(scope, work, runner);
    } finally {
      scope.runner = undefined;
    }
  }
}
