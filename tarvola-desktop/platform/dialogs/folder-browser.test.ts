/*
 * Runs the folder listing and the decisions of the dialog against a real temporary folder. It
 * holds a subfolder, two CSV files whose extensions differ in case, and a text file that the
 * filter hides. Each row of the table gives a kind of dialog, the confirmed names and the step
 * that must follow.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import type { DialogKind } from './dialog-request';
import { decide, listFolder } from './folder-browser';

const folder = mkdtempSync(join(tmpdir(), 'tarvola-dialog-'));
mkdirSync(join(folder, 'sub'));
for (const name of ['old.csv', 'UPPER.CSV', 'notes.txt']) writeFileSync(join(folder, name), '');
afterAll(() => rmSync(folder, { recursive: true }));

const request = (kind: DialogKind) => ({
  kind,
  folder,
  title: '',
  name: '',
  filter: { name: '', extensions: ['csv'] },
});
/**
 * An empty name joins to the folder itself, which is the result of confirming a folder dialog
 * without names.
 */
const done = (name: string) => ({ type: 'done', paths: [join(folder, name)] });

test('folders come first, and only the files that the filter offers', async () => {
  const { entries } = await listFolder(request('files'), folder);
  // "UPPER.CSV" shows that the filter ignores case, and its place after "old.csv" that the order
  // does too.
  expect(entries.map(({ name }) => name)).toEqual(['sub', 'old.csv', 'UPPER.CSV']);
});

test.each([
  { kind: 'save', names: ['new'], step: done('new.csv') },
  { kind: 'save', names: ['old'], step: { type: 'confirm-replace' } },
  { kind: 'save', names: ['old.csv'], mayReplace: true, step: done('old.csv') },
  { kind: 'save', names: ['sub'], step: { type: 'enter' } },
  { kind: 'save', names: ['missing/new.csv'], step: { type: 'problem' } },
  { kind: 'files', names: ['old.csv', 'missing.csv'], step: { type: 'problem' } },
  { kind: 'files', names: [], step: { type: 'problem' } },
  { kind: 'folder', names: [], step: done('') },
  { kind: 'folder', names: ['old.csv'], step: { type: 'problem' } },
] as const)('$kind with $names leads to $step.type', async ({ kind, names, step, ...rest }) => {
  // Only the presence of `mayReplace` in a row counts, not its value. Fields that a row leaves
  // out, such as the text of a problem, are not compared.
  expect(await decide(request(kind), folder, [...names], 'mayReplace' in rest)).toMatchObject(step);
});
