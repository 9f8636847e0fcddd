import { computed, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent } from 'rxjs';

/** Tells pages when the window is narrow enough for their compact layouts. */
@Injectable({ providedIn: 'root' })
export class MobileService {
  readonly threshold = 1024;
  readonly threshold600 = 600;
  readonly windowWidth = signal(window.innerWidth);
  readonly isOn = computed(() => this.windowWidth() < this.threshold);
  readonly isOn600 = computed(() => this.windowWidth() < this.threshold600);
  /** Whether the last resize crossed `threshold`. */
  readonly didChangeLastEvent = signal(false);

  constructor() {
    fromEvent(window, 'resize')
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        const wasOn = this.isOn();
        this.windowWidth.set(window.innerWidth);
        this.didChangeLastEvent.set(this.isOn() !== wasOn);
      });
  }
}
