/*
 * Lists the filters of the positions table, each built by one RequestFilters object on the state
 * passed in. The keys of the choices are the labels shown, and the values are the codes used for
 * the request.
 */
import { type EventFilter, type FilterState, RequestFilters } from '#web/items/events/filters/request-filters';

export function positionFilters(state: FilterState, hasLocalDatabase: boolean): EventFilter[] {
  const filters = new RequestFilters(state);
  // The flag is inverted: turning 'Hide Invalid' on gives showInvalidPositions false.
  return [
    filters.time('Acq. Time', 'UTC'),
    filters.lastX(),
    filters.time('SCTS', 'SCTS'),
    filters.coordinates(),
    filters.origin(),
    filters.anyOf('Fix Type', 'fixTypeSearch', {
      'No Fix': 'NO_FIX',
      '1 GPS Sat': 'ONE_GPS_SAT',
      '2 GPS Sat': 'TWO_GPS_SAT',
      '2D': 'TWO_D_FIX',
      '3D': 'THREE_D_FIX_NOT_VALIDATED',
      '3D Validated': 'THREE_D_FIX_VALIDATED',
    }),
    filters.anyOf('Mortality Status', 'mortalityStatusCodes', {
      'Not available': 'NOT_AVAILABLE',
      Alive: 'NOTHING_DETECTED',
      Dead: 'MORTALITY_NO_RADIUS',
    }),
    filters.flag('Hide Invalid', (isOn) => ({ showInvalidPositions: !isOn })),
    ...(hasLocalDatabase ? filters.local() : []),
  ];
}
