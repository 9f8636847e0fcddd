import { join } from 'node:path';
import { folders } from '#desktop/platform/app/folders';
import { DEMO_EMAIL, DEMO_PASSWORD } from '#stand-ins/demo/accounts';
import { SimulatedDevices } from '#stand-ins/devices/launch';
import { CLIENT_ID, REALM } from '#stand-ins/identity/realm';
import { pageSettings, shellEnvironment } from '#stand-ins/settings';
import { StandInProcess } from '#stand-ins/stand-in-process';
import { buildSimulatedDevices } from '../build/devices';
import { demoFolder } from './demo-folder';
import { leaveDeviceAddress } from './device-address';
import { freePort } from './free-port';

/** How the shell and the browser build find their servers. */
export interface Servers {
  shellEnvironment: Record<string, string>;
  pageSettings: object;
  /** How to sign in, where that is known. */
  hint?: string;
}

const hasCloud = (environment: NodeJS.ProcessEnv) =>
  Boolean(environment['TARVOLA_API_URL'] || environment['TARVOLA_AUTH_URL']);

/** Where the shell keeps its data. */
export const dataFolder = (environment = process.env) => (hasCloud(environment) ? folders().data : demoFolder());

/** Starts the stand-ins, unless the environment names a real cloud. They end with this process. */
export async function provideServers(environment = process.env): Promise<Servers> {
  const given = JSON.parse(environment['TARVOLA_PAGE_SETTINGS'] || '{}');
  if (hasCloud(environment)) {
    const { TARVOLA_API_URL: backendHost, TARVOLA_AUTH_URL: keycloakUrl } = environment;
    const settings = { backendHost, keycloakUrl, keycloakRealm: REALM, keycloakClientId: CLIENT_ID };
    return { shellEnvironment: {}, pageSettings: { ...settings, ...given } };
  }

  const { url } = await StandInProcess.start({
    project: 'demo',
    folder: join(demoFolder(), 'stand-ins'),
    port: Number(environment['TARVOLA_STAND_IN_PORT'] || 0),
    recordRequests: false,
  });
  // Who names a host for the map provider's script wants to see that, and not the stand-in's tiles.
  const settings = { ...pageSettings(url), ...(given.mapScriptHost && { mapTilesUrl: '' }), ...given };
  return {
    shellEnvironment: {
      ...shellEnvironment(url),
      TARVOLA_HOME: demoFolder(),
      TARVOLA_PAGE_SETTINGS: JSON.stringify(settings),
    },
    pageSettings: settings,
    hint: `The stand-in cloud runs at ${url}. Sign in as ${DEMO_EMAIL} with the password ${DEMO_PASSWORD}`,
  };
}

/** The variables that give the shell simulated devices, unless it has a real cloud or a real driver module. */
export async function provideDevices(environment = process.env): Promise<Record<string, string>> {
  if (hasCloud(environment) || environment['TARVOLA_DRIVER_MODULE']) return {};
  await buildSimulatedDevices();
  const devices = new SimulatedDevices({ port: await freePort(), project: 'demo' });
  await leaveDeviceAddress(devices.url);
  console.log('To try a simulated device, run in a second terminal:  npm run plug  (or: npm run plug -- terminal)');
  console.log(`The simulated devices are steered at ${devices.url}/control/`);
  return devices.environment;
}
