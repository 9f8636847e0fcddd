/*
 * Translates the shell's progress events into signals that a view can show. Nothing arrives until
 * `subscribe` has been called. A create event opens the window, later events change its text and
 * value, and completion leaves it open at 100 until a close event comes.
 */
import { inject, Injectable, signal } from '@angular/core';
import type { ProgressWindowEvent } from '#common/records/desktop';
import { RoadService } from '#web/core/bridge/road.service';

/** The state of the synchronisation or download that the phone shell reports. */
@Injectable({ providedIn: 'root' })
export class MobileProgressService {
  private readonly road = inject(RoadService);

  readonly isVisible = signal(false);
  readonly title = signal('Syncing');
  readonly text = signal('Connecting...');
  readonly progress = signal(0);
  readonly indeterminate = signal(false);

  subscribe(): void {
    this.road.on('app', 'onProgressWindow').subscribe(([event]) => this.apply(event));
  }

  cancel(): void {
    this.road.phone?.app?.cancelProgressWindow();
    // Hides the window at once, without waiting for a close event from the shell.
    this.isVisible.set(false);
  }

  private apply({ type, title, text, value }: ProgressWindowEvent): void {
    switch (type) {
      case 'create':
      case 'createIndeterminate':
        this.title.set(title || 'Synchronizing');
        this.text.set(text || 'Downloading...');
        this.indeterminate.set(type === 'createIndeterminate');
        // Clears the value left by an earlier run, which may have ended at 100.
        this.progress.set(0);
        return this.isVisible.set(true);
      case 'progress':
        // An event without a text keeps the one shown before.
        if (text) this.text.set(text);
        return this.progress.set(Number(value));
      case 'text':
        return this.text.set(String(value));
      case 'completed':
        this.progress.set(100);
        return this.text.set('Sync complete!');
      case 'close':
        return this.isVisible.set(false);
    }
  }
}
