import { DestroyRef, inject } from '@angular/core';

/**
 * Gives a function that runs an action once the current click has passed and the view is drawn, which is when a field
 * that has just appeared can take the focus. A later action replaces one that still waits.
 */
export function afterDrawing(): (action: () => void) => void {
  let frame = 0;
  inject(DestroyRef).onDestroy(() => cancelAnimationFrame(frame));
  return (action) => {
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(action);
  };
}
