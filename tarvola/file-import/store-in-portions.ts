import { concatMap, last, type Observable, range } from 'rxjs';
import type { EventType } from '#common/records/enumerations/event';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { Bridge } from '#web/core/bridge/bridge.types';

/** The page stands still while it packs a request, and the millions of events of a large file would not fit into one. */
export const portionSize = 20_000;

/** Hands the events to the shell, one request after the other. The first failure ends it. */
export function storeInPortions(bridge: Bridge, target: EventType, events: AnyEventDto[]): Observable<unknown> {
  const count = Math.ceil(events.length / portionSize);
  const collarIds = [...new Set(events.map(({ idDevice }) => idDevice))];
  const store = (index: number) =>
    bridge.event.fileImport(target, events.slice(index * portionSize, (index + 1) * portionSize), {
      collarIds,
      moreFollows: index < count - 1,
    });
  return range(count).pipe(concatMap(store), last());
}
