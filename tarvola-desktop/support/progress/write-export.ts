import { rmSync } from 'node:fs';
import { ErrorEnum } from '#common/error.enum';
import { CatchUtil } from '../catch.util';
import { ProgressWindowService } from './progress-window.service';

/**
 * A file that breaks off anywhere must not pass for an export, so it goes, also when the application ends meanwhile. One
 * that the user has cancelled stays.
 */
export async function writeExport(path: string, write: () => Promise<void>): Promise<void> {
  const mainWindow = ProgressWindowService.getParent?.();
  const remove = () => CatchUtil.try(() => rmSync(path, { force: true }));
  process.once('exit', remove);
  try {
    await write();
  } catch (failure) {
    // The progress window also closes with the main one.
    if (failure !== ErrorEnum.CANCEL || mainWindow?.isDestroyed) remove();
    throw failure;
  } finally {
    process.off('exit', remove);
  }
}
