import { inject, Injectable, signal } from '@angular/core';
import { map, noop, type Observable, of, type Subscription, switchMap } from 'rxjs';
import type { FixDto, PositionDto } from '#common/records/events/position';
import type { DrSessionDto } from '#common/records/motion/dead-reckoning';
import { RoadService } from '#web/core/bridge/road.service';
import { loadInto } from '#web/core/requests/load-into';
import { runNow } from '#web/core/requests/run-now';
import { PositionRestService } from '#web/items/positions/position-rest.service';
import { continuousPositions } from '#web/map/library/items/date-line';
import { enclosingWindow, type TimeWindow, windowOf } from '../time/time-span';

/** Names a session across reloads, while its recordings and fixes grow. */
export function sessionKey(session: DrSessionDto | undefined): string {
  return session ? [session.collarId, session.accSession.startDate, session.magSession.startDate].join('_') : '';
}

/** The dead-reckoning sessions, and what the tabs of the selected one share. */
@Injectable({ providedIn: 'root' })
export class DeadReckoningSessionService {
  private readonly road = inject(RoadService);
  private readonly positionRest = inject(PositionRestService);

  readonly tableData = signal<DrSessionDto[]>([]);
  readonly isLoading = signal(false);
  /** In time order. */
  readonly selectedPositions = signal<FixDto[]>([]);
  /** The window that another tab wants the map to show. */
  readonly activeZoomRange = signal<TimeWindow | undefined>(undefined);

  private readonly positionsCache = new Map<string, Observable<FixDto[]>>();
  private selectedPositionsLoad: Subscription | undefined;
  private loadCount = 0;

  load(): void {
    this.loadCount++;
    if (!this.road.bridge || this.isLoading()) return;
    const store = (sessions: DrSessionDto[]) => {
      this.positionsCache.clear();
      this.tableData.set(sessions);
    };
    loadInto(this.readSessions(), store, this.isLoading);
  }

  /** Makes these the selected positions. Those of an earlier selection go, whether they have arrived or not. */
  loadPositions(session: DrSessionDto | undefined): void {
    this.selectedPositionsLoad?.unsubscribe();
    this.selectedPositions.set([]);
    this.selectedPositionsLoad =
      session && this.fetchPositions(session).subscribe({ next: this.selectedPositions.set, error: noop });
  }

  /** One request for each session until the list is loaded again. */
  fetchPositions(session: DrSessionDto): Observable<FixDto[]> {
    const key = sessionKey(session);
    const positions = this.positionsCache.get(key) ?? runNow(this.getPositions(session).pipe(map(usablePositions)));
    this.positionsCache.set(key, positions);
    return positions;
  }

  /** A list that was asked for before a change may not know of it, and is asked for again. */
  private readSessions(): Observable<DrSessionDto[]> {
    const count = this.loadCount;
    return this.road.shell.deadReckoning
      .get()
      .pipe(switchMap((sessions) => (count === this.loadCount ? of(sessions) : this.readSessions())));
  }

  private getPositions(session: DrSessionDto): Observable<PositionDto[] | undefined> {
    const { start, end } = enclosingWindow(session.calibrations) ?? windowOf(session);
    const { desktop } = this.road;
    if (desktop) return desktop.deadReckoning.getPositions({ ...session, startDate: start, endDate: end });
    const request = { deviceIds: [session.collarId], afterUTC: start, beforeUTC: end, showInvalidPositions: false };
    return this.positionRest.getMapPositions('collar', request).pipe(map((lists) => lists.at(0)?.positions));
  }
}

function usablePositions(fixes: readonly PositionDto[] | undefined): FixDto[] {
  const usable = (fixes ?? [])
    .filter((fix): fix is FixDto => Boolean(fix.acquisitionTime) && fix.latitude != null && fix.longitude != null)
    .sort((first, second) => first.acquisitionTime.localeCompare(second.acquisitionTime));
  return [...continuousPositions(usable)];
}
