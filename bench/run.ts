/*
 * Runs benchmark cases from the cases folder and prints a line for each result: name, measured
 * figure, floor, their ratio and peak megabytes. One name on the command line runs in this
 * process. With none or several, the script starts itself again per case, so that one case's
 * memory cannot raise another's peak.
 */
import { spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { basename } from 'node:path';
import { type BenchCase, peakMegabytes } from './harness';

async function runHere(file: string): Promise<void> {
  const { default: benchCase }: { default: BenchCase } = await import(`./cases/${file}.ts`);
  for (const { name = file, ours, floor, peakMegabytes: peak = peakMegabytes() } of [await benchCase()].flat()) {
    console.log(name, ours.toFixed(1), floor.toFixed(1), (ours / floor).toFixed(2), Math.round(peak));
  }
}

/**
 * A child ended by a signal has the status null, which counts as failed too.
 */
function runApart(file: string): boolean {
  return (
    spawnSync(process.execPath, [...process.execArgv, import.meta.filename, file], { stdio: 'inherit' }).status === 0
  );
}

const known = readdirSync(new URL('cases', import.meta.url))
  .filter((file) => file.endsWith('.ts'))
  .map((file) => basename(file, '.ts'));
const asked = process.argv.slice(2);
const unknown = asked.filter((name) => !known.includes(name));

if (unknown.length > 0) {
  console.error(`There is no case "${unknown[0]}". The cases are: ${known.join(', ')}.`);
  process.exitCode = 2;
} else if (asked.length === 1) {
  await runHere(asked[0]);
} else if ((asked.length > 0 ? asked : known).map(runApart).includes(false)) {
  // map has run every case before includes looks, so a failed case does not keep later ones from
  // running.
  process.exitCode = 1;
}
