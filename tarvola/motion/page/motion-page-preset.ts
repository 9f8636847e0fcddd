import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { SessionStorageService } from '#web/core/storage/session-storage.service';
import { filterStateKey } from '#web/table/filters/filter-values';
import type { MotionSessionGroup } from '../sessions/motion-session-group';

export const motionTableId = 'motion_data_table';
export const deviceFilterTitle = 'Device ID';
const initialSelectionKey = `${motionTableId}-initialSelection`;

/** How other pages open the motion page on one device. */
@Injectable({ providedIn: 'root' })
export class MotionPagePreset {
  private readonly storage = inject(SessionStorageService);
  private readonly router = inject(Router);

  /** The groups that hold a session with one of the start times are selected. */
  open(collarId: number, sessionStarts?: readonly string[]): void {
    this.storage.set(filterStateKey(motionTableId), { [deviceFilterTitle]: [collarId] });
    if (sessionStarts) this.storage.set(initialSelectionKey, sessionStarts);
    void this.router.navigateByUrl('/motion');
  }

  /** The ids to select. The wish is kept until some group answers it. */
  takeSelection(groups: readonly MotionSessionGroup[]): string[] {
    const starts = this.storage.getParsed(initialSelectionKey);
    if (!Array.isArray(starts)) return [];
    // Collars that were started together have sessions of the same time; the filter would hide theirs.
    const collarIds = this.storage.getParsed<Record<string, unknown>>(filterStateKey(motionTableId))?.[
      deviceFilterTitle
    ];
    const ids = groups
      .filter(({ collarId }) => !Array.isArray(collarIds) || collarIds.includes(collarId))
      .filter(({ sessions }) => sessions.some(({ startDate }) => starts.includes(startDate)))
      .map(({ id }) => id);
    if (ids.length > 0) this.storage.remove(initialSelectionKey);
    return ids;
  }
}
