/*
 * Prepares an event request for the statements that are built from it, changing the caller's
 * object. It fills in defaults, refuses unknown columns and unusable numbers, then drops the
 * filters that do not belong to the kind.
 */
import { ErrorEnum } from '#common/error.enum';
import type { EventType } from '#common/records/enumerations/event';
import type { EventRequestDto } from '#common/records/events/event-request';
import { ConvertUtil } from '#desktop/support/convert.util';
import type { EventClass } from '../../entities/events/event-kinds';
import { EventHelp } from '../../help/event.help';
import { tableOf } from '../../schema/table';

/** The filters that only some kinds have. */
const KIND_FILTERS: { types: EventType[]; fields: (keyof EventRequestDto)[] }[] = [
  { types: ['Position', 'VirtualFence'], fields: ['minLatitude', 'maxLatitude', 'minLongitude', 'maxLongitude'] },
  {
    types: ['Position'],
    fields: ['minAltitude', 'maxAltitude', 'fixTypeSearch', 'showInvalidPositions', 'mortalityStatusCodes'],
  },
  { types: ['VirtualFence'], fields: ['vfEntered'] },
  { types: ['Mortality'], fields: ['statusSearch'] },
  { types: ['CollarLog'], fields: ['doHideSystemLogs'] },
];

/** Fills in the defaults and removes the filters that the kind does not have, in place. */
export function normaliseRequest(kind: EventClass, request: EventRequestDto): void {
  const type = EventHelp.toType(kind);
  ConvertUtil.deleteEmpty(request);
  request.orderBy ??= 'acquisitionTime';
  request.count ??= 0;
  request.page ??= 0;

  const direction = String(request.orderDirection ?? 'DESC').toUpperCase();
  // These names end up as identifiers in the select list and the `order by` clause, so each must
  // be a column of the kind's table.
  const hasColumns = [request.orderBy, ...(request.columnKeywordsList ?? [])].every((name) => tableOf(kind).has(name));
  // Zero is valid: a `count` of 0 means no paging, and a `lastX` of 0 sets no limit per device.
  // Negative, fractional and unsafe numbers are refused.
  const hasCounts = [request.count, request.page, request.lastX ?? 0].every((n) => Number.isSafeInteger(n) && n >= 0);
  if (!hasColumns || !hasCounts || (direction !== 'ASC' && direction !== 'DESC')) {
    throw ErrorEnum.INVALID_INPUT;
  }
  request.orderDirection = direction;

  // A field is dropped when its entry does not name the type. A Position request thus loses
  // `vfEntered`, `statusSearch` and `doHideSystemLogs`, and a Trap request loses all the listed
  // fields.
  for (const { fields } of KIND_FILTERS.filter(({ types }) => !types.includes(type))) {
    ConvertUtil.deleteKey(request, ...fields);
  }
  if (type === 'Trap') {
    // Trap events are placed in time by `scts`, so bounds on the acquisition time must not narrow
    // them.
    ConvertUtil.deleteKey(request, 'afterUTC', 'beforeUTC');
  } else if (type === 'Position') {
    // `baseWheres` tests validity only when this is exactly false, so invalid positions stay
    // hidden unless the request asks for them.
    request.showInvalidPositions ??= false;
  } else if (type === 'CollarLog') {
    request.doHideSystemLogs ??= true;
  }
}
