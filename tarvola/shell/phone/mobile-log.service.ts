/*
 * Collects the lines that the phone shell logs into a signal, newest last, once `subscribe` has
 * been called.
 */
import { inject, Injectable, signal } from '@angular/core';
import { RoadService } from '#web/core/bridge/road.service';

const maximumLines = 1000;

/** The newest lines of the phone shell's log. */
@Injectable({ providedIn: 'root' })
export class MobileLogService {
  private readonly road = inject(RoadService);

  readonly logs = signal<readonly string[]>([]);

  subscribe(): void {
    if (!this.road.isPhone) return;
    // With 1000 lines held, the next one pushes out the oldest.
    this.road
      .on('app', 'onLog')
      .subscribe(([line]) => this.logs.update((lines) => [...lines, line].slice(-maximumLines)));
  }
}
