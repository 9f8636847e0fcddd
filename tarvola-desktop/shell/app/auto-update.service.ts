/*
 * Connects the updater's events to the progress window and to the application's start or quit,
 * then begins the check. From there the events decide the course, so the listeners have to be in
 * place before `checkForUpdates` is called.
 */
import type { UpdateEvents } from '#desktop/platform/interfaces/updates';
import { Platform } from '#desktop/platform/platform';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';

const completedDisplayMs = 300;

/** The update check at the start of a packaged build. It ends in the installer, in the normal start, or in a quit. */
export class AutoUpdateService {
  static do(installedVersion: string, token?: string): Promise<void> {
    const { updates } = Platform;
    const { app } = Lib.provider;
    const on = (event: keyof UpdateEvents, react?: () => unknown) =>
      updates.events.on(event, () => {
        LogUtil.updater(event);
        react?.();
      });
    // Set before the check, so that the request for the feed already carries it.
    if (token) updates.requestHeaders = { Authorization: `Bearer ${token}` };

    on('checking-for-update');
    on('update-not-available', app.start);
    on('update-cancelled', app.quit);
    on('update-available', () => {
      const canceller = new AbortController();
      ProgressWindowService.autoUpdate({ cancel: () => canceller.abort() });
      // Not awaited, as the outcome arrives as an event: downloaded, cancelled or error.
      void updates.downloadUpdate(canceller.signal);
    });
    on('update-downloaded', () =>
      setTimeout(() => {
        ProgressWindowService.silentClose();
        updates.quitAndInstall();
      }, completedDisplayMs),
    );
    // Registered directly, like 'error', because `on` hands no event details to its reaction.
    updates.events.on('download-progress', ({ percent }) => ProgressWindowService.progress(percent));
    updates.events.on('error', (...details) => {
      LogUtil.updater('error');
      LogUtil.updater(JSON.stringify(details));
      ProgressWindowService.silentClose();
      void app.start();
    });
    return updates.checkForUpdates(installedVersion);
  }
}
