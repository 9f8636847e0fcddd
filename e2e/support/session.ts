/*
 * Builds an isolated desktop out of child processes that share one environment object and one
 * temporary home folder. Starting goes step by step, because each program receives the environment
 * as it stands at its launch: the display number has to be in it before the window manager starts,
 * and the bus address before the keyring does. Stopping walks the same list of processes backwards
 * and then deletes the home folder.
 */
import { execFile, spawn, type ChildProcess } from 'node:child_process';
import { mkdir, mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { firstLine, stopProcess, waitFor } from './processes';

export const screenSize = { width: 1600, height: 1000 };

/** A throw-away desktop session: a display with a window manager, a home folder and, when asked for, a keyring. */
export class Session {
  readonly environment: NodeJS.ProcessEnv;
  private readonly processes: ChildProcess[] = [];

  private constructor(readonly home: string) {
    // Variables that would tie the programs to the real desktop are dropped; of the `TARVOLA_`
    // ones, those that go on with `BROWSER` stay.
    const inherited = Object.entries(process.env).filter(
      ([name]) => !/^(XDG_|TARVOLA_(?!BROWSER)|WAYLAND_)/.test(name),
    );
    this.environment = {
      ...Object.fromEntries(inherited),
      HOME: home,
      XDG_RUNTIME_DIR: join(home, '.run'),
      TARVOLA_HOME: join(home, 'tarvola'),
      DBUS_SESSION_BUS_ADDRESS: 'disabled:',
    };
  }

  static async start({ keyring = false } = {}): Promise<Session> {
    const session = new Session(await mkdtemp(join(tmpdir(), 'tarvola-e2e-')));
    try {
      await mkdir(join(session.home, '.run'), { mode: 0o700 });
      await session.startDisplay();
      if (keyring) await session.startKeyring();
      return session;
    } catch (error) {
      // The caller never receives a session that failed halfway, so its processes and folder have
      // to be cleared away here.
      await session.stop();
      throw error;
    }
  }

  /** Real keyboard and mouse input, and what the window manager knows. */
  xdotool(...args: string[]): Promise<string> {
    return this.run('xdotool', args);
  }

  async stop(): Promise<void> {
    // The last one started ends first, so the window manager goes before the display it draws on.
    for (const child of this.processes.toReversed()) await stopProcess(child);
    await rm(this.home, { recursive: true, force: true, maxRetries: 10 });
  }

  private async startDisplay(): Promise<void> {
    const screen = `${screenSize.width}x${screenSize.height}x24`;
    const server = this.launch('Xvfb', ['-displayfd', '1', '-screen', '0', screen, '-nolisten', 'tcp', '-noreset']);
    // With `-displayfd 1` the server picks a free display and prints its number to standard output
    // once it is ready; "99" becomes ":99".
    this.environment['DISPLAY'] = `:${await firstLine(server)}`;
    this.launch('openbox', []);
    // A failing `xdotool` counts as "not yet", so the wait goes on until the window manager has
    // published its desktops.
    await waitFor('the window manager', () => this.xdotool('get_num_desktops').catch(() => undefined));
  }

  private async startKeyring(): Promise<void> {
    const bus = this.launch('dbus-daemon', ['--session', '--nofork', '--print-address']);
    this.environment['DBUS_SESSION_BUS_ADDRESS'] = await firstLine(bus);
    // The daemon reads the password from its standard input up to the end, so the stream has to be
    // closed after it.
    this.launch('gnome-keyring-daemon', ['--foreground', '--unlock', '--components=secrets']).stdin?.end('test');
    const question = ['/', 'org.freedesktop.DBus.NameHasOwner', 'string:org.freedesktop.secrets'];
    // The printed reply ends with "boolean true" as soon as the name has an owner; `run` has
    // trimmed the line break that would follow.
    await waitFor('the keyring', async () =>
      (await this.run('dbus-send', ['--print-reply', '--dest=org.freedesktop.DBus', ...question])).endsWith('true'),
    );
  }

  private launch(program: string, args: string[]): ChildProcess {
    const child = spawn(program, args, { env: this.environment, stdio: ['pipe', 'pipe', 'ignore'] });
    this.processes.push(child);
    return child;
  }

  private async run(program: string, args: string[]): Promise<string> {
    return (await promisify(execFile)(program, args, { env: this.environment })).stdout.trim();
  }
}
