/*
 * Loads the sessions from the shell and turns them into table rows: sorted, freed of overlapped
 * sessions, grouped and coloured. The rows are one shared signal, replaced as a whole by each
 * successful load. Picked colours are kept apart from the rows, so they outlast a reload.
 */
import { inject, Injectable, signal } from '@angular/core';
import { finalize, noop, type Subscription } from 'rxjs';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { RoadService } from '#web/core/bridge/road.service';
import { AppInfoService } from '#web/core/services/app-info.service';
import { DeadReckoningSessionService } from '../dead-reckoning/dead-reckoning-session.service';
import {
  groupSessions,
  type MotionSessionGroup,
  sectorCount,
  sortSessions,
  withoutOverlapped,
} from './motion-session-group';

/** The recordings of the motion folder, as the rows of the motion table. */
@Injectable({ providedIn: 'root' })
export class MotionSessionService {
  private readonly road = inject(RoadService);
  private readonly appInfo = inject(AppInfoService);
  private readonly deadReckoningSessions = inject(DeadReckoningSessionService);

  readonly tableData = signal<MotionSessionGroup[]>([]);
  readonly isLoading = signal(false);

  private readonly pickedColors = new Map<string, string>();
  private runningLoad: Subscription | undefined;

  load(): void {
    // Without a bridge nothing is loaded and the present rows stay.
    const sessions = this.road.bridge?.motion.getSessions();
    if (!sessions) return;
    // The earlier load is stopped first, so its late answer cannot replace newer rows and its
    // finalize cannot clear the new loading flag. After an error the old rows stay.
    this.runningLoad?.unsubscribe();
    this.isLoading.set(true);
    this.runningLoad = sessions
      .pipe(finalize(() => this.isLoading.set(false)))
      .subscribe({ next: (answer) => this.tableData.set(this.rowsOf(answer)), error: noop });
  }

  /** The dead-reckoning sessions stand on the recordings. */
  reloadBothStores(): void {
    this.load();
    this.deadReckoningSessions.load();
  }

  updateColor(id: string, color: string): void {
    this.pickedColors.set(id, color);
    // Only the matching row is copied; the others stay the same objects.
    this.tableData.update((rows) => rows.map((row) => (row.id === id ? { ...row, color } : row)));
  }

  getColor(id: string): string | undefined {
    return this.tableData().find((row) => row.id === id)?.color;
  }

  /**
   * Sorting has to come first, because both dropping and grouping compare a session only with its
   * neighbours.
   */
  private rowsOf(sessions: readonly MotionSessionDto[]): MotionSessionGroup[] {
    const kept = withoutOverlapped(sortSessions(sessions));
    if (this.appInfo.isDevelop && kept.length < sessions.length) {
      const sectors = sectorCount(sessions);
      console.info(
        `frontend sessions filtered: ${sessions.length - kept.length} of ${sessions.length} sessions ` +
          `(${sectors - sectorCount(kept)} sectors of ${sectors})`,
      );
    }
    return groupSessions(kept).map((row) => ({ ...row, color: this.pickedColors.get(row.id) ?? row.color }));
  }
}
