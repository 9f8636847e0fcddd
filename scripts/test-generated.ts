import { spawnSync } from 'node:child_process';
import { randomInt } from 'node:crypto';
import { globSync, readFileSync } from 'node:fs';

// Runs the tests of generated input with many cases and a fresh seed. Arguments name the files to run instead of all.

const environment = {
  TARVOLA_GENERATED_CASES: '10000',
  TARVOLA_GENERATED_SEED: String(randomInt(2 ** 31)),
  ...process.env,
};
const named = process.argv.slice(2);
const all = globSync('{common,tarvola,tarvola-desktop}/**/*.test.ts').filter((file) =>
  readFileSync(file, 'utf8').includes('testing/generated-cases'),
);

console.log(`To repeat this run, set TARVOLA_GENERATED_SEED=${environment.TARVOLA_GENERATED_SEED}`);
const vitest = ['node_modules/vitest/vitest.mjs', 'run', ...(named.length > 0 ? named : all)];
process.exitCode = spawnSync(process.execPath, vitest, { stdio: 'inherit', env: environment }).status ?? 1;
