import { ErrorHandler, inject, Injectable, Injector } from '@angular/core';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';

/** Each browser has words of its own for it. */
const fetchFailure = /dynamically imported module|importing a module script/i;

/**
 * Pages and dialogs are fetched when they are first opened. In a browser that can fail: the line is down, or the server has
 * a newer version by now.
 */
@Injectable()
export class AppErrorHandler extends ErrorHandler {
  /** What shows notices needs an error handler itself. */
  private readonly injector = inject(Injector);

  override handleError(error: unknown): void {
    super.handleError(error);
    if (fetchFailure.test(String(error))) {
      const notice = 'This could not be loaded. Try again, or reload the page in your browser.';
      this.injector.get(SnackbarService).error(notice);
    }
  }
}
