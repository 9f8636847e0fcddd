// Builds what is stale:  tsx scripts/build.ts [shell] [desktop] [browser] [phone]   (all of them when none is named)
import { buildShell } from './build/shell';
import { buildWeb } from './build/web';
import { runCommand } from './launch/run-command';

const builds = new Map([
  ['shell', buildShell],
  ['desktop', () => buildWeb('desktop')],
  ['browser', () => buildWeb('browser')],
  ['phone', () => buildWeb('phone')],
]);

await runCommand(async () => {
  const named = process.argv.slice(2);
  const unknown = named.find((name) => !builds.has(name));
  if (unknown) throw new Error(`There is no build "${unknown}"; choose from ${[...builds.keys()].join(', ')}.`);
  await Promise.all([...builds].map(([name, build]) => (named.length === 0 || named.includes(name)) && build()));
});
