// Runs the stand-ins until they are stopped, and prints their address:
//   tsx stand-ins/main.ts [--project demo|small|empty] [--folder <folder>] [--port <port>] [--no-record]
import { parseArgs } from 'node:util';
import { outliveOutput } from '#desktop/platform/app/output';
import { projectNames } from './demo/project/project-sizes';
import { StandIns } from './stand-ins';

outliveOutput();
const { values } = parseArgs({
  allowNegative: true,
  options: {
    project: { type: 'string', default: 'demo' },
    folder: { type: 'string' },
    port: { type: 'string', default: '0' },
    record: { type: 'boolean', default: true },
  },
});

const project = projectNames.find((name) => name === values.project);
if (!project) throw new Error(`The project is one of ${projectNames.join(', ')}.`);

const standIns = await StandIns.start({
  project,
  folder: values.folder,
  port: Number(values.port),
  recordRequests: values.record,
});

if (process.send) {
  // Whoever has started them may be gone before they are up, which only the first message shows.
  for (const event of ['disconnect', 'error']) process.on(event, () => process.exit());
  process.on('message', async (order) => {
    await (order === 'pause' ? standIns.pause() : standIns.resume());
    process.send?.(order);
  });
  process.send(standIns.url);
} else {
  console.log(standIns.url);
}
