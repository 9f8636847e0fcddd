/*
 * Gives motion tests a signed-in user, a database, fake windows and helpers that put recordings
 * into the store. Calling `useMotionStore` registers hooks, so it belongs at the top level of a
 * test file. Recordings are first written as files; their sessions become known through the scan
 * or import that follows. The sessions that `store` answers can then be handed to `calibrate` and
 * `allSamples`.
 */
import { mkdtempSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, afterEach, beforeEach, vi } from 'vitest';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { grant, signIn } from '#desktop/database/testing/seed';
import { useDatabase } from '#desktop/database/testing/use-database';
import { useFakeWindows } from '#desktop/platform/testing/fake-windows';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { writeMotionFile } from '#stand-ins/motion/motion-image';
import type { Recording } from '#stand-ins/motion/recording';
import { DrQueryService } from '../../dead-reckoning/dr-query.service';
import { DeadReckoningEndpoint } from '../../library/dead-reckoning.endpoint';
import { MotionFileUtil } from '../files/motion-file.util';
import { MotionDao } from '../motion.dao';

export const DAY = 86_400_000;
export const SUCCESS = { success: true };
export const failure = (error: unknown) => ({ success: false, error });

/** An empty, scanned motion folder. The signed-in user owns collars 1 and 2, and reads collar 3. */
export function useMotionStore() {
  const home = useDatabase();
  const windows = useFakeWindows();
  beforeEach(async () => {
    await signIn();
    await grant('collar', [1, 2]);
    await grant('collar', [3], 'READER');
    await MotionDao.scanFiles();
  });
  // Spies are restored after each test, so a test may replace a method without undoing it itself.
  afterEach(() => {
    ProgressWindowService.silentClose();
    vi.restoreAllMocks();
  });
  afterAll(DeadReckoningEndpoint.terminateWorkers);

  // Each call makes a fresh folder, so an outside file can bear the same name as a stored one or
  // as another outside file.
  const newFolder = () => mkdtempSync(join(home.folder, 'outside-'));
  return {
    home,
    windows,
    newFolder,

    /** Puts a recording into the motion folder, scans, and answers its sessions. */
    async store(name: string, recording: Recording): Promise<MotionSessionDto[]> {
      // The file must be in place before the scan, which finds recordings by listing the folder.
      // The filter by path then leaves out sessions of recordings stored earlier in the same test.
      await writeMotionFile(MotionFileUtil.path(name), recording);
      await MotionDao.scanFiles();
      const { sessions } = await MotionDao._getAllSessions();
      return sessions.filter(({ binFilePath }) => binFilePath === MotionFileUtil.path(name));
    },

    /** Writes a recording outside the motion folder, and answers its path. */
    async outside(name: string, recording: Recording): Promise<string> {
      return (await writeMotionFile(join(newFolder(), name), recording)).filePath;
    },

    importFiles(...files: string[]) {
      // `binImport` takes no paths, so the choice has to be set before the call.
      home.provider.choices.files = files;
      return MotionDao.binImport();
    },
  };
}

/** Stores a calibration that depends on the session. */
export function calibrate(session: MotionSessionDto): Promise<void> {
  // One session fills both sensor places, which spares a test from storing a second recording.
  const { collarId, startDate, endDate } = session;
  const sessions = { accSession: session, magSession: session };
  return DrQueryService.addCalibration([{ collarId, startDate, endDate, ...sessions, numberOfPositions: 6 }]);
}

export function allSamples(session: MotionSessionDto) {
  return MotionDao.getData({ ...session, session, responseIncludes: { xyz: true, time: true, temperature: true } });
}
