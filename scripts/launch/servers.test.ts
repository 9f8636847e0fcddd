/*
 * Checks what `provideServers` answers for the demo, for the demo with a map script host, and for
 * a real cloud.
 */
import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { useTestHome } from '#desktop/support/testing/use-test-home';
import { provideServers } from './servers';

const home = useTestHome();
afterEach(() => void vi.unstubAllEnvs());

test('the demo keeps its data apart from that of a real cloud, and takes the given page settings', async () => {
  // The demo folder is derived from this home, so the test leaves the user's own data alone.
  vi.stubEnv('TARVOLA_HOME', home.folder);
  const given = { mapTilesUrl: 'https://tiles.example/{z}/{x}/{y}' };
  const environment = { TARVOLA_PAGE_SETTINGS: JSON.stringify(given) };
  const demo = await provideServers(environment);
  expect(demo.shellEnvironment['TARVOLA_HOME']).toBe(join(home.folder, 'demo'));
  expect(demo.pageSettings).toMatchObject({ ...given, backendHost: demo.shellEnvironment['TARVOLA_API_URL'] });
  expect(JSON.parse(demo.shellEnvironment['TARVOLA_PAGE_SETTINGS'] ?? '')).toEqual(demo.pageSettings);

  const scripted = await provideServers({ TARVOLA_PAGE_SETTINGS: '{"mapScriptHost":"https://maps.example"}' });
  expect(scripted.pageSettings).toMatchObject({ mapScriptHost: 'https://maps.example', mapTilesUrl: '' });

  const real = await provideServers({ ...environment, TARVOLA_API_URL: 'https://api.example' });
  // The whole object is compared, so a sign-in hint here would fail the test.
  expect(real).toEqual({ shellEnvironment: {}, pageSettings: expect.objectContaining(given) });
});
