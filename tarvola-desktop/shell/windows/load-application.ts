import type { AppWindow } from '#desktop/platform/interfaces/windows';
import { Platform } from '#desktop/platform/platform';
import type { WinConfig } from '#desktop/support/config/config';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { TimeUtil } from '#desktop/support/time.util';

const retries = 60;
const retryDelayMs = 3000;

/** Loads the web application: the built one, or that of a development server, which may still be starting. */
export async function loadApplication(window: AppWindow, { tarvola, rendererPort }: WinConfig): Promise<void> {
  if (Lib.appType !== 'local' || !rendererPort) return window.load(Platform.pages.serveApplication(tarvola.path));

  const address = Platform.pages.serveDevelopmentServer(rendererPort);
  for (let retry = 0; ; retry++) {
    try {
      return await window.load(address);
    } catch (failure) {
      if (retry === retries || window.isDestroyed) throw failure;
      LogUtil.do(`Failed to load URL: ${address} retrying in ${retryDelayMs}ms...`);
      await TimeUtil.wait(retryDelayMs);
    }
  }
}
