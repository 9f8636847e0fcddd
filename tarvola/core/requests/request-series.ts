import { inject, Injectable } from '@angular/core';
import { defer, finalize, from, mergeMap, type Observable } from 'rxjs';
import { EndingService } from '../services/ending.service';

/** Sends a request for each of many things, only a few at a time. */
@Injectable({ providedIn: 'root' })
export class RequestSeries {
  private readonly ending = inject(EndingService);

  /** The requests that still wait would be lost with the pages. A failure ends the series. */
  send<Item, Answer>(
    items: readonly Item[],
    request: (item: Item) => Observable<Answer>,
    atOnce = 1,
  ): Observable<Answer> {
    return defer(() => {
      const allowEnding = this.ending.add('Changes to several items are still being sent, and some would be lost.');
      const sendNext = (item: Item, index: number) => {
        if (index === items.length - 1) allowEnding();
        return request(item);
      };
      return from(items).pipe(mergeMap(sendNext, atOnce), finalize(allowEnding));
    });
  }
}
