import { baseConfig } from '#desktop/support/config/base-config';
import type { ApiRequest } from '#desktop/sync/rest/api-request';
import { ApiService } from '#desktop/sync/rest/api.service';
import { WindowService } from '#desktop/shell/windows/window.service';

/** Cloud requests as the product sends them, through its fetch window. */
export const cloudOperations = {
  useCloud: (homePath: string, abortTime: number) =>
    ApiService.set({ ...baseConfig().api, homePath, authPath: homePath, abortTime, retryTime: 20 }, '1'),
  request: (request: ApiRequest) => ApiService.do(request),
  cancelRequests: () => ApiService.cancel(),
  /** Ends the page's process, as running out of memory would. */
  crashFetchWindow: () => WindowService.fetchWindow?.load('chrome://crash').catch(() => undefined),
};
