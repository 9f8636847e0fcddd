/*
 * Exercises the logger end to end: messages go in through LogUtil, and the tests read back the log
 * files, the page notifications or a real UDP datagram. Most tests fake the clock, because
 * timestamps, repeat detection and durations all depend on it.
 */
import { createSocket } from 'node:dgram';
import { once } from 'node:events';
import { rmSync } from 'node:fs';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { FileUtil } from './file.util';
import { Lib } from './lib';
import { LogUtil } from './log.util';
import { useTestHome } from './testing/use-test-home';

const home = useTestHome();
afterEach(() => void vi.useRealTimers());

/**
 * The double hyphen is what an empty user leaves in a line, so this matches only while
 * Lib.userEmail is ''. A repeat's "+" lands at the end of the captured message.
 */
const messages = () => Array.from(home.log().matchAll(/Z--(.*)/g), (match) => match[1]);

test('a line holds the time and the user, and reaches the pages only on request', () => {
  vi.useFakeTimers({ now: Date.UTC(2024, 2, 5) });
  Lib.userEmail = 'demo@example.org';
  LogUtil.info('first');
  // An entry begins with its line break instead of ending with one, so that a later "+" can join
  // the same line.
  expect(home.log()).toBe('\n2024-03-05T00:00:00.000Z-demo@example.org-first');

  home.config.log.sendLog = true;
  LogUtil.error('second');
  LogUtil.apiError('third');
  LogUtil.dr('fourth');
  // Only 'second' arrives: 'first' came before sendLog was on, apiError passes false for doSend,
  // and dr bypasses LogUtil.do.
  expect(home.provider.notifications).toEqual([{ channel: 'app.onLog', args: ['second', 'error'] }]);
  expect(home.log()).toMatch(/third$/);
});

// The window is exclusive: 4999 ms collapses, 5000 ms does not. Request lines are compared by
// their first two words, so differing arguments still collapse, while the polled channel ignores
// the pause.
test.each([
  { first: 'a', second: 'a', pause: 4999, lines: ['a+'] },
  { first: 'a', second: 'a', pause: 5000, lines: ['a', 'a'] },
  { first: 'invoke: item.get 1', second: 'invoke: item.get 2', pause: 0, lines: ['invoke: item.get 1+'] },
  { first: 'invoke: a.b 1', second: 'invoke: a.c 1', pause: 0, lines: ['invoke: a.b 1', 'invoke: a.c 1'] },
  { first: 'app.getMissingDrivers', second: 'app.getMissingDrivers', pause: 1e7, lines: ['app.getMissingDrivers+'] },
])('"$second" $pause ms after "$first" gives $lines', ({ first, second, pause, lines }) => {
  vi.useFakeTimers();
  LogUtil.do(first);
  vi.advanceTimersByTime(pause);
  LogUtil.do(second);
  expect(messages()).toEqual(lines);
});

test('a file rotates once it passes its limit, and the next starts with a full line', () => {
  FileUtil.write(home.logFolder, 'all.log.old.txt', 'oldest');
  // A line for 'a' takes 28 bytes: line break 1, timestamp 24, two hyphens 2, message 1. The file
  // thus lands exactly on 2,000,000, which does not yet rotate; the "+" of the repeat makes it
  // 2,000,001 and does. Rotation also forgets the last line, so the third 'a' is written in full.
  FileUtil.write(home.logFolder, 'all.log.txt', 'x'.repeat(2_000_000 - 28));
  LogUtil.do('a');
  expect(home.log()).toHaveLength(2_000_000);
  LogUtil.do('a');
  expect(FileUtil.size(home.logFolder, 'all.log.old.txt')).toBe(2_000_001);
  LogUtil.do('a');
  expect(messages()).toEqual(['a']);
});

test('a missing log folder does not fail the caller', () => {
  rmSync(home.logFolder, { recursive: true });
  expect(() => LogUtil.do('lost')).not.toThrow();
});

