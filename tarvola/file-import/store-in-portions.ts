import { last, mergeMap, type Observable, range } from 'rxjs';
import type { EventType } from '#common/records/enumerations/event';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { Bridge } from '#web/core/bridge/bridge.types';

/** The page stands still while it packs a request, and the millions of events of a large file would not fit into one. */
export const portionSize = 4000;

/**
 * Hands the events to the shell, which checks one portion while the page packs the next. It stores nothing before it has
 * all of them, and needs the page no more from then on.
 */
export function storeInPortions(
  bridge: Bridge,
  target: EventType,
  events: AnyEventDto[],
  onSent: (count: number) => void,
): Observable<unknown> {
  const count = Math.ceil(events.length / portionSize);
  const importId = crypto.randomUUID();
  const send = (index: number) => {
    const portion = events.slice(index * portionSize, (index + 1) * portionSize);
    const answer = bridge.event.fileImport(target, portion, { importId, index, moreFollows: index < count - 1 });
    onSent(index * portionSize + portion.length);
    return answer;
  };
  return range(count).pipe(mergeMap(send, 2), last());
}
