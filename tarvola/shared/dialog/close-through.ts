import type { MatDialogRef } from '@angular/material/dialog';
import { filter, merge } from 'rxjs';

/** Leads Escape and a click beside the dialog to its own way of closing, so that neither loses its result. */
export function closeThrough(dialogRef: MatDialogRef<unknown>, close: () => void): void {
  dialogRef.disableClose = true;
  const escape = dialogRef.keydownEvents().pipe(filter(({ key }) => key === 'Escape'));
  merge(dialogRef.backdropClick(), escape).subscribe(() => {
    // A field hands over what was typed only when it is left.
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
    close();
  });
}
