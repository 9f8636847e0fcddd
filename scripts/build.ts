// Builds what is stale:  tsx scripts/build.ts [shell] [desktop] [browser]   (all of them when none is named)
import { buildShell } from './build/shell';
import { buildWeb } from './build/web';
import { runCommand } from './launch/run-command';

const builds = new Map([
  ['shell', buildShell],
  ['desktop', () => buildWeb('desktop')],
  ['browser', () => buildWeb('browser')],
]);

await runCommand(async () => {
  const named = process.argv.slice(2);
  for (const name of named.length > 0 ? named : builds.keys()) {
    const build = builds.get(name);
    if (!build) throw new Error(`There is no build "${name}"; choose from ${[...builds.keys()].join(', ')}.`);
    await build();
  }
});
