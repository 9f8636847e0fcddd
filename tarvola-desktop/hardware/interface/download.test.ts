/*
 * Checks how downloads and the motion monitor treat what a driver delivers, with a fake driver in
 * place of the real one. Stores are delayed or made to fail on purpose, so that the order of
 * storing, the order of reporting and the collected failures can be told apart.
 */
import { setImmediate } from 'node:timers/promises';
import { expect, test, vi } from 'vitest';
import type { DownloadProgress } from '#desktop/hardwareInterop/contract/records';
import { RevertHardware } from '../conversion/revert.hardware';
import { downloadBlocks, downloadRecords } from './download';
import { monitorMotion } from './motion-monitor';

const _device = { deviceContext: { deviceID: 7, category: [1, 7] as [number, number] } };

/** A driver that delivers all its chunks at once. */
function transferOf<Chunk>(chunks: Chunk[], breaks = false) {
  return (handler: (progress: DownloadProgress<Chunk>) => void) =>
    RevertHardware.call(async () => {
      // The handler is not awaited, so the next chunk arrives while the last is still being
      // stored. Two chunks report 1 of 2 and 2 of 2, thus 50 and 100 percent.
      chunks.forEach((data, index) => handler({ start: 0, current: index + 1, end: chunks.length, data }));
      if (breaks) throw 'cable pulled';
    });
}

test('progress keeps the order of arrival, and every failed store is named', async () => {
  const onProgress = vi.fn();
  const onData = async ({ length }: unknown[]) => {
    // The first chunk has one record and fails later than the second. Hence the failures below
    // read 2, then 1, while the progress still reads 50, then 100.
    if (length === 1) await setImmediate();
    throw `no room for ${length}`;
  };
  const record = { acquisitionTime: '2024-05-01T10:00:00Z' };
  const transfer = transferOf([[record], [record, record]]);
  const { data } = await downloadRecords(
    { _device, _dataType: 'GPS', collarId: 9, onData, onProgress },
    transfer,
  ).call();
  expect(onProgress.mock.calls.map(([percent, amount]) => [percent, amount])).toEqual([
    [50, 1],
    [100, 2],
  ]);
  // Names the collar 9, not the connected device 7, because collarId takes precedence.
  const failure = 'GPS data handler of device 9: Error: no room for';
  expect(data).toEqual({ handleError: `${failure} 2, ${failure} 1` });
});

test.each([
  { name: 'a failed block ends the storing', failing: 2, breaks: false, stored: [0, 1] },
  { name: 'a broken transfer waits for its blocks', failing: -1, breaks: true, stored: [0, 1, 2, 3] },
])('motion blocks are stored in order, and $name', async ({ failing, breaks, stored }) => {
  const file: number[] = [];
  const onData = async ([block]: Uint8Array) => {
    // Holds up block 0, so that block 1 would be written ahead of it if blocks did not wait for
    // each other.
    if (block === 0) await setImmediate();
    if (block === failing) throw new Error('disk full');
    file.push(block);
  };
  const blocks = [0, 1, 2, 3].map((block) => Uint8Array.of(block));
  const result = await downloadBlocks({ _device, _dataType: 'ACC', onData }, transferOf(blocks, breaks)).call();
  expect(file).toEqual(stored);
  // A broken transfer answers its failure without data, although its four blocks are in the file.
  expect(result).toMatchObject(
    breaks ? { failed: true } : { data: { handleError: expect.stringMatching('disk full') } },
  );
});

test('the monitor passes on every sixteenth sample that is in range', async () => {
  const monitor = monitorMotion(
    (onSample) =>
      RevertHardware.call(async () => {
        // Of 50 samples, numbers 16, 32 and 48 are due. Number 16 is dropped for its y of 32767
        // and no neighbour replaces it; 32 and 48 become 0.032 and 0.048.
        for (let x = 1; x <= 50; x++) onSample({ x, y: x === 16 ? 32767 : 0, z: -1000 });
      }),
    () => undefined,
  );
  await monitor.cancel();
  expect((await monitor.result).map(({ xyz }) => xyz)).toEqual([
    [0.032, 0, -1],
    [0.048, 0, -1],
  ]);
});
