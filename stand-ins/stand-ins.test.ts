import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import type { TokenDto } from '#common/records/account/auth';
import type { GroupDto } from '#common/records/items/item';
import { COLLEAGUE_EMAIL, DEMO_EMAIL } from './demo/accounts';
import { StandInProcess } from './stand-in-process';
import { CloudClient } from './testing/cloud-client';
import { useStandIns } from './testing/use-stand-ins';

/**
 * Awaited at the top level, so that the address and `control` exist before the tests are
 * registered.
 */
const cloud = await useStandIns();
const { control } = cloud;

test('a request needs a valid token, a known route and a right to the item', async () => {
  const demo = await CloudClient.signIn(cloud.url);
  const forged = await fetch(`${cloud.url}/user/account`, { headers: { Authorization: 'Bearer a.b.c' } });
  expect(forged.status).toBe(401);
  expect((await fetch(cloud.url, { method: 'HEAD' })).status).toBe(200);
  await expect(CloudClient.signIn(cloud.url, DEMO_EMAIL, 'wrong')).rejects.toThrow('401');
  await expect(demo.call('GET /user/unicorns')).rejects.toThrow('404');
  // The route exists but the collar is not open to this account, hence 403 and not 404. The next
  // request names the same collar in its body, where it must be refused too.
  await expect(demo.call('GET /web/devices/collars/41006')).rejects.toThrow('403');
  await expect(demo.call('POST /web/events/gps/get-data', { deviceIds: [41006] })).rejects.toThrow('403');
});

test('an expired access token is renewed with the refresh token, until that expires too', async () => {
  const demo = await CloudClient.signIn(cloud.url);
  // A login by hand, because the test needs the tokens themselves.
  const tokens = await demo.call<TokenDto>('POST /api/auth/login', { username: DEMO_EMAIL, password: 'demo' });
  const refresh = (refreshToken: string) => demo.call('POST /api/auth/refresh-token', { refreshToken });
  // An access token must not pass for a refresh token.
  await expect(refresh(tokens.access_token)).rejects.toThrow('401');
  // Without an argument this spares the refresh token, which still works below; `all` ends that as
  // well.
  control.expireTokens();
  await expect(demo.call('GET /user/account')).rejects.toThrow('expired');
  await expect(refresh(tokens.refresh_token)).resolves.toHaveProperty('access_token');
  control.expireTokens('all');
  await expect(refresh(tokens.refresh_token)).rejects.toThrow('401');
});

test('a new account can sign in, and its name is taken', async () => {
  const demo = await CloudClient.signIn(cloud.url);
  const registration = { email: 'new@example.org', password: 'secret', matchingPassword: 'secret' };
  await demo.call('POST /api/auth/registration', registration);
  // The capital letter shows that the case of an address does not matter at sign-in.
  const user = await CloudClient.signIn(cloud.url, 'New@example.org', 'secret');
  expect(await user.call('GET /web/devices/collars')).toEqual([]);
  // The conflict arrives as a 400 whose message speaks of 409. The expected text breaks off
  // because `toThrow` looks for a part of the message.
  await expect(demo.call('POST /api/auth/registration', registration)).rejects.toThrow(
    '400 {"message":"Request failed with status code 409',
  );
});

