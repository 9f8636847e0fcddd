import { computed, Injectable, signal } from '@angular/core';
import type { FixType } from '#common/records/enumerations/event';
import type { EventRequestDto } from '#common/records/events/event-request';
import type { FixTypeMode } from '#web/table/page-filters/request/page-filter-state';

export const AT_LEAST_3D_FIX_TYPES: FixType[] = ['THREE_D_FIX_NOT_VALIDATED', 'THREE_D_FIX_VALIDATED'];

export interface MapFilterValues extends Pick<EventRequestDto, 'afterUTC' | 'beforeUTC' | 'lastX' | 'deployedOnly'> {
  fixTypeMode?: FixTypeMode;
}

const fixTypeFilters: Record<FixTypeMode, EventRequestDto> = {
  SHOW_ALL: { showInvalidPositions: true },
  HIDE_INVALID: { showInvalidPositions: false },
  AT_LEAST_3D: { showInvalidPositions: true, fixTypeSearch: AT_LEAST_3D_FIX_TYPES },
};

const mapColumns = [
  'idDevice',
  'acquisitionTime',
  'latitude',
  'longitude',
  'altitude',
  'mortalityStatus',
  'lightCondition',
];

/** The position filter that the maps of all pages share. A dialog provides one of its own. */
@Injectable({ providedIn: 'root' })
export class MapFilterService {
  private readonly range = signal<EventRequestDto>({ lastX: 50 });
  private readonly fixTypeMode = signal<FixTypeMode>('HIDE_INVALID');

  /** The caller adds the ids. */
  readonly request = computed<EventRequestDto>(() => ({
    orderBy: 'acquisitionTime',
    orderDirection: 'desc',
    page: 0,
    count: 0,
    ...this.range(),
    ...fixTypeFilters[this.fixTypeMode()],
    columnKeywordsList: mapColumns,
  }));

  onFilterChanged({ afterUTC, beforeUTC, lastX, deployedOnly, fixTypeMode }: MapFilterValues): void {
    this.range.set({ lastX, afterUTC, beforeUTC, deployedOnly });
    this.applyFixTypeMode(fixTypeMode);
  }

  applyFixTypeMode(mode: FixTypeMode | undefined): void {
    if (mode) this.fixTypeMode.set(mode);
  }

  /** Asks for the newest valid position up to the event: where the animal was then, as far as is known. */
  onSingleEvent(acquisitionTime: string): void {
    this.range.set({ beforeUTC: acquisitionTime, count: 1 });
    this.applyFixTypeMode('HIDE_INVALID');
  }

  onSingleItem(): void {
    this.onFilterChanged({ fixTypeMode: 'HIDE_INVALID' });
  }
}
