import { ProgressWindowService } from './progress-window.service';

const CLOSE_DELAY = 800;

/** Leaves the open progress window up for a moment after the work has ended, however it ends. */
export function closeProgressAfter<Result>(work: Promise<Result>): Promise<Result> {
  // Silently, or the window of a failed run would cancel the next one as it goes.
  return work.finally(ProgressWindowService.whileOpen(() => ProgressWindowService.silentClose(CLOSE_DELAY)));
}
