/*
 * Breaks off a motion download at its second chunk, then lets another one continue the same file
 * and compares the outcome with the device's own bytes.
 */
import { readFileSync } from 'node:fs';
import { expect, test, vi } from 'vitest';
import type { DeviceConnection } from '#common/records/devices/connection';
import { useDatabase } from '#desktop/database/testing/use-database';
import { MotionFileUtil } from '#desktop/motion/store/files/motion-file.util';
import { MotionHardware } from '#desktop/motion/store/motion.hardware';
import { ServiceHardware } from '../service.hardware';
import { usePipeline } from '../testing/use-pipeline';

const { connect, useSynchronised } = await usePipeline();
useSynchronised(useDatabase());

async function download(collar: DeviceConnection) {
  await MotionHardware.prepareRead(collar, 'ACC');
  const { result } = await ServiceHardware.read.motionBinCall(collar, 'ACC');
  // `finally` ends the read after success and failure alike and passes the outcome on, so the next
  // `prepareRead` does not meet a read that is still open.
  return result.finally(() => MotionHardware.endRead('ACC', collar.deviceId));
}

test('a motion download that cannot append fails, and the next one completes the file byte for byte', async () => {
  const collar = await connect('secondCollar');
  const { append } = MotionFileUtil;
  // The first chunk is really appended and the second throws; after that the spy falls through to
  // the original method.
  vi.spyOn(MotionFileUtil, 'append')
    .mockImplementationOnce(append)
    .mockImplementationOnce(() => {
      throw new Error('disk full');
    });
  await expect(download(collar)).rejects.toBe('ACC data handler of device 41003: Error: disk full');
  // What the one appended chunk brought counts, so the next download starts at block 2 and not at
  // 0.
  expect((await MotionHardware.readVariables('ACC', collar)).startBlock).toBe(2);

  expect(await download(collar)).toMatchObject({ type: 'ACCELERATION', latestRead: expect.any(String) });
  const { binName } = await MotionHardware.readVariables('ACC', collar);
  const onDevice = await ServiceHardware.read.motionSector(collar, 'ACC', 0, 5 * 64);
  expect(readFileSync(MotionFileUtil.path(binName)).equals(onDevice)).toBe(true);
});
