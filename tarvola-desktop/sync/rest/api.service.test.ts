/*
 * Drives the API clients against a recording HTTP server and checks what arrives there, what the
 * caller gets and what is logged. The first group runs once for each of the two roads, the direct
 * client and the fetch window, since both must behave alike. The tests after it cover time limits,
 * cancelling, going offline, logging and the proxy. They share the server and the test home, whose
 * settings a test changes before it sends.
 */
import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { fetchEndpoint } from '#desktop/shell/bridges/fetch-endpoint';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { useTestHome } from '#desktop/support/testing/use-test-home';
import { EventApi } from '../clients/event.api';
import { MiscApi } from '../clients/misc.api';
import { ParameterApi } from '../clients/parameter.api';
import { UserApi } from '../clients/user.api';
import { answersWithoutSuccess } from '../testing/answers-without-success';
import { answer, type Responder } from '../testing/recording-server';
import { useRecordingCloud } from '../testing/use-recording-cloud';
import { ApiService } from './api.service';

const home = useTestHome();
const cloud = useRecordingCloud(home);

/**
 * Compared as a whole with `toBe`, so the blanks left where an answer has no status or message
 * count too.
 */
const failed = (rest: string) => `api get to /user/account failed with error: ${rest}`;
const arrived = (count: number) => expect.poll(() => cloud.api.requests).toHaveLength(count);
const silence: Responder = () => undefined;
/**
 * The head and one byte arrive but the answer never ends, so a good status alone must not count as
 * success.
 */
const stalledBody: Responder = (response) => response.writeHead(200).write('[');

/** From here on a time limit is reached only when the test moves the clock. */
function stopClock(): void {
  // `setInterval` stays real, because the slow body below is paced by it while the time limits
  // stand still.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
}

describe.each(['direct client', 'fetch window'])('through the %s', (road) => {
  beforeEach(() => {
    home.config.api.useNodeFetch = road === 'direct client';
    // The window's own script, run in this process.
    home.provider.fetchWindow = { ...fetchEndpoint, setUserAgent: () => undefined };
  });

  test.each(answersWithoutSuccess)(
    'a $status answer is sent $requests time(s) and leaves the shell online',
    async ({ status, requests, text }) => {
      cloud.api.respond = answer({ message: 'Sorry' }, status);
      // `CatchUtil.offline()` must pass these failures on without going offline: a cloud that
      // answers, even with an error, is within reach.
      await expect(UserApi.get().catch(CatchUtil.offline())).rejects.toBe(failed(`${text} Message: Sorry.`));
      expect(cloud.api.requests).toHaveLength(requests);
      expect(Lib.offline).toBe(false);
    },
  );

  test('a refused connection is tried twice and takes the shell offline, where it is tried once', async () => {
    await cloud.api.stop();
    await expect(UserApi.get()).rejects.toBe(failed('reject.  '));
    // One entry for each attempt of the first call, which had no offline handler.
    expect(home.log('request').match(/Reject error/g)).toHaveLength(2);
    await UserApi.get().catch(CatchUtil.offline());
    await expect(UserApi.get()).rejects.toBe(failed('offline cancel.  '));
    // The first two calls each repeat once, which makes two entries. The third finds the shell
    // offline, so its failure no longer counts as passing and adds none.
    expect(home.log().match(/Api\.retry/g)).toHaveLength(2);
  });

  test.each([
    { name: 'never comes', respond: silence },
    { name: 'stalls in its body', respond: stalledBody },
  ])('an answer that $name is given up, and cancelled where there is no time limit', async ({ respond }) => {
    home.config.api.abortTime = 50;
    cloud.api.respond = respond;
    // Started before the other request and awaited after it, to show that this read outlives a
    // time limit that ends its neighbour. Building the expectation at once also keeps the
    // rejection handled in the meantime.
    const read = expect(EventApi.getByCollar('Position', {})).rejects.toMatch(
      /get-data failed with error: cancel\. {2}$/,
    );
    await expect(UserApi.get()).rejects.toBe(failed('abort.  '));
    expect(home.log()).toContain('Api.retry');

    ApiService.cancel();
    await read;
    // A transfer stopped by its own time limit or by cancelling has lost its race, and that is not
    // reported as a broken connection.
    expect(home.log('request')).not.toContain('Reject error');
    // The same read succeeds now, since a cancel does not linger for later requests.
    cloud.api.respond = answer([1]);
    expect(await EventApi.getByCollar('Position', {})).toEqual([1]);
  });

  test('many requests wait in the shell, where their time limits have not begun', async () => {
    stopClock();
    cloud.api.respond = (response) => {
      // A hundred answers move the clock by five time limits in all. Were the limit counted from
      // the call instead of from the start of the transfer, requests late in the queue would fail.
      // Without a retry such a failure could not be hidden.
      vi.advanceTimersByTime(home.config.api.abortTime / 20);
      response.end('1');
    };
    const requests = Array.from({ length: 100 }, () => ApiService.do({ method: 'add', path: '/', retry: false }));
    expect(await Promise.all(requests)).toEqual(Array(100).fill(1));
  });

  test('an empty answer fails only where a body is required', async () => {
    cloud.api.respond = answer('');
    // Parsing the empty text fails in both calls. "undefined" turns that into a missing value,
    // while the default "json" raises it despite the status 200.
    expect(await ApiService.do({ method: 'get', path: '/', responseType: 'undefined' })).toBeUndefined();
    await expect(UserApi.get()).rejects.toBe(failed('invalid json. Status: 200 OK. '));
  });

  test('attachments and firmware images keep their bytes', async () => {
    const bytes = randomBytes(200_000);
    cloud.api.respond = answer(bytes);
    expect((await ParameterApi.getFirmwareBinary('1')).equals(bytes)).toBe(true);

    // A view that starts 10 bytes into its buffer. Sending the underlying buffer instead of the
    // view would deliver 200,000 bytes where 199,990 are expected.
    const content = new Uint8Array(bytes).subarray(10);
    await MiscApi.reportIssue('subject', 'text', [{ filename: 'bär.png', content, contentType: 'image/png' }]);
    const [download, { headers, body }] = cloud.api.requests;
    // `Response` takes the multipart form apart again, using the boundary in the content type that
    // was received.
    const form = new Response(new Uint8Array(body), { headers: { 'content-type': headers['content-type'] ?? '' } });
    const [file] = (await form.formData()).getAll('files') as File[];
    expect([file.name, file.type]).toEqual(['bär.png', 'image/png']);
    expect(Buffer.from(await file.arrayBuffer()).equals(content)).toBe(true);
    expect(download.headers).toMatchObject({
      'content-type': 'application/octet-stream',
      'use-new-user-role-strings': 'true',
      'user-agent': expect.stringMatching(/^Tarvola Desktop\/2\.368\.8 \(\w+\)$/),
    });
  });
});

