// Runs scripts of `package.json` at the same time, and shows what each has printed once it has ended. Like
// `setup.mjs` it may run on an old Node.js: a shell goes on with the one that it found before the packages were there.
//
//   node scripts/side-by-side.mjs <script>…
import { spawn } from 'node:child_process';

const failed = [];

function run(script) {
  const child = spawn(`npm run ${script}`, { shell: true, stdio: ['ignore', 'pipe', 'pipe'] });
  const printed = [];
  for (const stream of [child.stdout, child.stderr]) stream.on('data', (chunk) => printed.push(chunk));
  return new Promise((resolve) => {
    child.on('close', (exitCode) => {
      if (exitCode !== 0) failed.push(script);
      process.stdout.write(Buffer.concat(printed), resolve);
    });
  });
}

await Promise.all(process.argv.slice(2).map(run));
if (failed.length > 0) {
  console.error(`\nFailed: ${failed.join(', ')}`);
  process.exitCode = 1;
}
