/*
 * Writes text to the browser's clipboard and reports the outcome in a snackbar.
 */
import { inject, Injectable } from '@angular/core';
import { SnackbarService } from '../snackbar/snackbar.service';

@Injectable({ providedIn: 'root' })
export class ClipboardService {
  private readonly snackbarService = inject(SnackbarService);

  /** Copies the text and tells the user how it went. */
  async copy(text: string): Promise<void> {
    // The browser can reject the write, for instance without permission. Where
    // `navigator.clipboard` does not exist, as on a page without HTTPS, the resulting error ends
    // in the same `catch`.
    try {
      await navigator.clipboard.writeText(text);
      this.snackbarService.success('copied to clipboard');
    } catch {
      this.snackbarService.error('unable to copy to clipboard');
    }
  }
}