test('request lines leave out secrets, records and floods', () => {
  vi.useFakeTimers();
  const start = Date.now() - 1234;
  LogUtil.invoke('item.get', start, [true, 5, 'x', { password: 'secret' }, undefined]);
  LogUtil.invoke('apiKeys.revokeApiKey', start, ['secret']);
  LogUtil.invoke('app.response', start, ['id', 'secret']);
  LogUtil.invoke('deadReckoning.getPositions', start, []);
  LogUtil.send('deadReckoning.onStatus');
  // The calls fall at 0, 1500 and 3000 ms, and the clock stops at 5000 ms, by when they must have
  // come out as one counted line.
  for (let count = 0; count < 3; count++) {
    LogUtil.invoke('motion.getData', Date.now(), []);
    vi.advanceTimersByTime(1500);
  }
  vi.advanceTimersByTime(500);
  expect(messages()).toEqual([
    'invoke: item.get true,5,x in 1.2 secs',
    'invoke: apiKeys.revokeApiKey  in 1.2 secs',
    'invoke: app.response id in 1.2 secs',
    'invoke(3): motion.getData in 3 secs',
  ]);
});

test('an excerpt is the newest 512,000 bytes of the old and the current file', () => {
  // The current file supplies 100,000 bytes, which leaves 412,000 for the old one: precisely its
  // "o" part, with every "x" cut off.
  FileUtil.write(home.logFolder, 'all.log.old.txt', 'x'.repeat(188_000) + 'o'.repeat(412_000));
  FileUtil.write(home.logFolder, 'all.log.txt', 'c'.repeat(100_000));
  LogUtil.local('interop', 'driver');
  const files = LogUtil.files();
  expect(files.map((file) => file.filename)).toEqual(['interop.log.txt', 'all.log.txt']);
  expect(files[1].content.equals(Buffer.from('o'.repeat(412_000) + 'c'.repeat(100_000)))).toBe(true);
});

test('a crash report arrives as a datagram', async () => {
  const receiver = createSocket('udp4').bind(0, '127.0.0.1');
  onTestFinished(() => void receiver.close());
  // Port 0 lets the system pick a free port, which is known only once the socket is listening.
  await once(receiver, 'listening');
  home.config.log.grayLog = { enabled: true, host: '127.0.0.1', port: receiver.address().port };

  // The message listener is registered before the crash is sent, as array elements are evaluated
  // in order.
  const [[datagram]] = await Promise.all([once(receiver, 'message'), LogUtil.crash(new Error('x'.repeat(5000)))]);
  // The prefix counts towards both cuts, while the local crash file keeps all 5000 characters.
  const text = `Tarvola Desktop-${'x'.repeat(5000)}`;
  expect(JSON.parse(String(datagram))).toMatchObject({
    version: '1.1',
    level: 3,
    short_message: text.slice(0, 250),
    full_message: text.slice(0, 4000),
  });
  expect(home.log('crash')).toContain('x'.repeat(5000));
});

test('decorators log calls under their tags and pass results and failures through', async () => {
  vi.useFakeTimers();
  class AppService {
    @LogUtil.args
    static add(first: number, second: number): number {
      return first + second;
    }
  }
  @LogUtil.onMethods
  class UserSync {
    static async do(fail: boolean): Promise<string> {
      if (fail) throw 'broken';
      // The call through `this` finds the decorated step, which is why its tag appears between the
      // two lines of do.
      return this.step();
    }

    static step(): string {
      return 'result';
    }
  }

  expect(AppService.add(1, 2)).toBe(3);
  expect(await UserSync.do(false)).toBe('result');
  // A rejection skips the "done" line, so the failing call leaves just its tag.
  await expect(UserSync.do(true)).rejects.toBe('broken');
  expect(messages()).toEqual([
    'App.add 1,2',
    'UserSync.do',
    'UserSync.step',
    'UserSync.do done in 0 secs',
    'UserSync.do',
  ]);
});
