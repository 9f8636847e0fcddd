import { computed, inject, Injectable, signal } from '@angular/core';
import { catchError, type Observable, of, tap } from 'rxjs';
import { RoadService } from '#web/shell/bridge/road.service';

/** Whether the shell is online, and whether it could be. */
@Injectable({ providedIn: 'root' })
export class DesktopService {
  private readonly road = inject(RoadService);
  private isCheckingNet = false;

  /** The shell's mode. Only the shell changes it. */
  readonly isOnline = signal(false);
  /** The network could be reached at the last check, so a synchronisation would bring the shell online. */
  readonly netIsOnline = signal(false);
  readonly onlineOnlyTooltip = computed(
    () => `Only available in online mode.${this.netIsOnline() ? ' Synchronize ↻ to go online.' : ''}`,
  );

  updateNetIsOnline(): void {
    if (this.isCheckingNet) return;
    this.isCheckingNet = true;
    this.checkNet().subscribe(() => (this.isCheckingNet = false));
  }

  private checkNet(): Observable<boolean> {
    const answer = this.road.bridge?.app.netIsOnline?.() ?? of(navigator.onLine);
    return answer.pipe(
      catchError(() => of(false)),
      tap(this.netIsOnline.set),
    );
  }
}
