// Builds what is stale and starts the application:  tsx scripts/start.ts [web | development]
import { spawn } from 'node:child_process';
import { outliveOutput } from '#desktop/platform/app/output';
import { showHolder } from '#desktop/platform/app/single-instance';
import { findBrowser } from '#desktop/platform/browser/find-browser';
import { buildChartLibrary3D } from './build/chart-library-3d';
import { angularCommand, root } from './build/paths';
import { buildShell } from './build/shell';
import { buildWeb } from './build/web';
import { freePort } from './launch/free-port';
import { runCommand } from './launch/run-command';
import { runShell } from './launch/run-shell';
import { dataFolder, provideDevices, provideServers } from './launch/servers';
import { serveWeb } from './launch/web-server';

const hasDisplay = process.platform !== 'linux' || Boolean(process.env['DISPLAY'] || process.env['WAYLAND_DISPLAY']);

/** Brings the servers up while the application is being built. */
async function prepare(...builds: Promise<unknown>[]) {
  const [servers] = await Promise.all([provideServers(), ...builds]);
  if (servers.hint) console.log(servers.hint);
  return servers;
}

async function startWeb(): Promise<void> {
  const { pageSettings } = await prepare(buildWeb('browser'));
  const { address } = await serveWeb(pageSettings);
  console.log(`Tarvola is served at ${address}`);
}

async function startDesktop(): Promise<void> {
  if (!hasDisplay) {
    console.log('There is no display to open a window on, so the application is served for a browser instead.');
    return startWeb();
  }
  // The application that is already running keeps its servers, and what it is built from.
  if (await showHolder(dataFolder())) return;
  findBrowser();
  const { shellEnvironment } = await prepare(buildShell(), buildWeb('desktop'));
  process.exit(await runShell('main.js', { ...shellEnvironment, ...(await provideDevices()) }));
}

/** The pages reload as their sources change; a change to the shell needs a new start. */
async function startDevelopment(): Promise<void> {
  findBrowser();
  const { shellEnvironment } = await prepare(buildShell());
  const port = await freePort();
  await buildChartLibrary3D();
  const server = spawn(process.execPath, [angularCommand, 'serve', '--host=127.0.0.1', `--port=${port}`], {
    cwd: root,
    stdio: ['ignore', 'inherit', 'inherit'],
  });
  process.on('exit', () => server.kill());
  const environment = { ...shellEnvironment, ...(await provideDevices()), TARVOLA_RENDERER_PORT: String(port) };
  process.exit(await runShell('main.development.js', environment));
}

outliveOutput();
await runCommand(() => {
  const [mode] = process.argv.slice(2);
  if (mode === 'web') return startWeb();
  return mode === 'development' ? startDevelopment() : startDesktop();
});
