/*
 * Makes a route for each kind of event. They share one page, which can tell them apart by the
 * `event` in the route data; positions have a page of their own, so their event address redirects
 * there.
 */
import type { Route, Routes } from '@angular/router';
import type { EventType } from '#common/records/enumerations/event';
import { EventTypeHelper } from '#web/shared/kinds/event-type-helper';
import { page } from './pages';

export class EventRoutes {
  static toRoutes(event: EventType): Route {
    return {
      path: `events/${EventTypeHelper.toHyphenString(event)}`,
      title: EventTypeHelper.toPageTitle(event),
      data: { event },
      ...page('events'),
    };
  }

  static allRoutes(): Routes {
    return EventTypeHelper.all().map((event) =>
      event === 'Position' ? { path: 'events/positions', redirectTo: '/positions' } : EventRoutes.toRoutes(event),
    );
  }
}
