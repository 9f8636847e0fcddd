/*
 * Runs the simulation within the shell's own process: it creates the desk, installs the fake
 * hardware, plugs in the requested devices and listens for control requests on the loopback
 * interface. Control actions work on that same desk object, and a callback brings the browser's
 * Bluetooth adapter into line with it.
 */
import { createServer } from 'node:http';
import { join } from 'node:path';
import { getRequestListener } from '@hono/node-server';
import { Hono } from 'hono';
import { folders } from '#desktop/platform/app/folders';
import { answerFailure, controlApp } from '../control/control-app';
import type { BrowserAdapter } from './bluetooth/browser-adapter';
import { Desk } from './desk';
import { createDeviceControl } from './device-control';
import { installFakeHardware } from './hardware/install';
import type { SimulationSettings } from './launch';

/** Sets up the desk inside the shell's process, and serves `POST /control/<action>` for it. */
export function startSimulation({ port, project, plugged = [] }: SimulationSettings): void {
  const desk = new Desk({ project, folder: join(folders().data, 'stand-ins', 'devices') });
  installFakeHardware(desk);
  for (const name of plugged) desk.plug(name);

  // Holds the promise rather than the adapter, so that overlapping calls share one attachment.
  let adapter: Promise<BrowserAdapter> | undefined;
  const control = createDeviceControl(desk, async () => {
    // Nothing is loaded while the desk has never had an adapter. Once one is attached, an `absent`
    // adapter still leads to an update.
    if (!adapter && desk.adapter === 'absent') return;
    const { BrowserAdapter } = await import('./bluetooth/browser-adapter');
    adapter ??= BrowserAdapter.attach(desk, join(import.meta.dirname, 'injected.js'));
    await (await adapter).update();
  });

  const { fetch } = new Hono().route('/control', controlApp(control)).onError(answerFailure);
  // By default the listener replaces the global `Request` and `Response`, which the shell shares
  // here. `unref` keeps the server from holding the process open.
  createServer(getRequestListener(fetch, { overrideGlobalObjects: false }))
    // A second instance of the application finds the port taken, and is about to end anyway.
    .on('error', (error) => console.warn(`The simulated devices cannot be steered: ${error.message}`))
    .listen(port, '127.0.0.1')
    .unref();
}
