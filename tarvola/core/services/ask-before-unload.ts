import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent } from 'rxjs';

/** The window asks the user before it closes or loads its page anew while that would cost something. */
export function askBeforeUnload(isNeeded: () => boolean): void {
  fromEvent(window, 'beforeunload')
    .pipe(takeUntilDestroyed())
    .subscribe((event) => isNeeded() && event.preventDefault());
}
