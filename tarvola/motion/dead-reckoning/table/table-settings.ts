/*
 * Holds the resolutions and the page size as signals, each starting from the number in session
 * storage or else from its default. `setting` makes the signal and also the filter entry whose
 * change handler writes to it. The constructor then stores the starting numbers.
 */
import { inject, signal, type WritableSignal } from '@angular/core';
import { SessionStorageService } from '#web/core/storage/session-storage.service';
import { memberOf } from '#web/shared/objects/member-of';
import type { DatatableFilter } from '#web/table/filters/datatable-filter';
import { filterStateKey, type IntegerFilterOptions } from '#web/table/filters/filter-values';
import type { PathRow } from './path-rows';

export const resultsTableId = 'dead_reckoning_results_table';
export const defaultResolution = { minutes: 4, metres: 6 };

/** The numbers in the results table's filter panel. They filter nothing: the shell computes each page with them. */
export class TableSettings {
  private readonly storage = inject(SessionStorageService);
  private readonly storageKey = filterStateKey(resultsTableId);
  /**
   * Filled by `setting`, as is `filters`, so both must stand above the fields that call it:
   * initialisers run from top to bottom, and the constructor body after them.
   */
  private readonly startValues: Record<string, number> = {};

  readonly filters: DatatableFilter<PathRow>[] = [];
  readonly gpsFixesPerPage = this.setting('GPS Fixes per page', 2, { min: 2, max: 10 });
  readonly timeResolution = this.setting('Time resolution', defaultResolution.minutes, {
    min: 1,
    max: 10,
    suffix: 'min',
  });
  readonly distanceResolution = this.setting('Distance resolution', defaultResolution.metres, {
    min: 1,
    max: 100,
    suffix: 'm',
  });

  constructor() {
    // The panel shows what is stored, so a field that was left empty gets its default back.
    this.storage.set(this.storageKey, this.startValues);
  }

  private setting(title: string, defaultValue: number, options: IntegerFilterOptions): WritableSignal<number> {
    // Anything stored that is not a number, such as an emptied field, gives way to the default.
    const stored = memberOf(this.storage.getParsed(this.storageKey), title);
    const value = signal(typeof stored === 'number' ? stored : defaultValue);
    this.startValues[title] = value();
    // An emptied field reports undefined, and the signal goes back to its default.
    const onChange = (typed: number | undefined) => value.set(typed ?? defaultValue);
    this.filters.push({ type: 'integer', title, defaultValue, options, hideToggle: true, onChange });
    return value;
  }
}
