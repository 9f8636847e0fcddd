/*
 * Checks how many cloud requests really leave the application when answers are errors, get lost,
 * come late or never come. A request goes through trial.call into the trial shell and from there
 * to a RecordingServer on this machine or, in one test, to the test cloud. The server's respond
 * function decides the answer, and its requests list shows what arrived. A test has to point the
 * shell at its server with useCloud before it sends anything.
 */
import { answersWithoutSuccess } from '#desktop/sync/testing/answers-without-success';
import { answer, RecordingServer, type Responder } from '#desktop/sync/testing/recording-server';
import { expect } from '@playwright/test';
import { connect } from 'node:net';
import { setTimeout as delay } from 'node:timers/promises';
import { test as base } from './trial/fixtures';

const test = base.extend<{ server: RecordingServer; useCloud(abortTime?: number): Promise<string> }>({
  // oxlint-disable-next-line no-empty-pattern
  async server({}, use) {
    const server = new RecordingServer();
    await use(server);
    await server.stop();
  },
  async useCloud({ server, trial, expectedErrors }, use) {
    expectedErrors.push(/127\.0\.0\.1/);
    const address = await server.start();
    // The server is started once, and the test gets a function that it may call again, which
    // changes the abort time but keeps the address.
    await use(async (abortTime = 40_000) => {
      await trial.call('useCloud', address, abortTime);
      return address;
    });
  },
});

const account = { method: 'get', path: '/user/account' } as const;
const group = { method: 'add', path: '/user/animals/groups', body: {} } as const;
const longRead = { method: 'post', path: '/web/events', abort: false, isRead: true } as const;
/**
 * The response is left open, so the request can end only from the client's side.
 */
const silence: Responder = () => undefined;
/**
 * The request has arrived by the time the connection is closed, so the client cannot know whether
 * the server acted on it.
 */
const losesAnswer: Responder = (response) => response.destroy();

test('requests are repeated, given up and cancelled', async ({ trial: { call }, server, useCloud }) => {
  await useCloud();
  for (const { status, requests, text } of answersWithoutSuccess) {
    // Setting the length to zero empties the server's own array, so the count below covers this
    // status alone.
    server.requests.length = 0;
    server.respond = answer({ message: 'Sorry' }, status);
    await expect(call('request', account)).rejects.toThrow(text);
    expect(server.requests, `${status}`).toHaveLength(requests);
  }

  // The browser may keep the last answer, but must not give it to the next request.
  // More than the browser has connections to a host: what is left running would keep the next request from leaving.
  server.respond = (response, { url }) => url === account.path && response.end('[]');
  const reads = Array.from({ length: 8 }, () => call('request', longRead));
  // The outcomes are collected before the cancellation, so that no read is rejected while nobody
  // handles it.
  const outcomes = Promise.allSettled(reads);
  expect(await call('request', account)).toEqual([]);
  await call('cancelRequests');
  // A read that succeeded has no reason and gives false here, which fails the comparison.
  expect((await outcomes).map((outcome) => 'reason' in outcome && String(outcome.reason))).toEqual(
    Array(8).fill(expect.stringContaining('failed with error: cancel.')),
  );
  server.respond = answer([1]);
  // Cancelling must end just the requests that were running, so the same eight reads now succeed.
  expect(await Promise.all(reads.map(() => call('request', longRead)))).toEqual(Array(8).fill([1]));

  await useCloud(500);
  server.respond = silence;
  await expect(call('request', account)).rejects.toThrow('failed with error: abort.');
});

test('a write that creates something is never repeated by the browser itself', async ({
  trial: { call, page },
  server,
  useCloud,
}) => {
  const address = await useCloud();
  server.respond = (response) =>
    response.writeHead(200, { 'Set-Cookie': ['first=1; SameSite=None; Secure', 'second=2'] }).end('[]');
  // These requests leave used connections open in the browser. A browser may by itself resend a
  // request when such a connection breaks, and the counts below would show it.
  for (const request of [account, group, account, group]) await call('request', request);
  // The map's tiles may come from the same host.
  await page.evaluate((address) => fetch(address, { mode: 'no-cors', credentials: 'include' }), address);
  server.requests.length = 0;
  server.respond = losesAnswer;
  await expect(call('request', { ...group, retry: false })).rejects.toThrow('failed with error: reject.');
  // Without the service's own retries, a second arrival could come only from the browser.
  expect(server.requests).toHaveLength(1);
  await expect(call('request', group)).rejects.toThrow('failed with error: reject.');
  // The count goes on from the request before: with retries allowed, this one call arrives twice,
  // which makes three.
  expect(server.requests).toHaveLength(3);
  // One user's session cookie would go out with the next user's token.
  expect(server.requests[0].headers).not.toHaveProperty('cookie');
});

test('nor is it when connections open slowly', async ({ trial: { call }, cloud, expectedErrors }) => {
  expectedErrors.push(/127\.0\.0\.1/);
  await call('useCloud', cloud.url, 40_000);
  // A failure becomes its text, so the slow request may fail during the waits below without an
  // unhandled rejection.
  const create = () => call('request', { ...group, retry: false }).catch(String);
  await call('request', account).catch(String);
  await cloud.steer('addFault', { path: group.path, loseAnswer: true });
  await cloud.steer('addFault', { path: group.path, delayMs: 1000, times: 1 });

  cloud.freeze();
  // With the queue full, the request's connection opens only when its system tries again.
  const others = Array.from({ length: 1000 }, () =>
    connect(Number(new URL(cloud.url).port), '127.0.0.1').on('error', () => undefined),
  );
  // The connections need a moment to fill the queue before the request is made.
  await delay(200);
  const slow = create();
  await delay(1500);
  cloud.thaw();
  for (const other of others) other.destroy();
  expect(await slow).toContain('client');
  expect(await create()).toContain('reject');
  // Two creations were asked for, so two arrivals mean that neither was sent again.
  expect(await cloud.steer('requests', group.path)).toHaveLength(2);
});

test('the browser gets no more requests at once than it has connections', async ({
  trial: { call },
  server,
  useCloud,
}) => {
  await useCloud();
  let running = 0;
  let most = 0;
  server.respond = (response) => {
    // Each answer waits 200 ms so that requests overlap, and the highest number open at once is
    // kept. At six a time, 100 requests take 17 rounds, about 3.4 seconds.
    most = Math.max(most, ++running);
    setTimeout(() => {
      running--;
      response.end('1');
    }, 200);
  };
  const commands = Array.from({ length: 100 }, () => call('request', { ...group, retry: false }));
  expect(await Promise.all(commands)).toEqual(Array(100).fill(1));
  expect(server.requests).toHaveLength(100);
  // Six is the usual limit of Chromium for HTTP/1.1 connections to one host.
  expect(most).toBeLessThanOrEqual(6);
});

test('after a crash of the fetch page the next request makes it anew', async ({
  trial: { call },
  server,
  useCloud,
}) => {
  await useCloud();
  expect(await call('request', account)).toEqual([]);
  await call('crashFetchWindow');
  expect(await call('request', account)).toEqual([]);
  // One arrival for each call shows that the crash made the service neither lose nor repeat a
  // request.
  expect(server.requests).toHaveLength(2);
});
