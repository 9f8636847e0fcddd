/*
 * Turns a request signal into a list of positions and a loading flag. `load` only sets the signal;
 * `LoadedValue` takes it as its parameters and fetches through the REST service.
 */
import { inject, signal } from '@angular/core';
import type { EventRequestDto } from '#common/records/events/event-request';
import type { MapPositionsDto } from '#common/records/events/position';
import { LoadedValue } from '#web/core/requests/loaded-value';
import { PositionRestService } from '#web/items/positions/position-rest.service';

/** The collars' positions that a fence map shows behind the fences. Create it in an injection context. */
export class FencePositions {
  private readonly transport = inject(PositionRestService);
  private readonly request = signal<EventRequestDto | undefined>(undefined);
  private readonly positions = new LoadedValue<EventRequestDto, MapPositionsDto[]>({
    params: this.request,
    load: (request) => this.transport.getMapPositions('collar', request),
    empty: [],
    clearWhileLoading: true,
  });

  readonly mapPositions = this.positions.value.asReadonly();
  readonly isLoading = this.positions.isLoading;

  load(request: EventRequestDto): void {
    // A request without device ids is stored as undefined: an empty `deviceIds` leaves no request,
    // while [7] is kept as it is.
    this.request.set(request.deviceIds?.length ? request : undefined);
  }
}
