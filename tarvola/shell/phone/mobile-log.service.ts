import { inject, Injectable, signal } from '@angular/core';
import { RoadService } from '../bridge/road.service';

const maximumLines = 1000;

/** The newest lines of the phone shell's log. */
@Injectable({ providedIn: 'root' })
export class MobileLogService {
  private readonly road = inject(RoadService);

  readonly logs = signal<readonly string[]>([]);

  subscribe(): void {
    this.road.phone?.app?.onLog?.((line) => this.logs.update((lines) => [...lines, line].slice(-maximumLines)));
  }
}
