// Kills the shell or its browser, closes its terminal, and cuts its connection to the cloud, at seeded random moments:
// `--kills 50 --browsers 25 --terminals 25 --cuts 50 --seed 1`.
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { workOff } from '#desktop/sync/events/work-off';
import { Random } from '#stand-ins/demo/random';
import { root } from '../../scripts/build/paths';
import globalSetup from '../support/global-setup';
import { prepare } from './prepare';
import { type ScenarioName, scenarios } from './scenarios';
import { type Outcome, runTrial, type Trial } from './trial';
import type { KillMoment } from './tripwire';

const AT_ONCE = 2;
/**
 * How many moments one trial may draw before it counts as failed.
 */
const MOST_DRAWS = 5;
const LONGEST_DELAY_MS = 30;
const logFolder = join(root, 'test-results', 'interruptions');

const { values } = parseArgs({
  options: {
    kills: { type: 'string', default: '50' },
    browsers: { type: 'string', default: '25' },
    terminals: { type: 'string', default: '25' },
    cuts: { type: 'string', default: '50' },
    /** Skips the trials with lower numbers. */
    first: { type: 'string', default: '1' },
    seed: { type: 'string', default: '1' },
  },
});

const pick = <Item>(random: Random, items: Item[]) => items[random.whole(0, items.length - 1)];

function drawKill(scenario: ScenarioName, { lines }: Outcome, random: Random): Trial {
  const { marks } = scenarios[scenario];
  // The last mark can only end a stretch, so three marks give stretch 0 or 1.
  const stretch = random.whole(0, marks.length - 2);
  const [first, end] = marks.slice(stretch).map((mark) => lines.findIndex((line) => line.includes(mark)));
  // Half of the draws strike at once, the others after 1 to 30 ms.
  const delayMs = pick(random, [0, random.whole(1, LONGEST_DELAY_MS)]);
  return { scenario, kill: { from: marks[stretch], count: random.whole(1, end - first), delayMs } };
}

/**
 * Draws the same moment as `drawKill` would, but aims it at another victim.
 */
const drawEndOf = (victim: KillMoment['victim']) => (scenario: ScenarioName, rehearsal: Outcome, random: Random) => {
  const { kill, ...trial } = drawKill(scenario, rehearsal, random);
  return { ...trial, kill: kill && { ...kill, victim } };
};

function drawCut(scenario: ScenarioName, { requests }: Outcome, random: Random): Trial {
  // First a kind of request is drawn and then one of its occurrences, so that frequent kinds don't
  // crowd out rare ones. The undisturbed run must hold at least one request of each kind.
  const kind = pick(random, scenarios[scenario].requests);
  const candidates = requests.filter(({ method, path }) => kind.test(`${method} ${path}`));
  const chosen = pick(random, candidates);
  const { method, path } = chosen;
  // Counts the equal requests before the chosen one: for the third GET of the same path it is 2,
  // so that the cut passes over the first two.
  const after = candidates.filter((other) => other.method === method && other.path === path).indexOf(chosen);
  const how = random.next() < 0.6 ? { loseAnswer: true } : { cut: true };
  // The path is escaped and anchored, so that its question mark and dots match only themselves and
  // longer paths don't match.
  const pattern = `^${path.replaceAll(/[.?+*()[\]]/g, '\\$&')}$`;
  // After a single cut the browser sends the request again by itself; only an outage is sure to reach the shell.
  return { scenario, cut: { method, path: pattern, after, times: 1, ...how, outage: random.next() < 0.75 } };
}

const killed: ScenarioName[] = ['first synchronisation', 'queue replay', 'migration', 'device download'];
/** Migrations need neither the cloud nor the browser, whose end only comes after them. */
const online = killed.filter((name) => scenarios[name].requests.length > 0);
/**
 * The seed offsets lie 25,000 apart and those of the next `--seed` begin 100,000 higher, so the
 * kinds share no random sequence while each count stays below 25,000. Trial numbers start at 1 for
 * each kind, and the scenarios take turns.
 */
const plan = [
  { kind: 'kill', count: Number(values.kills), names: killed, draw: drawKill, seeds: 0 },
  { kind: 'browser', count: Number(values.browsers), names: online, draw: drawEndOf('browser'), seeds: 75_000 },
  { kind: 'terminal', count: Number(values.terminals), names: killed, draw: drawEndOf('terminal'), seeds: 25_000 },
  { kind: 'cut', count: Number(values.cuts), names: online, draw: drawCut, seeds: 50_000 },
].flatMap(({ count, names, ...way }) =>
  Array.from({ length: count }, (_, index) => ({ ...way, number: index + 1, scenario: names[index % names.length] })),
);

const tally = new Map<string, number>();
const note = (what: string) => tally.set(what, (tally.get(what) ?? 0) + 1);

function reportFailure(name: string, error: unknown): void {
  // Sets the exit code without stopping, so that the remaining trials still run.
  process.exitCode = 1;
  const file = join(logFolder, `${name}.log`);
  mkdirSync(logFolder, { recursive: true });
  writeFileSync(file, String(error instanceof Error ? error.cause : error));
  console.log(`${name} FAILED (${file}): ${error}`);
}

await globalSetup();
const prepared = await prepare();
try {
  const rehearsals = new Map<ScenarioName, Outcome>();
  // One undisturbed run of each scenario supplies the log lines and requests from which the
  // moments are drawn. If it fails, that is reported and the scenario's trials are counted as not
  // tried.
  await workOff(killed, AT_ONCE, (scenario) =>
    runTrial(prepared, { scenario }).then(
      (outcome) => void rehearsals.set(scenario, outcome),
      (error: unknown) => reportFailure(`undisturbed ${scenario}`, error),
    ),
  );

  // Sorting by number mixes the kinds, which the plan lists one after the other. With `--first 30`
  // and 50 kills, kills 30 to 50 remain, and they keep their seeds.
  const inTurns = plan
    .filter(({ number }) => number >= Number(values.first))
    .toSorted((one, other) => other.number - one.number);
  await workOff(inTurns, AT_ONCE, async ({ kind, number, scenario, draw, seeds }) => {
    const rehearsal = rehearsals.get(scenario);
    if (!rehearsal) return void note(`${kind}, ${scenario}: not tried`);
    // Depends only on the seed, kind and number: cut 3 of seed 1 gets 150,003, whatever ran before
    // it.
    const random = new Random(Number(values.seed) * 100_000 + seeds + number);
    try {
      for (let draws = 0; draws < MOST_DRAWS; draws++) {
        const trial = draw(scenario, rehearsal, random);
        console.log(`${kind} ${number}: ${JSON.stringify(trial)}`);
        const { isInside, lines } = await runTrial(prepared, trial);
        // The work ended before the moment came, so the trial proves nothing. The next draw
        // continues the same random sequence.
        if (!isInside) {
          note('drawn again, because the work was over first');
          continue;
        }
        note(`${kind}, ${scenario}: passed`);
        if (trial.cut?.loseAnswer) note('passed with an answer lost after the cloud had acted');
        return console.log(`${kind} ${number} passed${trial.kill ? `, last line "${lines.at(-2)}"` : ''}`);
      }
      // Reached after five draws that all came too late; it counts as a failure, so that a
      // scenario can't pass untested.
      throw new Error('No moment fell inside the work.');
    } catch (error) {
      note(`${kind}, ${scenario}: FAILED`);
      reportFailure(`${kind} ${number}`, error);
    }
  });
} finally {
  await prepared.remove();
}
for (const what of [...tally.keys()].toSorted()) console.log(`${String(tally.get(what)).padStart(4)}  ${what}`);
