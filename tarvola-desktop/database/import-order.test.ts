import { globSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';

/** Row classes and queries import each other; a base class that joins that circle breaks whoever enters it there. */
test('every module with a subclass or a base class can be the first to load', async () => {
  const files = globSync('entities/**/*.entity.ts', { cwd: import.meta.dirname })
    .map((file) => join(import.meta.dirname, file))
    .filter((file) => /abstract class|class \w+ extends/.test(readFileSync(file, 'utf8')));
  expect(files).not.toEqual([]);
  for (const file of files) {
    vi.resetModules();
    await expect(import(file), file).resolves.toBeDefined();
  }
});
