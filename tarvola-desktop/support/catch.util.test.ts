import { describe, expect, test, vi } from 'vitest';
import { ErrorEnum } from '#common/error.enum';
import { CatchUtil } from './catch.util';
import type { FailureResult } from './failures/success-envelope';
import { Lib } from './lib';
import { useTestHome } from './testing/use-test-home';

const home = useTestHome();
const failure = (kind: string, path = '/user/animals', rest = ' ') =>
  `api get to ${path} failed with error: ${kind}. ${rest}`;
const through = <Result>(handler: (failure: unknown) => Result, value: unknown) => Promise.reject(value).catch(handler);

describe('offline', () => {
  test.each([failure('client'), failure('server'), failure('other status'), 'the server refused'])(
    'raises the answer "%s" again and stays online',
    async (text) => {
      await expect(through(CatchUtil.offline('local'), text)).rejects.toBe(text);
      expect(Lib.offline).toBe(false);
    },
  );

  test.each([
    failure('reject'),
    failure('abort', '/web/esri?url=https%3A%2F%2Fmaps.example%2Fserver%2Fclient'),
    failure('no response', '/x', 'Status: 500 Oops. Message: failed with error: server.'),
    new Error('client'),
  ])('goes offline after "%s" and yields the fallback', async (value) => {
    await expect(through(CatchUtil.offline('local'), value)).resolves.toBe('local');
    expect(Lib.offline).toBe(true);
  });

  test.each([failure('logged out'), failure('offline cancel')])(
    'yields the fallback after "%s", but does not take a shell offline that is online again',
    async (text) => {
      await expect(through(CatchUtil.offline('local'), text)).resolves.toBe('local');
      expect(Lib.offline).toBe(false);
    },
  );

  test.each([
    ['server', '500 Internal Server Error'],
    ['client', '429 Too Many Requests'],
  ])('a caller may count a %s error with the status %s as out of reach', async (kind, status) => {
    await through(CatchUtil.offline(undefined, false), failure(kind, '/x', `Status: ${status}. Message: .`));
    expect(Lib.offline).toBe(true);
  });

  test('the administration mode never goes offline', async () => {
    Lib.isAdmin = true;
    await expect(through(CatchUtil.offline(1), 'reject')).rejects.toBe('reject');
    await expect(through(CatchUtil.offline(1, true, false), failure('client'))).resolves.toBe(1);
    expect(Lib.offline).toBe(false);
  });
});

test('only a refused login is invalid; a cloud that is out of order or too busy leads to the offline login', async () => {
  await expect(through(CatchUtil.login(), failure('client'))).rejects.toBe('invalid login data');
  expect(Lib.offline).toBe(false);
  for (const [kind, rest] of [
    ['server', 'Message: client pool is empty.'],
    ['client', 'Status: 429 Too Many Requests. Message: .'],
  ]) {
    Lib.offline = false;
    await through(CatchUtil.login(), failure(kind, '/api/auth/login', rest));
    expect(Lib.offline).toBe(true);
  }
});

test('a refused upload is skipped, an undelivered one is raised', async () => {
  await expect(through(CatchUtil.userUpload('user'), failure('client'))).resolves.toBeNull();
  expect(home.log()).toContain('user userUpload skipped: api get');
  await expect(through(CatchUtil.userUpload('user'), failure('abort'))).rejects.toContain('abort');
});

test.each([
  { value: 'cancel', line: /Sync cancelled$/, offline: true },
  { value: 'thread error: out of memory', line: /Sync error: thread error: out of memory$/, offline: false },
  { value: new Error('disk full'), line: /Sync error: disk full stack: Error: disk full\n/, offline: true },
])('a synchronisation that fails with $value ends', async ({ value, line, offline }) => {
  Lib.synchronizing = true;
  await through(CatchUtil.sync(), value);
  expect(home.log()).toMatch(line);
  expect([Lib.synchronizing, Lib.offline]).toEqual([false, offline]);
});

test('retry repeats only after exactly the named failures, counting down', async () => {
  const step = vi.fn(() => Promise.reject(ErrorEnum.ALREADY_IN_USE));
  const handler = CatchUtil.retry(step, 3, 1, ErrorEnum.ALREADY_IN_USE);
  await expect(through(handler, 'Stick already in use')).rejects.toBe('Stick already in use');
  expect(step).not.toHaveBeenCalled();
  await expect(step().catch(handler)).rejects.toBe('already in use');
  expect(step).toHaveBeenCalledTimes(4);
  expect(home.log().match(/\d(?= left)/g)).toEqual(['3', '2', '1']);
});

test.each([
  ['not found', 'not found'],
  [new Error('broken'), 'broken'],
  [{ message: '', code: 'ECONNREFUSED' }, 'ECONNREFUSED'],
  ['', 'no error message'],
])('the success envelope turns %o into "%s"', async (value, error) => {
  class Service {
    static answer = 42;

    @CatchUtil.success
    static async run(...failures: unknown[]): Promise<number | FailureResult> {
      if (failures.length > 0) throw failures[0];
      return this.answer;
    }
  }
  expect(await Service.run(value)).toEqual({ success: false, error });
  expect(await Service.run()).toBe(42);
});

test('every kind of failure has a text form', () => {
  const circular: Record<string, unknown> = {};
  circular['self'] = circular;
  const texts = [undefined, 0, { code: 5 }, new Error('broken'), circular].map(CatchUtil.errorMessage);
  expect(texts).toEqual(['', '0', '{"code":5}', 'broken', '[object Object]']);
});
