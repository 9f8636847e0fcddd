import { build, type BuildOptions, type Plugin } from 'esbuild';
import { cp, readdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { bridgeScripts, copiedFiles, nodeScripts, pageFolders } from './entries';
import { root, shellFolder } from './paths';
import { buildIfStale } from './staleness';

const sources = join(root, 'tarvola-desktop');
const pageSuffix = '.page.ts';

const common: BuildOptions = { absWorkingDir: sources, outdir: shellFolder, bundle: true, logLevel: 'warning' };

const forPages: BuildOptions = {
  ...common,
  platform: 'browser',
  target: 'chrome130',
  // The usual build compiles code at run time, which the pages' content security policy forbids.
  alias: { msgpackr: 'msgpackr/index-no-eval' },
};

/** These consist of hundreds of small files, and finding and reading them one by one would hold up every start. */
const bundledPackages = ['kysely', 'libphonenumber-js/max', 'puppeteer-core', '@puppeteer/browsers'];

const otherPackagesStayOutside: Plugin = {
  name: 'other-packages-stay-outside',
  setup(bundler) {
    bundler.onResolve({ filter: /^[@\w]/ }, ({ path, kind }) =>
      kind === 'entry-point' || bundledPackages.includes(path) ? undefined : { external: true },
    );
  },
};

/** Bundles scripts for Node.js into the program folder. */
export async function buildNodeScripts(entryPoints: Record<string, string>): Promise<void> {
  await build({
    ...common,
    entryPoints,
    platform: 'node',
    format: 'esm',
    splitting: true,
    target: 'node24',
    plugins: [otherPackagesStayOutside],
    sourcemap: true,
    // Node.js reads the whole map at the start, and stack traces need only its positions.
    sourcesContent: false,
    // Channel keys and log tags are derived from class names.
    keepNames: true,
  });
}

async function buildPages([target, source]: [string, string]): Promise<void> {
  const folder = join(sources, source);
  await cp(folder, join(shellFolder, target), { recursive: true, filter: (file) => !file.endsWith('.ts') });
  const entryPoints = (await readdir(folder))
    .filter((file) => file.endsWith(pageSuffix))
    .map((file) => ({ in: join(folder, file), out: join(target, file.slice(0, -pageSuffix.length)) }));
  await build({ ...forPages, entryPoints, format: 'esm' });
}

export function buildShell(): Promise<void> {
  return buildIfStale(shellFolder, ['tarvola-desktop/**', 'scripts/build/**'], async () => {
    await rm(shellFolder, { recursive: true, force: true });
    await Promise.all([
      buildNodeScripts(nodeScripts),
      build({ ...forPages, entryPoints: bridgeScripts, format: 'iife' }),
      ...Object.entries(pageFolders).map(buildPages),
    ]);
    for (const [target, source] of Object.entries(copiedFiles))
      await cp(join(sources, source), join(shellFolder, target));
  });
}
