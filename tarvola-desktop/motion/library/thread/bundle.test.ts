/*
 * Bundles the endpoint and the worker script with esbuild and runs them in a separate Node
 * process. This covers what tests on the sources cannot: that a worker is found next to the
 * bundled code, and that idle workers do not keep the process alive.
 */
import { build } from 'esbuild';
import { execFile } from 'node:child_process';
import { dirname, join } from 'node:path';
import { promisify } from 'node:util';
import { expect, test } from 'vitest';
import { nodeScripts } from '../../../../scripts/build/entries';
import { useMotionFiles } from '../testing/use-motion-files';
import { writeFile } from 'node:fs/promises';

const write = useMotionFiles();

test('workers start from the bundle and let the process end', async () => {
  const { bin } = await write({ runs: [{ sectors: 2000 }] });
  const outdir = dirname(bin.filePath);
  await build({
    absWorkingDir: join(import.meta.dirname, '../../..'),
    entryPoints: {
      thread: nodeScripts.thread,
      motion: 'motion/library/motion.endpoint.ts',
    },
    outdir,
    bundle: true,
    platform: 'node',
    format: 'esm',
  });
  const main = join(outdir, 'main.mjs');
  // Makes Node load the bundled `.js` files as ES modules.
  await writeFile(join(outdir, 'package.json'), '{ "type": "module" }');
  await writeFile(
    main,
    `import { MotionEndpoint } from './motion.js';
     const sessions = await MotionEndpoint.session(${JSON.stringify(bin)}, 0, 6);
     console.log(JSON.stringify(sessions));`,
  );
  // A process that does not end by itself is killed after 50 seconds, which rejects the promise
  // and fails the test.
  const { stdout } = await promisify(execFile)(process.execPath, [main], { timeout: 50_000 });
  expect(JSON.parse(stdout)).toMatchObject([{ startSector: 0, endSector: 1999 }]);
});