test('a slow body that keeps arriving is read to its end', async () => {
  stopClock();
  cloud.api.respond = (response) => {
    let left = 30;
    const timer = setInterval(() => {
      response.write('x');
      // Thirty pieces at a tenth of the limit add up to three limits. The read survives because
      // each piece starts the limit anew.
      vi.advanceTimersByTime(home.config.api.abortTime / 10);
      if (--left > 0) return;
      clearInterval(timer);
      response.end();
    }, 10);
  };
  expect(await ParameterApi.getParameterVersion()).toBe('x'.repeat(30));
});

test('there is no second attempt once the shell has gone offline during the pause', async () => {
  home.config.api.retryTime = 100;
  cloud.api.respond = answer('', 500);
  // The failure is logged after its kind is settled and before the pause. Going offline at that
  // moment therefore leaves the text at "server", yet is noticed when the pause ends.
  vi.mocked(console.log).mockImplementation(() => queueMicrotask(() => (Lib.offline = true)));
  await expect(UserApi.get()).rejects.toContain('error: server');
  expect(cloud.api.requests).toHaveLength(1);
});

test('a request that is cancelled while the window loads is never sent', async () => {
  const loading = Promise.withResolvers<undefined>();
  const load = vi.spyOn(home.provider, 'loadFetchWindow').mockReturnValue(loading.promise);
  const request = UserApi.updateSelectedTab('cancelled');
  // Cancelling has to wait until the request hangs in the loading of the window, the step under
  // test.
  await expect.poll(() => load).toHaveBeenCalled();
  ApiService.cancel();
  await expect(request).rejects.toContain('error: cancel');
  // The transfer resumes here and must notice that its signal has been aborted. The request sent
  // next is then the only one to arrive.
  loading.resolve(undefined);
  await UserApi.get();
  expect(cloud.api.requests.map(({ url }) => url)).toEqual(['/user/account']);
});

test('the direct client steps in when the window cannot be loaded', async () => {
  // The failed load is logged and yields no window, which selects the direct client.
  vi.spyOn(home.provider, 'loadFetchWindow').mockRejectedValue(new Error('no display'));
  expect(await UserApi.get()).toEqual([]);
});

test('a request that may not be cancelled goes on', async () => {
  const cancelled = Promise.withResolvers<void>();
  cloud.api.respond = (response) => cancelled.promise.then(() => response.end('1'));
  const request = ApiService.do({ method: 'get', path: '/', cancel: false });
  // The request must be running when the cancel fires, and its answer is held back until after
  // that, so it cannot simply have finished first.
  await arrived(1);
  ApiService.cancel();
  cancelled.resolve();
  expect(await request).toBe(1);
});

test('the request log shortens long bodies and leaves out hidden failures', async () => {
  cloud.api.respond = answer('', 400);
  await ApiService.do({ method: 'add', path: '/hidden', hideError: true }).catch(CatchUtil.ignore());
  await ApiService.do({ method: 'add', path: '/long', body: ['x'.repeat(600)] }).catch(CatchUtil.ignore());
  // The log keeps 500 characters of the JSON: `["` takes two, which leaves 498 of the 600 x. The
  // anchors prove that the hidden failure left no entry.
  expect(home.log('request')).toMatch(/^\n\S+api add to \/long failed .* body: \["x{498}\.\.\.$/);
});

test('with a proxy, HTTPS goes through a tunnel', async () => {
  const tunnels: [target: string | undefined, firstByte: number][] = [];
  const proxy = createServer().on('connect', async (request, socket) => {
    socket.write('HTTP/1.1 200 OK\r\n\r\n');
    const [bytes] = await once(socket, 'data');
    // The first byte sent through the tunnel tells whether the client begins TLS with the cloud
    // itself. Closing the socket then makes the request fail, as expected below.
    tunnels.push([request.url, bytes[0]]);
    socket.destroy();
  });
  onTestFinished(() => void proxy.close());
  // Port 0 lets the system choose a free port, which is known once the server listens.
  await once(proxy.listen(0, '127.0.0.1'), 'listening');

  const { port } = proxy.address() as AddressInfo;
  ApiService.set({ ...home.config.api, homePath: 'https://cloud.example' }, '1', { host: '127.0.0.1', port });
  await expect(ApiService.do({ method: 'get', path: '/', retry: false })).rejects.toContain('reject');
  const tlsHandshake = 0x16;
  expect(tunnels).toEqual([['cloud.example:443', tlsHandshake]]);
});
