import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { buildChartLibrary3D } from './chart-library-3d';
import { angularCommand, root, webFolder, type WebConfiguration } from './paths';
import { preloadModules } from './preload-modules';
import { buildIfStale } from './staleness';

/** The builds that run at the same time share it. */
let chartLibrary3D: Promise<void> | undefined;

export function buildWeb(configuration: WebConfiguration): Promise<void> {
  return buildIfStale(webFolder(configuration), ['tarvola/**', 'angular.json', 'scripts/build/**'], async () => {
    console.log(`Building the pages (${configuration})…`);
    await (chartLibrary3D ??= buildChartLibrary3D());
    const angular = spawn(process.execPath, [angularCommand, 'build', `--configuration=${configuration}`], {
      cwd: root,
      // The table of sizes goes to the standard output; warnings and errors do not.
      stdio: ['ignore', 'ignore', 'inherit'],
    });
    const [exitCode] = await once(angular, 'exit');
    if (exitCode !== 0) throw new Error(`The pages (${configuration}) could not be built.`);
    await preloadModules(webFolder(configuration));
  });
}
