import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { grant, signIn } from '#desktop/database/testing/seed';
import { useDatabase } from '#desktop/database/testing/use-database';
import { DeadReckoningEndpoint } from '#desktop/motion/library/dead-reckoning.endpoint';
import { MotionFileUtil } from '#desktop/motion/store/files/motion-file.util';
import { MotionDao } from '#desktop/motion/store/motion.dao';
import { Lib } from '#desktop/support/lib';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { useSynchronisation } from '#desktop/sync/testing/use-synchronisation';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { MotionHandle } from './motion.handle';

const cloud = await useStandIns('demo');
const { windows } = useSynchronisation(useDatabase(), cloud);
const locals = async () => (await MotionHandle.getSharedFiles()).map(({ isLocal }) => isLocal);

beforeEach(async () => {
  await signIn(Lib.userEmail);
  await grant('collar', [41001]);
  await MotionDao.scanFiles();
});

afterEach(() => {
  ProgressWindowService.silentClose();
  return DeadReckoningEndpoint.terminateWorkers();
});

test('a shared file arrives unpacked and scanned; a cancelled one leaves nothing', async () => {
  const [acc, mag] = await MotionHandle.getSharedFiles();
  expect(await MotionHandle.sharepointDownload(acc.name)).toEqual({ success: true });
  expect(windows[0].title).toBe('Downloading from Share');
  // Sectors count from 0, so a file of 10 sectors ends at sector 9.
  expect(await MotionDao.getSessions()).toMatchObject([{ collarId: 41001, endSector: acc.numberOfSectors! - 1 }]);
  expect(await locals()).toEqual([true, false]);

  // The spy must be in place before the download starts, since `download` picks up `progress` at
  // its beginning.
  const progress = vi.spyOn(ProgressWindowService, 'progress');
  // The handler's own first call, with 1, leaves the window open; the first value above 20 closes
  // it midway. It is `windows[1]` because the finished download had `windows[0]`.
  progress.mockImplementation((percent) => percent > 20 && windows[1].close());
  expect(await MotionHandle.sharepointDownload(mag.name)).toEqual({ success: false, error: 'cancel' });
  progress.mockRestore();
  // Neither the cancelled file nor its partial one may remain.
  expect(MotionFileUtil.getFileNamesInDir()).toEqual([acc.name]);

  // With the name changed, only the comparison of contents can still find the file to be local.
  MotionFileUtil.rename(acc.name, 'ACC_Collar41001.bin');
  await MotionDao.scanFiles();
  expect(await locals()).toEqual([true, false]);
  Lib.offline = true;
  expect(await locals()).toEqual([]);
});

test('a name that could lead out of the motion folder is refused', async () => {
  // The dots and the empty name contain no separator, so looking for slashes alone wouldn't refuse
  // them.
  for (const name of ['../x', 'a\\b', '..', '.', '']) {
    expect(await MotionHandle.sharepointDownload(name)).toEqual({ success: false, error: 'invalid input' });
  }
});
