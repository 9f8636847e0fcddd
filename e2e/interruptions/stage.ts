import { cp } from 'node:fs/promises';
import { join } from 'node:path';
import { SimulatedDevices } from '#stand-ins/devices/launch';
import { shellEnvironment } from '#stand-ins/settings';
import { StandIns } from '#stand-ins/stand-ins';
import { root } from '../../scripts/build/paths';
import { freePort } from '../../scripts/launch/free-port';
import { Session } from '../support/session';
import { Shell } from '../support/shell';
import type { KillMoment } from './tripwire';

const tripwire = `--import=${new URL('tripwire.ts', import.meta.url)}`;

/** One trial's own session, cloud and devices, made from copies of prepared folders. */
export class Stage {
  readonly shells: Shell[] = [];
  /** Whether the moment of a kill from outside has come. */
  isDue = false;

  private constructor(
    private readonly session: Session,
    readonly cloud: StandIns,
    readonly devices: SimulatedDevices,
  ) {}

  /** `folders` are laid over each other to give the user-data folder, in which the stand-ins keep their state too. */
  static async use<Result>(folders: string[], work: (stage: Stage) => Promise<Result>): Promise<Result> {
    const session = await Session.start();
    let stage: Stage | undefined;
    try {
      const home = join(session.home, 'tarvola');
      for (const folder of folders) await cp(folder, home, { recursive: true });
      const devices = new SimulatedDevices({ port: await freePort(), project: 'small' });
      stage = new Stage(session, await StandIns.start({ folder: join(home, 'stand-ins') }), devices);
      return await work(stage);
    } finally {
      for (const shell of stage?.shells ?? []) await shell.stop();
      await stage?.cloud.stop();
      await session.stop();
    }
  }

  get home(): string {
    return join(this.session.home, 'tarvola');
  }

  /** The shell is handed over at once, because it may be killed before it has a window. */
  async launch(moment?: KillMoment): Promise<{ shell: Shell; attach: () => Promise<void> }> {
    const port = await freePort();
    const { environment: devices } = this.devices;
    const environment = {
      ...shellEnvironment(this.cloud.url),
      ...devices,
      NODE_OPTIONS: `${devices['NODE_OPTIONS']} ${tripwire}`,
      // Hundreds of starts need not each compile the same scripts.
      NODE_COMPILE_CACHE: join(root, '.cache', 'compiled'),
      TARVOLA_DEBUG_PORT: `${port}`,
      TARVOLA_KILL_MOMENT: moment ? JSON.stringify(moment) : '',
    };
    const shell = new Shell(this.session, { environment });
    shell.process.on('message', (message) => {
      if (message !== 'due') return;
      this.isDue = true;
      const ends = {
        shell: () => shell.process.kill('SIGKILL'),
        browser: () => shell.killBrowser(),
        terminal: () => shell.hangUp(),
      };
      setTimeout(ends[moment?.victim ?? 'shell'], moment?.delayMs);
    });
    this.shells.push(shell);
    return { shell, attach: () => shell.attach(port) };
  }

  async start(): Promise<Shell> {
    const { shell, attach } = await this.launch();
    await attach();
    return shell;
  }
}
