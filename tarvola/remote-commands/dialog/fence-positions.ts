import { inject, signal } from '@angular/core';
import type { EventRequestDto } from '#common/records/events/event-request';
import type { MapPositionsDto } from '#common/records/events/position';
import { PositionRestService } from '#web/items/positions/position-rest.service';
import { finalize, of, type Subscription } from 'rxjs';

/** The collars' positions that a fence map shows behind the fences. Create it in an injection context. */
export class FencePositions {
  private readonly transport = inject(PositionRestService);
  private running?: Subscription;

  readonly mapPositions = signal<MapPositionsDto[]>([]);
  readonly isLoading = signal(false);

  /** After a failure, which the road shows, the earlier positions stay. */
  load(request: EventRequestDto): void {
    this.running?.unsubscribe();
    this.isLoading.set(true);
    const positions$ = request.deviceIds?.length ? this.transport.getMapPositions('collar', request) : of([]);
    this.running = positions$
      .pipe(finalize(() => this.isLoading.set(false)))
      .subscribe({ next: (positions) => this.mapPositions.set(positions), error: () => undefined });
  }
}
