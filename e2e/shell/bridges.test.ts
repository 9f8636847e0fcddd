import { expect } from '@playwright/test';
import { text } from 'node:stream/consumers';
import { test } from './trial/fixtures';

test('requests, failures and notifications cross the page bridge, also after a reload', async ({
  trial: { page, call },
}) => {
  await call('echo', 'app.saveFile');
  await call('refuseSync', 'already synchronizing');
  await page.reload();

  expect(await page.evaluate(() => _desktop.app.saveFile(Uint8Array.of(1, 2), undefined, 'é'))).toEqual([
    Uint8Array.of(1, 2),
    undefined,
    'é',
  ]);
  await expect(page.evaluate(() => _desktop.app.sync())).rejects.toThrow(
    "Error invoking remote method 'app.sync': already synchronizing",
  );
  await expect(page.evaluate(() => _desktop.app.cancelProgressWindow())).rejects.toThrow('No handler registered');

  await page.evaluate(() => {
    for (const listener of ['a', 'b']) _desktop.app.onLog((...args) => (document.title += ` ${listener}:${args}`));
  });
  await call('notify', 'app.onLog', 'hello', 'info');
  await expect(page).toHaveTitle('Trial a:hello,info b:hello,info');
});

test('the main window stays on its page, and a foreign page in it gets nothing', async ({
  trial,
  foreignSite,
  expectedErrors,
}) => {
  const { page, call } = trial;
  const requested: string[] = [];
  const site = await foreignSite((request, response) => {
    requested.push(request.url ?? '');
    response.end('foreign');
  });

  for (const target of [`${site}/signIn.html`, '/elsewhere?signIn']) {
    const refused = page.waitForEvent('requestfailed');
    await page.evaluate((address) => location.assign(address), target);
    await refused;
  }
  expect(await page.evaluate(() => location.href)).toBe('http://tarvola.localhost/');
  expect(requested).toEqual([]);

  expectedErrors.push(/tarvola\.localhost/);
  await call('loadIntoMainWindow', site);
  await page.waitForURL(site);
  const reach = await page.evaluate(async () => ({
    bridge: typeof _desktop,
    file: await fetch('http://tarvola.localhost/').then(
      () => 'read',
      () => 'refused',
    ),
    socket: await new Promise((resolve) => {
      const socket = new WebSocket('ws://tarvola.localhost/_channel');
      socket.onopen = () => resolve('open');
      socket.onerror = () => resolve('refused');
    }),
  }));
  expect(reach).toEqual({ bridge: 'undefined', file: 'refused', socket: 'refused' });
});

test('the fetch window alone may read a host that knows nothing of it', async ({
  trial,
  foreignSite,
  expectedErrors,
}) => {
  expectedErrors.push(/127\.0\.0\.1/);
  const site = await foreignSite(async (request, response) => {
    const { method, headers } = request;
    response.statusCode = request.url === '/conflict' || method === 'OPTIONS' ? 409 : 200;
    const seen = { method, token: headers.authorization, agent: headers['user-agent'], origin: headers.origin };
    response.end(JSON.stringify({ ...seen, body: await text(request) }));
  });
  const init = {
    method: 'PUT',
    headers: { Authorization: 'Bearer 1', 'Content-Type': 'application/json' },
    body: '{}',
  };
  const request = { url: site, init, responseType: 'json', errorText: true } as const;

  expect((await trial.call('fetch', request)).jsonBody).toEqual({
    method: 'PUT',
    token: 'Bearer 1',
    agent: 'Trial/1',
    body: '{}',
  });
  expect(await trial.call('fetch', { ...request, url: `${site}/conflict` })).toEqual({
    ok: false,
    status: 409,
    statusText: 'Conflict',
    textBody: expect.stringContaining('PUT'),
  });

  const files = ['one', 'two'].map((name) => ({
    filename: name,
    contentType: 'text/plain',
    content: btoa(`<${name}>`),
  }));
  const { bufferBody } = await trial.call('fetch', { ...request, files, responseType: 'stream', errorText: false });
  expect(new TextDecoder().decode(bufferBody)).toMatch(/files.+one.+<one>.+files.+two.+<two>/);

  await expect(trial.call('fetch', { ...request, url: 'http://127.0.0.1:1/' })).rejects.toThrow('Failed to fetch');
  await expect(trial.page.evaluate((address) => fetch(address), site)).rejects.toThrow('Failed to fetch');
});

test('the hidden Bluetooth page gets the device that the shell picks', async ({ trial: { shell, call } }) => {
  const address = '00:0A:00:00:30:39';
  const adapter = await (await shell.bluetoothBrowser()).newBrowserCDPSession();
  await adapter.send('BluetoothEmulation.enable', { state: 'powered-on', leSupported: true });
  await adapter.send('BluetoothEmulation.simulatePreconnectedPeripheral', {
    address,
    name: 'Collar',
    manufacturerData: [],
    knownServiceUuids: [],
  });
  const chosen = call('scanBluetooth');
  await expect.poll(() => Promise.race([chosen, call('bluetoothAddresses')])).toEqual([address]);
  await call('pickBluetooth', address);
  expect(await chosen).toBe('Collar');
});
