/*
 * Skips a build while the hash of its inputs equals the stamp beside its output folder.
 */
import { createHash } from 'node:crypto';
import { existsSync, globSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './paths';

const commonInputs = ['common/**', 'package.json', 'package-lock.json', 'tsconfig*.json'];

function fingerprint(patterns: string[]): string {
  const hash = createHash('sha256');
  const files = globSync([...commonInputs, ...patterns], { cwd: root, exclude: ['**/*.test.ts', '**/testing/**'] });
  // Sorted, because the digest depends on the order of the files.
  for (const file of files.sort()) {
    // The path is hashed too, so a rename counts as a change.
    if (statSync(join(root, file)).isFile()) hash.update(file).update(readFileSync(join(root, file)));
  }
  return hash.digest('hex');
}

/** Runs `build` unless `folder` was built from exactly these inputs. */
export async function buildIfStale(folder: string, inputs: string[], build: () => Promise<void>): Promise<void> {
  const stamp = `${folder}.stamp`;
  const current = fingerprint(inputs);
  if (existsSync(folder) && existsSync(stamp) && readFileSync(stamp, 'utf8') === current) return;
  // Removed before the build and written only after it, so a failed build runs again next time.
  rmSync(stamp, { force: true });
  await build();
  writeFileSync(stamp, current);
}
