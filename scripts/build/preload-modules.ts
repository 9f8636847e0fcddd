import type { Metafile } from 'esbuild';
import { readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';

/** What every start needs: the application and the page that it opens with. */
const firstNeeded = ['tarvola/shell/main.ts', 'tarvola/settings/dashboard/dashboard-page/dashboard-page.component.ts'];

/** The scripts that hold these sources, with all that they import. */
function scriptsOf(sources: string[], { outputs }: Metafile): Set<string> {
  const found = new Set<string>();
  const add = (script: string) => {
    if (found.has(script)) return;
    found.add(script);
    for (const { path, kind } of outputs[script].imports) if (kind === 'import-statement') add(path);
  };
  for (const source of sources) {
    const script = Object.keys(outputs).find((name) => outputs[name].entryPoint === source);
    if (!script) throw new Error(`The pages hold no script for ${source}.`);
    add(script);
  }
  return found;
}

/** Has the browser fetch the scripts of the first page together, instead of each where the one before imports it. */
export async function preloadModules(folder: string): Promise<void> {
  const [page, statistics] = ['index.html', 'browser-stats.json'].map((name) => join(folder, name));
  const scripts = scriptsOf(firstNeeded, JSON.parse(await readFile(statistics, 'utf8')));
  const links = [...scripts].map((script) => `<link rel="modulepreload" href="${script}">`).join('');
  await writeFile(page, (await readFile(page, 'utf8')).replace('</head>', `${links}</head>`));
  await rm(statistics);
}
