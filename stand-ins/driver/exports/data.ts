/*
 * Carries out the operations on a device's recorded data and its live sensors, through the `ask`
 * of a device session. Long operations are split into many commands, since a call can be cancelled
 * before each of them, and report their progress through `notify`. Packets for a fast download are
 * only prepared here, as encoded commands for the caller to send.
 */
import type { DriverExports } from '#desktop/hardwareInterop/contract/driver-module';
import type { DownloadPacket, DriverDataType } from '#desktop/hardwareInterop/contract/records';
import { deviceOperation } from '../connection';
import type { Ask } from '../port';
import { BLOCK_BYTES, toFrame } from '../protocol';
import type { Call, Runtime } from '../runtime';

/**
 * `DataContent` lists its counts in this order, and `DeleteAllCollarData` erases in it.
 */
const DATA_TYPES: DriverDataType[] = [
  'ACC',
  'MAG',
  'GPS',
  'Activity',
  'Proximity',
  'MIT',
  'Separation',
  'VIT',
  'CollarLog',
  'Mortality',
];
const RECORDS_PER_BLOCK = 8;
const MONITOR_POLL = 100;

export async function downloadRecords(
  runtime: Runtime,
  { ask, notify }: Call & { ask: Ask },
  type: DriverDataType,
  collarId?: number,
) {
  // A setting of 30 makes steps of 8 × 30 = 240 records. With 500 records the parts begin at 0,
  // 240 and 480, and `current` reports 240, 480 and 500.
  const step = RECORDS_PER_BLOCK * runtime.amount('SERIALIZED_BLOCK_SIZE', 30);
  // Counted once, before the first part. With nothing recorded the loop does not run and no
  // progress is sent.
  const end = await ask('count', type, collarId);
  for (let first = 0; first < end; first += step) {
    const records = await ask('readRecords', type, first, step, collarId);
    notify('DataDownload', { start: 0, current: Math.min(first + step, end), end, data: JSON.stringify(records) });
  }
}

export function dataExports(runtime: Runtime): DriverExports['DataExports'] {
  return {
    DataContent: deviceOperation(runtime, ({ ask }) =>
      Promise.all(DATA_TYPES.map(async (type) => ({ type, value: await ask('count', type) }))),
    ),

    DownloadData: deviceOperation(runtime, (session, type, _asRecords) => downloadRecords(runtime, session, type)),

    ReadData: deviceOperation(runtime, async ({ ask }, type, start, count, asRecords) =>
      asRecords
        ? JSON.stringify(await ask('readRecords', type, start, count))
        : Buffer.from(await ask('readSectors', type, start, count)).toString('base64'),
    ),

    CalculateDownloadPackets: deviceOperation(runtime, async ({ ask }, startBlock, type) => {
      // With a step of 50 and 120 blocks from block 0, the packets hold 50, 50 and 20 blocks. A
      // start at or beyond the count gives no packets.
      const step = runtime.amount('DOWNLOAD_BLOCK_SIZE', 50);
      const blocks = await ask('count', type);
      const packets: DownloadPacket[] = [];
      for (let pageNumber = startBlock; pageNumber < blocks; pageNumber += step) {
        const amount = Math.min(step, blocks - pageNumber);
        // The frame is not sent from here. `packetSize` counts the bytes of the blocks alone.
        const command = toFrame({ command: 'streamBlocks', args: [type, pageNumber, amount] }).toString('base64');
        packets.push({ command, packetSize: amount * BLOCK_BYTES, pageNumber, amount });
      }
      return { packets };
    }),

    DeleteAllCollarData: deviceOperation(runtime, async ({ ask, notify }) => {
      // One type after the other, so a cancelled deletion leaves the later types untouched.
      // `current` counts finished types, from 1 to 10.
      for (const [index, type] of DATA_TYPES.entries()) {
        await ask('erase', type);
        notify('DataDeletion', { start: 0, current: index + 1, end: DATA_TYPES.length });
      }
    }),
  };
}

export function functionExports(runtime: Runtime): DriverExports['FunctionExports'] {
  return {
    DataMonitor: deviceOperation(runtime, async ({ ask, notify, checkpoint }, type) => {
      // Has no end of its own: the monitor runs until `ask` or `checkpoint` rejects.
      for (;;) {
        for (const sample of await ask('readSensor', type)) notify('DataMonitor', sample);
        await checkpoint(MONITOR_POLL);
      }
    }),
  };
}
