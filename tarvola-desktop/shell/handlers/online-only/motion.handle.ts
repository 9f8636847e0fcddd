/*
 * Lists the motion files shared through the cloud, and downloads one into the local motion folder.
 * A download asks the cloud for an address, streams the file to a partial name, renames it once
 * complete, and then scans the folder. Closing the progress window aborts the transfer through one
 * signal.
 */
import { ErrorEnum } from '#common/error.enum';
import type { MotionBinDto, SharedMotionFileDto } from '#common/records/motion/motion-file';
import type { SuccessResult } from '#common/records/result';
import { Check } from '#desktop/database/checks/check';
import { LibService } from '#desktop/database/lib.service';
import { partialName } from '#desktop/motion/store/files/file-name';
import { MotionFileUtil } from '#desktop/motion/store/files/motion-file.util';
import { MotionDao } from '#desktop/motion/store/motion.dao';
import { MotionHardware } from '#desktop/motion/store/motion.hardware';
import { storeLock } from '#desktop/motion/store/store-access';
import { CatchUtil } from '#desktop/support/catch.util';
import { FileUtil } from '#desktop/support/file.util';
import { Lib } from '#desktop/support/lib';
import { closeProgressAfter } from '#desktop/support/progress/close-after';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { MiscApi } from '#desktop/sync/clients/misc.api';
import { ApiService } from '#desktop/sync/rest/api.service';
import { httpClient } from '#desktop/sync/rest/http-client';
import { HandleHelp } from '../handle.help';

const hasFolderAccess = () => LibService.motionConnection().motionBinAccess;

/**
 * The same name is enough. Otherwise the contents decide, so a renamed file still counts, as does
 * a local one that holds the shared data and more. A sector count of 0 or a missing time leaves
 * nothing to compare, and gives false.
 */
function isCoveredBy(shared: SharedMotionFileDto, local: MotionBinDto): boolean {
  if (local.name === shared.name) return true;
  if (!shared.numberOfSectors || !shared.latestSectorTime) return false;
  return ['IDENTICAL', 'SUBSET'].includes(MotionHardware.compareBin(shared, local));
}

async function download(address: string, name: string, signal: AbortSignal): Promise<void> {
  const onProgress = ProgressWindowService.whileOpen(ProgressWindowService.progress);
  const request = httpClient().fetch(address, { signal, dispatcher: ApiService.proxyAgent });
  // An aborted fetch rejects with an error of its own; callers get `CANCEL` instead, and other
  // failures unchanged.
  const response = await request.catch((failure: unknown) => {
    throw signal.aborted ? ErrorEnum.CANCEL : failure;
  });
  if (!response.ok) {
    // A body left unread could keep its connection occupied.
    await response.body?.cancel();
    throw `Download failed for ${name} (status: ${response.status})`;
  }
  // A header naming `x.bin.zst` gives true and one naming `x.bin` false; with no header at all,
  // the file is taken as compressed.
  const isCompressed = response.headers.get('content-disposition')?.includes('.zst') ?? true;
  const path = MotionFileUtil.path(partialName(name));
  await FileUtil.downloadStreamToFile(response, path, isCompressed, onProgress, signal);
  // A scan that is running has listed the folder already, and would keep the next one from starting.
  await storeLock.run(() => MotionFileUtil.rename(partialName(name), name));
}

/** The motion files that the cloud shares with the user. */
export class MotionHandle {
  static set(): void {
    HandleHelp.direct('getSharedFiles', MotionHandle, 'motion');
    HandleHelp.direct('sharepointDownload', MotionHandle, 'motion');
  }

  static async getSharedFiles(): Promise<SharedMotionFileDto[]> {
    if (Lib.offline) return [];
    // A failed listing ends up as an empty one through the default. Without folder access there
    // are no local files to compare, so every shared file shows `isLocal: false`.
    const [sharedFiles = [], localFiles] = await Promise.all([
      MiscApi.getSharedMotionFiles().catch(CatchUtil.ignore()),
      hasFolderAccess() ? MotionDao.getFiles() : [],
    ]);
    return sharedFiles.map((shared) => ({ ...shared, isLocal: localFiles.some((file) => isCoveredBy(shared, file)) }));
  }

  /**
   * Whatever is thrown in here reaches the page as `success: false` with the error.
   */
  @CatchUtil.success
  static async sharepointDownload(name: string): Promise<SuccessResult> {
    // The name becomes part of a path in `download`, so it is checked before anything else
    // happens.
    Check.do(FileUtil.isPlainName(name), ErrorEnum.INVALID_INPUT);
    Check.do(hasFolderAccess(), ErrorEnum.NO_ACCESS);
    const { downloadUrl } = await HandleHelp.onlineOnly(() => MiscApi.getSharedMotionFileDownloadUrl(name));
    const canceller = new AbortController();
    ProgressWindowService.motionShareDownload(name, () => canceller.abort());
    ProgressWindowService.progress(1);
    await closeProgressAfter(download(downloadUrl, name, canceller.signal));
    // Scanning waits for the final name, so the new sessions are stored before success is
    // reported. A failed or cancelled download throws above and skips it.
    await MotionDao.scanFiles();
    return { success: true };
  }
}
