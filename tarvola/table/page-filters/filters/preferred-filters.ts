/*
 * Translates a user's saved time preferences into a starting state for the filter form. The
 * dashboard and the map keep them under different names, so each export maps its own names onto
 * one shape, and `stateFrom` decides which filter to switch on.
 */
import type { UserPreferencesDto } from '#common/records/account/preferences';
import { DateHelper } from '#web/shared/dates/date-helper';
import type { PageFilterState } from '../request/page-filter-state';

interface TimePreference {
  from?: string;
  /** The start of the span's last day, in UTC. */
  to?: string;
  /**
   * Counts records, or units of time when `unit` names one.
   */
  amount?: number;
  unit?: string;
}

function stateFrom({ from, to, amount, unit }: TimePreference): PageFilterState {
  // A span wins over an amount. If `toDayEnd` gives nothing, the span ends at the present moment.
  if (from || to) {
    return {
      utcFilterEnabled: true,
      utcMode: 'time-span',
      utcFrom: from ?? '',
      utcTo: DateHelper.toDayEnd(to) ?? new Date().toISOString(),
    };
  }
  if (!amount) return {};
  // Here `p` means records: 200 with `p`, or with no unit, asks for the last 200 records, while 2
  // with `h` asks for the last two hours.
  return unit && unit !== 'p'
    ? { utcFilterEnabled: true, utcMode: 'recent', utcRecentValue: amount, utcRecentUnit: unit }
    : { lastXRecordsFilterEnabled: true, lastXRecords: amount };
}

export function preferredDashboardFilters({
  acquisitionTimeAfter,
  acquisitionTimeBefore,
  amount,
  unit,
}: UserPreferencesDto): PageFilterState {
  return stateFrom({ from: acquisitionTimeAfter, to: acquisitionTimeBefore, amount, unit });
}

export function preferredMapFilters(preferences: UserPreferencesDto): PageFilterState {
  return stateFrom({
    from: preferences.mapAcquisitionTimeFrom,
    to: preferences.mapAcquisitionTimeTo,
    amount: preferences.mapMostRecentAmount,
    unit: preferences.mapMostRecentUnit,
  });
}
