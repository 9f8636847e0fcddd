/*
 * Makes filter definitions whose onChange handlers translate a chosen value into request fields
 * and merge them into one shared signal. Rows are never tested here; the changed signal is what
 * leads to a new request. A cleared filter writes undefined into its fields, and such fields
 * vanish when requestFor copies the request through JSON.
 */
import type { WritableSignal } from '@angular/core';
import { DateTime } from 'luxon';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { EventRequestDto } from '#common/records/events/event-request';
import type { DatatableFilter } from '#web/table/filters/datatable-filter';
import { maxLastRecords, type MinMaxFilterValue, type TimeFilterValue } from '#web/table/filters/filter-values';

export type EventFilter = DatatableFilter<AnyEventDto>;
export type FilterState = WritableSignal<EventRequestDto>;

type ListField = 'originCodes' | 'statusSearch' | 'extendedMessageTypes' | 'fixTypeSearch' | 'mortalityStatusCodes';

/**
 * The keys are case-sensitive: a capital M stands for months. The values are the unit names that
 * Luxon expects.
 */
const recentUnits = { h: 'hours', d: 'days', w: 'weeks', M: 'months', y: 'years' } as const;

/** A recent window is measured now, and does not move along. */
function timeWindow({ mode, start, end, recent }: TimeFilterValue = {}): (string | undefined)[] {
  // Fixed bounds pass through unchanged, and either one may be missing, which leaves that side
  // unset.
  if (mode === 'utc' || mode === 'lmt') return [start, end];
  // An unfinished choice, such as a unit without a number or a number of 0, gives an empty list.
  // Both bounds are then undefined, which clears the filter.
  if (mode !== 'recent' || !recent?.value || !recent.unit) return [];
  // Both ends come from one reading of the clock, so the window has exactly the chosen length: 3
  // and 'd' at noon UTC on the 10th run from noon on the 7th to noon on the 10th.
  const now = DateTime.utc();
  return [now.minus({ [recentUnits[recent.unit]]: recent.value }).toISO(), now.toISO()];
}

/** Makes table filters that leave the rows alone and write their values into a request for the server. */
export class RequestFilters {
  constructor(private readonly state: FilterState) {}

  time(title: string, axis: 'UTC' | 'SCTS' | 'DTS'): EventFilter {
    return {
      title,
      type: 'time',
      onChange: (value) => {
        // Both bounds are written together, so an old one cannot stay behind. Axis 'DTS' fills
        // afterDTS and beforeDTS.
        const [after, before] = timeWindow(value);
        this.merge({ [`after${axis}`]: after, [`before${axis}`]: before });
      },
    };
  }

  /** The options are given by label. */
  anyOf<Field extends ListField>(
    title: string,
    field: Field,
    options: Record<string, NonNullable<EventRequestDto[Field]>[number]>,
  ): EventFilter {
    return {
      title,
      type: 'multi-select',
      options: Object.entries(options).map(([label, item]) => ({ label, item })),
      // An empty selection is stored as undefined, not as an empty list, so that it means no
      // filter.
      onChange: (items) => this.merge({ [field]: items?.length ? items : undefined }),
    };
  }

  /**
   * The callback also gets undefined when the flag is not set, and has to return fields for that
   * case too.
   */
  flag(title: string, toFields: (isOn: boolean | undefined) => EventRequestDto, defaultValue?: boolean): EventFilter {
    return { title, type: 'boolean', defaultValue, onChange: (isOn) => this.merge(toFields(isOn)) };
  }

  lastX(): EventFilter {
    return {
      title: 'Last X Records',
      type: 'integer',
      options: { prefix: 'Last', suffix: 'records', min: 1, max: maxLastRecords },
      onChange: (lastX) => this.merge({ lastX }),
    };
  }

  origin(): EventFilter {
    return this.anyOf('Origin', 'originCodes', {
      Terminal: 'TERMINAL',
      Iridium: 'IRIDIUM',
      'GSM-FTP': 'GSM_FTP',
      'GSM-SMS': 'GSM_SMS',
      'Device Download': 'COLLAR',
      Globalstar: 'GLOBALSTAR',
      IoT: 'NB_IOT',
    });
  }

  coordinates(): EventFilter {
    return {
      title: 'Coordinates',
      type: 'minMax',
      options: {
        lat: { label: 'Latitude [deg]', min: -90, max: 90 },
        lon: { label: 'Longitude [deg]', min: -180, max: 180 },
        alt: { label: 'Altitude [m]', min: -10000, max: 50000 },
      },
      onChange: (box) => {
        // With no box, or with one axis missing, the limits concerned become undefined and are
        // cleared.
        const { lat, lon, alt }: Partial<MinMaxFilterValue> = box ?? {};
        this.merge({
          minLatitude: lat?.min,
          maxLatitude: lat?.max,
          minLongitude: lon?.min,
          maxLongitude: lon?.max,
          minAltitude: alt?.min,
          maxAltitude: alt?.max,
        });
      },
    };
  }

  fenceStatus(): EventFilter {
    return {
      title: 'VF Status',
      type: 'single-select',
      options: [
        { label: 'within bounds', item: true },
        { label: 'out of bounds', item: false },
      ],
      // Here false is a real choice, out of bounds, and only undefined means no filter.
      onChange: (vfEntered: boolean | undefined) => this.merge({ vfEntered }),
    };
  }

  /** What only a local database can answer. */
  local(): EventFilter[] {
    return [this.flag('Only Local', (onlyLocal) => ({ onlyLocal })), this.time('Download Time', 'DTS')];
  }

  /**
   * Fields that are not named keep their value, so filters do not disturb each other. An undefined
   * field still overwrites the old value, which is how a filter is cleared.
   */
  private merge(fields: EventRequestDto): void {
    this.state.update((state) => ({ ...state, ...fields }));
  }
}
