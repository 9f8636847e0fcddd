import type { SessionStorageService } from '#web/core/storage/session-storage.service';
import { toDateTime } from '#web/shared/dates/date-time';

type StoredForm = Record<string, unknown>;

const storedFormKeys = ['filters-form-map', 'filters-form-dashboard'];

const timeAxes = [
  { mode: 'utcMode', local: 'lmt', utc: 'utc' },
  { mode: 'sctsMode', local: 'sctsLmt', utc: 'scts' },
  { mode: 'dtsMode', local: 'dtsLmt', utc: 'dts' },
];

function extractDayString(value: unknown): string | undefined {
  return (typeof value === 'string' && toDateTime(value).toISODate()) || undefined;
}

/** Moves the UTC bounds of a form's local-time spans to the same days in another zone; tells whether it wrote any. */
function updateLmtFiltersTimezone(form: StoredForm, zone: string): boolean {
  let isChanged = false;
  for (const { local, utc } of timeAxes.filter(({ mode }) => form[mode] === 'time-span-lmt')) {
    for (const side of ['From', 'To']) {
      const day = extractDayString(form[`${local}${side}Date`] ?? form[local + side]);
      if (!day && !form[utc + side]) continue;
      const start = day ? toDateTime(day, zone) : undefined;
      form[utc + side] = (side === 'From' ? start : start?.endOf('day'))?.toUTC().toISO() ?? '';
      isChanged = true;
    }
  }
  return isChanged;
}

/** A filter on screen follows the zone by itself; this is for those that wait in the session's storage. */
export function updateSessionFiltersForTimezoneChange(storage: SessionStorageService, zone: string): void {
  for (const key of storedFormKeys) {
    const form = storage.getParsed<StoredForm>(key);
    if (form && updateLmtFiltersTimezone(form, zone)) storage.set(key, form);
  }
}
