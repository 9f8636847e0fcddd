/*
 * Runs the comparison for a set of collars: it finds a data folder that can be listed, copies the
 * collars' files to a temporary folder, compares them, and removes that folder even after a
 * failure. A few workers share the collars, while the files of one collar are compared together
 * and use one CloudPages. The lists of motion files are fetched at most once per run, and progress
 * counts finished files over all collars.
 */
import { rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { adminSettings } from '../admin-settings';
import { isMotionFile } from '../data-files/file-names';
import { AdminShareService } from '../share/admin-share.service';
import { CloudPages, type RequestCloudData } from './cloud-pages';
import { compareFile, type MotionLists } from './compare-file';
import { copyDeviceFilesForComparison, filterDuplicateFiles, type FoundFile } from './found-files';
import { allPassed, fileReport, type CollarReport, type ComparisonReport } from './reports';
import { resolveShareAccess, type ShareCredentials } from './share-access';

type OnProgress = (percent: number) => void;

const collarsAtOnce = 3;

/** Whether all that the collars' data files on the file share hold has reached the cloud. */
export async function runFullCloudComparison(
  collarIds: readonly number[],
  requestCloudData: RequestCloudData,
  smbCredentials?: ShareCredentials,
  onProgress?: OnProgress,
): Promise<ComparisonReport> {
  // A collar given twice would have its files compared twice, which would push the progress past
  // 100 percent.
  const ids = [...new Set(collarIds)];
  const folders = adminSettings.dataFolders[Lib.appType === 'prod' ? 'production' : 'test'];
  const { sharePath, rootFiles } = await resolveShareAccess(folders, smbCredentials);
  const localFolder = join(tmpdir(), `tessary-compare-${Date.now()}`);
  try {
    const found = await copyDeviceFilesForComparison(sharePath, rootFiles, localFolder, ids);
    const devices = await compareCollars(ids, found, requestCloudData, onProgress);
    return { overallPassed: allPassed(devices), devices };
  } finally {
    // A failed removal is ignored, so that it neither costs the caller the finished report nor
    // replaces the error that ended the run.
    await rm(localFolder, { recursive: true, force: true }).catch(CatchUtil.ignore());
  }
}

async function compareCollars(ids: number[], found: FoundFile[], request: RequestCloudData, onProgress?: OnProgress) {
  let lists: Promise<MotionLists> | undefined;
  // The promise itself is kept, not its result, so files that ask at the same time share one
  // fetch, and a failed fetch is not repeated.
  const motionLists = () =>
    (lists ??= Promise.all([AdminShareService.getFiles(), AdminShareService.getSharepointFiles()]));
  // A failure of this early start shows in the reports of the motion files.
  if (found.some(({ fileName }) => isMotionFile(fileName))) motionLists().catch(CatchUtil.ignore());

  const files = filterDuplicateFiles(found);
  let completed = 0;
  if (files.length > 0) onProgress?.(0);

  async function compareDevice(deviceId: number): Promise<CollarReport> {
    const cloud = new CloudPages(deviceId, request);
    const dataTypes = await Promise.all(
      files
        .filter((file) => file.deviceId === deviceId)
        .map(async (file) => {
          const report = await compareFile(file, cloud, motionLists);
          completed++;
          // With 8 files in the run, the third to finish reports 38.
          onProgress?.(Math.round((completed / files.length) * 100));
          return report;
        }),
    );
    // The placeholder has not passed, so a collar without files fails with a reason instead of an
    // empty list.
    if (dataTypes.length === 0) {
      const error = 'No legacy files found for this collar on server';
      dataTypes.push(fileReport('NONE', 'No files found on server', { error }));
    }
    return { deviceId, passed: allPassed(dataTypes), dataTypes };
  }

  const reports: CollarReport[] = [];
  // The workers share this one iterator, so each takes the next collar that none has yet.
  const waiting = ids.entries();
  const work = async () => {
    // Stored by index, so the reports follow the order of the ids and not the order in which the
    // collars finish.
    for (const [index, id] of waiting) reports[index] = await compareDevice(id);
  };
  await Promise.all(Array.from({ length: collarsAtOnce }, work));
  return reports;
}
