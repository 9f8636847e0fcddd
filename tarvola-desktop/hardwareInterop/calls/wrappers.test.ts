import { expect, test, vi } from 'vitest';
import { Assembly } from '../host/assembly';
import { Events } from './events';
import { JSONConvert } from './json-convert';
import { DownloadAccess } from './stream-access';
import { type ModuleOperation, Wrappers } from './wrappers';

Assembly.Internals.RequestCallID = () => '{"callID":7}';
const parsing = { failed: true, error: expect.objectContaining({ kind: 'Shell', name: 'Parsing Exception' }) };

test.each<[string, ModuleOperation, object]>([
  ['no flag', () => '{"data":"[1]"}', { data: [1] }],
  [
    'a failure',
    () => '{"failed":true,"error":{"kind":"NoDevice"},"data":1}',
    { failed: true, error: { kind: 'NoDevice' } },
  ],
  ['a record in place of text', () => '{"data":[1]}', parsing],
  ['no JSON', () => '', parsing],
  [
    'an exception',
    () => Promise.reject(new Error('broken')),
    {
      failed: true,
      error: {
        kind: 'Shell',
        name: 'Unexpected Runtime Exception',
        message: 'Error: broken',
        userMessage: 'Internal Error',
      },
    },
  ],
])('an answer with %s', async (_, operation, result) => {
  expect(await Wrappers.any({}, operation, JSONConvert.read).call()).toEqual(result);
});

test('a call runs once at a time, and hears its own events and general ones only while it runs', async () => {
  const notify = (callID?: number) =>
    Events.NotifyEvent({ topic: 'DataDownload', callID, message: { current: callID, data: 'AQI=' } });
  const operation = vi.fn(async () => {
    for (const callID of [7, 8, undefined]) notify(callID);
    return '{}';
  });
  const heard: unknown[] = [];
  const { call } = new DownloadAccess<Uint8Array>(Wrappers.any({}, operation), true).setDownloadHandler(
    ({ current, data }) => heard.push([current, ...data]),
  );
  await Promise.all([call(), call()]);
  expect(operation).toHaveBeenCalledExactlyOnceWith('{"callID":7}');
  await call();
  expect(operation).toHaveBeenCalledTimes(2);
  expect(heard).toEqual([
    [7, 1, 2],
    [undefined, 1, 2],
  ]);
});

test.each(['A', 'AQ=I', 'AQI_', 'AQ I', 12])('%j is no base64', (text) => {
  expect(() => JSONConvert.byteArray(text)).toThrow('base64');
});
