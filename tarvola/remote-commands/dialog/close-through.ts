import type { MatDialogConfig, MatDialogRef } from '@angular/material/dialog';
import { filter, merge } from 'rxjs';

/** Open such a dialog with this: the browser's "Back" would close it past its own way. */
export const staysOnBack: MatDialogConfig = { closeOnNavigation: false };

/** Leads Escape and a click beside the dialog to its own way of closing, so that neither loses its result. */
export function closeThrough(dialogRef: MatDialogRef<unknown>, close: () => void): void {
  dialogRef.disableClose = true;
  const escape = dialogRef.keydownEvents().pipe(filter(({ key }) => key === 'Escape'));
  merge(dialogRef.backdropClick(), escape).subscribe(() => close());
}
