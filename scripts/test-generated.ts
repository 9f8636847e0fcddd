import { spawnSync } from 'node:child_process';
import { randomInt } from 'node:crypto';
import { globSync, readFileSync } from 'node:fs';

// Runs the tests of generated input with many cases and a fresh seed, and then a long history of two users in real windows.
// Arguments name the files to run instead of all.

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
const files = named.length > 0 ? named : [...all, 'e2e/histories.test.ts'];
const needsWindows = (file: string) => file.startsWith('e2e/');
const hasPassed = (command: string[], tests: string[]) =>
  tests.length === 0 ||
  spawnSync(process.execPath, [...command, ...tests], { stdio: 'inherit', env: environment }).status === 0;

const results = [
  hasPassed(
    ['node_modules/vitest/vitest.mjs', 'run'],
    files.filter((file) => !needsWindows(file)),
  ),
  hasPassed(['node_modules/@playwright/test/cli.js', 'test'], files.filter(needsWindows)),
];
process.exitCode = results.every(Boolean) ? 0 : 1;
