/*
 * Covers how HandleHelp registers handlers, picks their targets, treats results and applies the
 * online-only rule. Handlers are registered on a fresh router and called through its dispatch, so
 * that the checks and logging around them run too. The rules on types are asserted with
 * expectTypeOf, which takes effect when the types are checked and not when the tests run.
 */
import { beforeEach, expect, expectTypeOf, test, vi } from 'vitest';
import type { ChannelHandler } from '#common/channel/api';
import { RequestRouter } from '#desktop/platform/channel/request-router';
import { Platform } from '#desktop/platform/platform';
import { Lib } from '#desktop/support/lib';
import { FakeProvider } from '#desktop/support/testing/fake-provider';
import { useTestHome } from '#desktop/support/testing/use-test-home';
import { HandleHelp } from './handle.help';

useTestHome();
// A name can be registered only once, hence a new router for each test. The offline flag is shared
// by the whole process, and some cases below leave it set.
beforeEach(() => {
  Platform.channel = new RequestRouter();
  Lib.provider = new FakeProvider();
  Lib.offline = false;
});

/**
 * Reads its answer through `this`, so it works only if the class is passed along as the receiver.
 * Its name also yields the key "app" when none is given.
 */
class AppService {
  static answer = false;

  static isOfflineMode(): boolean {
    return this.answer;
  }
}

test('only a result whose success is false fails, and the failure is logged beside the request', async () => {
  HandleHelp.direct('isOfflineMode', AppService);
  HandleHelp.do('app', 'connectToSqlite', () => ({ success: true }));
  HandleHelp.do('app', 'sync', async () => ({ success: false, error: 'already synchronizing' }));

  expect(await Platform.channel.dispatch('app.isOfflineMode', [])).toBe(false);
  expect(await Platform.channel.dispatch('app.connectToSqlite', [])).toEqual({ success: true });
  await expect(Platform.channel.dispatch('app.sync', [])).rejects.toBe('already synchronizing');
  // The last two entries are the failure and then the request, which is logged in a finally block
  // and so comes second.
  expect(vi.mocked(console.log).mock.calls.slice(-2).flat()).toEqual([
    'throw: already synchronizing in app.sync',
    expect.stringContaining('app.sync'),
  ]);
});

test('the first target that has the operation serves it, and a name is taken only once', async () => {
  // The empty object lacks both operations, so AppService wins and answers false; the third target
  // would answer true. Nobody has `quit`, which is therefore left unregistered.
  HandleHelp.directFirst('app', ['isOfflineMode', 'quit'], [{}, AppService, { isOfflineMode: () => true }]);
  expect(Platform.channel.names()).toEqual(['app.isOfflineMode']);
  expect(await Platform.channel.dispatch('app.isOfflineMode', [])).toBe(false);
  expect(() => HandleHelp.direct('isOfflineMode', AppService, 'app')).toThrow('already registered');
});

test('a handler has to fit its channel', () => {
  type Accepted = Parameters<typeof HandleHelp.do<'app', 'contextMenu'>>[2];
  type Target = Parameters<typeof HandleHelp.direct<'contextMenu'>>[1];
  expectTypeOf<ChannelHandler<'app', 'contextMenu'>>().toExtend<Accepted>();
  expectTypeOf<(labels: number) => string>().not.toExtend<Accepted>();
  expectTypeOf<(labels: string[]) => number>().not.toExtend<Accepted>();
  expectTypeOf<{ contextMenu(labels: string[]): string }>().toExtend<Target>();
  expectTypeOf<{ contextMenu(labels: string[]): number }>().not.toExtend<Target>();
});

test.each([
  ['TerminalConnectionService', 'terminalConnection'],
  ['DeadReckoningDao', 'deadReckoning'],
])('%s serves the key %s', (name, key) => {
  expect(HandleHelp.directKey({ name })).toBe(key);
});

// Offline, the call is not even made. "reject" counts as a lost connection, so the outcome is
// unknown and the caller's own message is raised. A failed login also goes offline but asks to be
// online. The 502 raises the caller's message too, yet the shell stays online. Any other failure
// passes unchanged.
test.each([
  { wasOffline: true, failure: 'unused', raised: 'need to be online', calls: 0, isOffline: true },
  { wasOffline: false, failure: 'reject', raised: 'perhaps done', calls: 1, isOffline: true },
  {
    wasOffline: false,
    failure: 'api post to /api/auth/login failed with error: client. Status: 401',
    raised: 'need to be online',
    calls: 1,
    isOffline: true,
  },
  {
    wasOffline: false,
    failure: 'api post to /web/commands/remote failed with error: server. Status: 502 Bad Gateway.',
    raised: 'perhaps done',
    calls: 1,
    isOffline: false,
  },
  { wasOffline: false, failure: 'client error', raised: 'client error', calls: 1, isOffline: false },
])(
  'an online-only call failing with $failure raises $raised',
  async ({ wasOffline, failure, raised, calls, isOffline }) => {
    Lib.offline = wasOffline;
    const call = vi.fn(() => Promise.reject(failure));
    await expect(HandleHelp.onlineOnly(call, 'perhaps done')).rejects.toBe(raised);
    expect(call).toHaveBeenCalledTimes(calls);
    expect(Lib.offline).toBe(isOffline);
  },
);