test('faults answer a status, cut or stall the matching requests, which are all recorded', async () => {
  const demo = await CloudClient.signIn(cloud.url);
  // Lets one matching request through, fails the next and is then used up. So the first GET gets
  // 200, the second 503, and the PUT, whose path matches too, succeeds.
  control.addFault({ path: '^/selection', after: 1, times: 1, status: 503, message: 'busy' });
  await demo.call('GET /selection');
  await expect(demo.call('GET /selection')).rejects.toThrow('503 {"message":"busy"}');
  await demo.call('PUT /selection/treeview/nodes', [41001]);
  expect(control.requests('selection')).toMatchObject([
    { status: 200 },
    { status: 503 },
    { method: 'PUT', body: '[41001]' },
  ]);

  control.addFault({ cut: true, times: 1 });
  await expect(demo.call('GET /user/account')).rejects.toThrow('fetch failed');

  // This fault has no limit, so the request hangs until `clearFaults`. It must not be awaited
  // before that.
  control.addFault({ stall: true });
  const stalled = demo.call('GET /user/api-keys');
  // The request is under way on its own, so the test polls until it is recorded. It has no status
  // until it is answered.
  await expect.poll(() => control.requests('api-keys')).toHaveLength(1);
  expect(control.requests('api-keys')[0].status).toBeUndefined();
  control.clearFaults();
  await expect(stalled).resolves.toHaveLength(1);
});

// `requestedShares` is a member and can be left out; `none` is a whole answer, which is null even
// where members are absent.
test.each([
  { form: 'null', requestedShares: null, none: null },
  { form: 'absent', requestedShares: undefined, none: null },
  { form: 'itself', requestedShares: [], none: [] },
] as const)('what is empty is written as $form', async ({ form, requestedShares, none }) => {
  control.writeEmptyMembersAs(form);
  const demo = await CloudClient.signIn(cloud.url);
  expect((await demo.call<GroupDto>('GET /user/collars/groups/211')).requestedShares).toEqual(requestedShares);
  expect(await demo.call('GET /user/drop-offs/shares/requests')).toEqual(none);
});

test('in a process of their own they can be steered and paused, and keep changes over a restart', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'tarvola-cloud-'));
  // Hooks run in reverse order, so the folder goes only after the processes that use it have been
  // stopped.
  onTestFinished(() => rm(folder, { recursive: true }));
  const first = await StandInProcess.start({ project: 'empty', folder });
  // Covers a test that fails early. After the `stop` below it does nothing, as a process that has
  // ended cannot be signalled.
  onTestFinished(() => first.stop());
  const [id] = await first.steer('seedCollars', { count: 2, positionsEach: 30, owner: COLLEAGUE_EMAIL });
  await first.steer('seedPositions', { collarId: id, count: 20 });
  const user = await CloudClient.signIn(first.url, COLLEAGUE_EMAIL);
  await first.pause();
  await expect(user.call('GET /user/account')).rejects.toThrow('fetch failed');
  await first.resume();
  await user.call(`PUT /web/devices/collars/${id}`, { id, name: 'Renamed' });
  await first.stop();

  // An existing state is not filled again from a project, so what the second process knows comes
  // from the folder. It may listen on another port, hence the new sign-in.
  const second = await StandInProcess.start({ project: 'empty', folder });
  onTestFinished(() => second.stop());
  const again = await CloudClient.signIn(second.url, COLLEAGUE_EMAIL);
  // The first collar has 30 + 20 = 50 positions. With the 30 of the second, the highest id is 80.
  expect(await again.call(`GET /web/devices/collars/${id}`)).toMatchObject({ name: 'Renamed', positionCount: 50 });
  expect(await again.call('GET /wildlife/current-max-id')).toBe(80);
});

test('the four base maps differ, and show land or sea at any zoom', async () => {
  const tile = async (path: string) => (await fetch(`${cloud.url}/maps/tiles/${path}`)).text();
  const types = ['satellite', 'hybrid', 'roadmap', 'terrain'];
  expect(new Set(await Promise.all(types.map((type) => tile(`${type}/0/0/0`)))).size).toBe(4);
  // Column 563318 of 2^20 lies near 13.4 degrees east, on land, so the path has outlines. The next
  // tile is in the Atlantic, and its path is empty.
  expect(await tile('roadmap/20/563318/360103')).toMatch(/id="countries" d="M/);
  expect(await tile('roadmap/8/106/96')).toContain('id="countries" d=""');
  // Zoom 2 has the columns 0 to 3, so 4 is just outside.
  expect(await tile('roadmap/2/4/0')).toContain('no such tile');
});
