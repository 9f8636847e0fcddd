import { execFile, spawn, spawnSync } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, rmSync } from 'node:fs';
import { chown, readFile, rename, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { promisify } from 'node:util';
import { freePort } from '../../../scripts/launch/free-port';

export interface PostgresServer {
  host: string;
  port: number;
  user: string;
  password: string;
}

/** The folder a cluster lives in, and the process whose end is also the cluster's. */
export interface ClusterPlace {
  folder: string;
  ownerPid: number;
}

type StartOutcome = { server: PostgresServer } | { failure: string };

const run = promisify(execFile);
const debianInstallations = '/usr/lib/postgresql';
const startTimeLimit = 100_000;
const settings = ['fsync=off', 'synchronous_commit=off', 'full_page_writes=off', 'max_connections=200'];

/** Only picks a name: nothing is created until somebody needs the server. */
export function newClusterPlace(): ClusterPlace {
  return { folder: join(tmpdir(), `tarvola-postgres-${randomUUID().slice(0, 8)}`), ownerPid: process.pid };
}

/** Starts the cluster, or waits for the process that is already doing so. */
export async function joinCluster(place: ClusterPlace): Promise<PostgresServer> {
  const outcomeFile = join(place.folder, 'outcome.json');
  // Creating the folder succeeds for one process only, which makes it the lock.
  if (mkdirSync(place.folder, { recursive: true, mode: 0o700 })) {
    const outcome: StartOutcome = await startCluster(place).then(
      (server) => ({ server }),
      (error: unknown) => ({ failure: String(error) }),
    );
    await writeFile(`${outcomeFile}.part`, JSON.stringify(outcome));
    await rename(`${outcomeFile}.part`, outcomeFile);
  }

  const deadline = Date.now() + startTimeLimit;
  while (!existsSync(outcomeFile) && Date.now() < deadline) {
    await sleep(50);
  }
  const outcome: StartOutcome = JSON.parse(await readFile(outcomeFile, 'utf8'));
  if ('failure' in outcome) {
    throw new Error(`The PostgreSQL test cluster did not start (is PostgreSQL installed?): ${outcome.failure}`);
  }
  return outcome.server;
}

/** Synchronous, so that it can run while the process exits. */
export function removeCluster({ folder }: ClusterPlace): void {
  if (existsSync(folder)) {
    spawnSync(program('pg_ctl'), ['stop', '-m', 'immediate', '-D', join(folder, 'data')], asServerAccount());
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
  }
}

async function startCluster(place: ClusterPlace): Promise<PostgresServer> {
  const { folder } = place;
  const data = join(folder, 'data');
  const passwordFile = join(folder, 'password');
  const password = randomUUID();
  const account = asServerAccount();

  await writeFile(passwordFile, password, { mode: 0o644 });
  if (account.uid !== undefined && account.gid !== undefined) {
    await chown(folder, account.uid, account.gid);
  }
  removeWhenOrphaned(place);
  const access = ['-U', 'postgres', '-A', 'scram-sha-256', '--pwfile', passwordFile];
  await run(program('initdb'), ['-D', data, ...access, '-E', 'UTF8', '--locale=C', '--no-sync'], account);

  const server = { host: '127.0.0.1', port: await freePort(), user: 'postgres', password };
  const options = [`port=${server.port}`, `listen_addresses=${server.host}`, 'unix_socket_directories=', ...settings]
    .map((setting) => `-c ${setting}`)
    .join(' ');
  await run(program('pg_ctl'), ['start', '-w', '-D', data, '-l', join(folder, 'server.log'), '-o', options], account);
  return server;
}

/** A run that is killed never reaches its teardown, so a small shell loop cleans up after it. */
function removeWhenOrphaned({ folder, ownerPid }: ClusterPlace): void {
  const script = `
    while [ -d "$1" ] && kill -0 "$2" 2>/dev/null; do sleep 1; done
    [ -f "$1/data/postmaster.pid" ] && kill -QUIT "$(head -n 1 "$1/data/postmaster.pid")" && sleep 1
    rm -rf "$1"`;
  spawn('sh', ['-c', script, 'sh', folder, String(ownerPid)], { detached: true, stdio: 'ignore' })
    .on('error', () => console.warn('No shell found: a killed run will leave its PostgreSQL test cluster behind.'))
    .unref();
}

/** PostgreSQL refuses to run as root. */
function asServerAccount(): { cwd: string; uid?: number; gid?: number } {
  if (process.getuid?.() !== 0) {
    return { cwd: tmpdir() };
  }
  const id = (flag: string) => Number.parseInt(spawnSync('id', [flag, 'postgres'], { encoding: 'utf8' }).stdout);
  return { cwd: tmpdir(), uid: id('-u'), gid: id('-g') };
}

/** Debian keeps the server programs off the PATH, in one folder for each version. */
function program(name: string): string {
  const versions = existsSync(debianInstallations) ? readdirSync(debianInstallations) : [];
  const newestFirst = versions.toSorted((a, b) => Number(b) - Number(a));
  return newestFirst.map((version) => join(debianInstallations, version, 'bin', name)).find(existsSync) ?? name;
}
