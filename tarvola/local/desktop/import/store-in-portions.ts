import { concatMap, last, type Observable, range } from 'rxjs';
import type { EventType } from '#common/records/enumerations/event';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { Bridge } from '#web/shell/bridge/bridge.types';

/** The millions of events of a large file, in one request, would be more than the page and the shell have memory for. */
export const portionSize = 100_000;

/** Hands the events to the shell, one request after the other. The first failure ends it. */
export function storeInPortions(bridge: Bridge, target: EventType, events: AnyEventDto[]): Observable<unknown> {
  const count = Math.ceil(events.length / portionSize);
  const store = (index: number) => {
    const portion = events.slice(index * portionSize, (index + 1) * portionSize);
    return index < count - 1
      ? bridge.event.fileImport(target, portion, true)
      : bridge.event.fileImport(target, portion);
  };
  return range(count).pipe(concatMap(store), last());
}
