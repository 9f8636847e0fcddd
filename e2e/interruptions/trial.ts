import { once } from 'node:events';
import type { Fault, RecordedRequest } from '#stand-ins/control/traffic';
import { hasEnded, waitFor } from '../support/processes';
import type { Prepared } from './prepare';
import { type Scenario, type ScenarioName, scenarios } from './scenarios';
import { Stage } from './stage';
import { checkDatabase } from './stored';
import type { KillMoment } from './tripwire';

/** With neither a kill nor a cut it is a rehearsal, which shows what moments the work has. */
export interface Trial {
  scenario: ScenarioName;
  kill?: KillMoment;
  cut?: Fault;
}

export interface Outcome {
  /** False when the work was over before the moment came; nothing was checked then. */
  isInside: boolean;
  /** Of the first shell. */
  lines: string[];
  requests: RecordedRequest[];
}

async function interrupt(stage: Stage, { work, marks }: Scenario, { kill, cut }: Trial) {
  if (cut) stage.cloud.control.addFault(cut);
  const { shell, attach } = await stage.launch(kill);
  const streams = [shell.process.stdout, shell.process.stderr];
  const allPrinted = Promise.all(streams.map((stream) => stream && once(stream, 'close')));
  const working = attach().then(() => work(stage, shell));
  // Whatever drives the shell fails with it, and may notice that before the process is reported gone.
  const failure = await Promise.race([working, allPrinted]).then(
    () => undefined,
    (error: unknown) => error,
  );
  const isLeftToEnd = kill?.victim !== undefined && stage.isDue;
  if (isLeftToEnd) await waitFor('the end of the shell', () => hasEnded(shell.process));
  await shell.stop();
  await allPrinted;
  const wasKilled = isLeftToEnd || shell.process.signalCode === 'SIGKILL';
  if (failure && !(kill && wasKilled)) throw failure;

  const requests = stage.cloud.control.requests();
  stage.cloud.control.clearFaults();
  const [hasBegun, isOver] = [marks[0], marks[marks.length - 1]].map((mark) => shell.output.includes(mark));
  const isInside = kill ? wasKilled && hasBegun && !isOver : !cut || requests.some(({ wasCut }) => wasCut);
  return { isInside, requests, lines: shell.output.split('\n') };
}

/** Interrupts the work, starts again and checks all. A failure carries what the shells printed as its cause. */
export function runTrial(prepared: Prepared, trial: Trial): Promise<Outcome> {
  const scenario: Scenario = scenarios[trial.scenario];
  const folders = [prepared.folder('standIns'), ...(scenario.database ? [prepared.folder(scenario.database)] : [])];
  return Stage.use(folders, async (stage) => {
    try {
      const interrupted = await interrupt(stage, scenario, trial);
      if (!interrupted.isInside) return interrupted;
      checkDatabase(stage.home);
      const shell = await stage.start();
      await scenario.recover(stage, shell, prepared);
      await shell.stop();
      checkDatabase(stage.home);
      return interrupted;
    } catch (error) {
      throw new Error(String(error), {
        cause: stage.shells.map(({ output }) => output).join('\n--- next start ---\n'),
      });
    }
  });
}
