/*
 * Reads the motion flash of a simulated USB collar through ConnectionService and compares the
 * stored file with the flash byte by byte. The counts are in blocks of 64 sectors, and a spy on
 * MotionFileUtil.append shows how many of them a read added. The steps within a test build on each
 * other, because what is appended depends on the file that the read before it left.
 */
import { readFileSync } from 'node:fs';
import { afterAll, expect, test, vi } from 'vitest';
import { DrQueryService } from '#desktop/motion/dead-reckoning/dr-query.service';
import { DeadReckoningEndpoint } from '#desktop/motion/library/dead-reckoning.endpoint';
import { MotionFileUtil } from '#desktop/motion/store/files/motion-file.util';
import { MotionDao } from '#desktop/motion/store/motion.dao';
import { calibrate } from '#desktop/motion/store/testing/use-motion-store';
import { MotionImage } from '#stand-ins/motion/motion-image';
import type { Recording } from '#stand-ins/motion/recording';
import { ConnectionService } from './connection.service';
import { useConnections } from './testing/use-connections';

const { control, find, plug } = await useConnections();
afterAll(DeadReckoningEndpoint.terminateWorkers);

/** Plugs in a collar that holds these runs and reads it. Answers how many blocks were appended to its file. */
async function read(runs: Recording['runs']): Promise<number> {
  control.setFlash({ device: 'secondCollar', type: 'ACC', runs });
  // A second spy on the same method is the same mock, so the calls of an earlier read have to be
  // cleared before counting.
  const append = vi.spyOn(MotionFileUtil, 'append').mockClear();
  await ConnectionService.readData(await plug('secondCollar'), 'ACCELERATION');
  control.unplug('secondCollar');
  await expect.poll(() => find('secondCollar')).toBeUndefined();

  const [newest] = (await MotionDao.getFiles()).sort((first, second) => second.readTime - first.readTime);
  const flash = new MotionImage({ runs });
  expect(newest.name).toMatch(/\.binv2$/);
  // The file holds whole blocks: 100 sectors are compared as 2 × 64 = 128.
  expect(readFileSync(newest.filePath).equals(flash.read(0, Math.ceil(flash.numberOfSectors / 64) * 64))).toBe(true);
  return append.mock.calls.reduce((sum, [, bytes]) => sum + bytes.length, 0) / 32_768;
}

test('a USB collar is read bit by bit into one file, and into a new one after erasing', async () => {
  await MotionDao.scanFiles();
  expect(await read([{ sectors: 100 }])).toBe(2);
  const [session] = await MotionDao.getSessions();
  await calibrate(session);

  // 300 sectors fill five blocks, of which two are stored, so three are appended. The comparison
  // in read covers the second block too, which had only 36 sectors in use before.
  expect(await read([{ sectors: 300 }])).toBe(3);
  expect(await read([{ sectors: 300 }])).toBe(0);
  expect(await MotionDao.getSessions()).toMatchObject([{ id: session.id, endSector: 299 }]);
  expect(await DrQueryService.getAllCalibrations()).toHaveLength(1);

  // Nothing of the old file counts after erasing: all seven blocks of the 400 sectors are appended
  // to a second file.
  expect(await read([{ sectors: 400, start: '2025-06-01T00:00:00Z' }])).toBe(7);
  expect(await MotionDao.getFiles()).toHaveLength(2);
});

test('the read after a cancelled one goes on from the stored blocks', async () => {
  await MotionDao.scanFiles();
  const runs = [{ sectors: 20 * 64 }];
  control.setFlash({ device: 'secondCollar', type: 'ACC', runs });
  const collar = await plug('secondCollar');
  const { append } = MotionFileUtil;
  // Cancels as soon as the first blocks are written, so the file is left with a part of the 20.
  vi.spyOn(MotionFileUtil, 'append').mockImplementationOnce((name, bytes) => {
    append(name, bytes);
    ConnectionService.cancel(collar);
  });
  await expect(ConnectionService.readData(collar, 'ACCELERATION')).rejects.toContain('Canceled by user');

  const [{ numberOfBlocks }] = await MotionDao.getFiles();
  expect(numberOfBlocks).toBeLessThan(20);
  expect(await read(runs)).toBe(20 - numberOfBlocks);
  expect(await MotionDao.getSessions()).toMatchObject([{ startSector: 0, endSector: 20 * 64 - 1 }]);
});
