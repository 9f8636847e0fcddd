/*
 * Shows the samples of one group page by page, loading only the time span of the open page. When a
 * group arrives, one effect looks for its first sample, which becomes the origin of the page
 * borders. From the origin and the page size a SamplePages is computed, and a second effect loads
 * the page at the current index. If that page is empty, the index may move to a page that has
 * samples, which runs the second effect again.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { catchError, finalize, map, type Observable, of, switchMap, tap } from 'rxjs';
import type { MotionDataResponse } from '#common/records/motion/motion-data';
import { RoadService } from '#web/core/bridge/road.service';
import { Translator } from '#web/shared/format/translator';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent, type DatatablePageEvent } from '#web/table/datatable/datatable.component';
import { noTemperature, valueText } from '../data/data-piece';
import type { MotionSessionGroup } from '../sessions/motion-session-group';
import { isoText, minute, spanOf } from '../time/time-span';
import { type SamplePage, SamplePages } from './sample-pages';

interface SampleRow {
  time: number;
  x: number;
  y: number;
  z: number;
  temperature?: number;
}

/**
 * How far past the start of the first session the first sample is looked for.
 */
const firstSampleSearch = 5 * minute;
const nearestSampleSearch = 10 * minute;
const initialPageSize = 100;

const config: DatatableConfig<SampleRow> = {
  uniqueId: 'motion_tarvola',
  compact: true,
  disableSort: true,
  pagination: { defaultSize: initialPageSize },
  columns: [
    { columnId: 1, fieldName: 'time', translator: ({ time }) => Translator.utcDateWithMillies(isoText(time)) },
    ...(['x', 'y', 'z'] as const).map((axis, index) => ({
      columnId: 2 + index,
      fieldName: axis,
      translator: (row: SampleRow) => valueText(row[axis]),
      compactModeSize: 7,
    })),
    {
      columnId: 5,
      fieldName: 'temperature',
      headerName: 'Temperature[°C]',
      // The noTemperature marker and a missing value both give an empty cell, while a real 0 is
      // still shown because ?? replaces only null and undefined.
      translator: ({ temperature }) => (temperature === noTemperature ? '' : (temperature ?? '')),
      compactModeSize: 7,
    },
  ],
};

/** Every sample of one group. A page asks only for its own time, so a recording of any length can be paged. */
@Component({
  selector: 'desktop-motion-table',
  imports: [DatatableComponent],
  template: `
    <table-datatable
      [datatableConfig]="config"
      [data]="rows()"
      [dataCount]="pages()?.dataCount ?? 0"
      [isLoading]="isLoading()"
      [pageIndex]="pageIndex()"
      (pageChanged)="onPageChanged($event)"
    />
  `,
  styles: ':host { display: block; height: 100% }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MotionTableComponent {
  readonly sessionGroup = input.required<MotionSessionGroup>();

  private readonly road = inject(RoadService);
  private readonly snackbar = inject(SnackbarService);

  protected readonly config = config;
  /**
   * Rows and page index depend on this string rather than on the group object, so they reset for
   * another group but not for a new colour.
   */
  private readonly groupId = computed(() => this.sessionGroup().id);
  protected readonly rows = linkedSignal({ source: this.groupId, computation: (): SampleRow[] => [] });
  protected readonly pageIndex = linkedSignal({ source: this.groupId, computation: () => 0 });
  protected readonly isLoading = signal(false);
  private readonly pageSize = signal(initialPageSize);
  /**
   * A plain field, not a signal, so reading it in loadPage does not make the loading effect depend
   * on it.
   */
  private isGoingBack = false;

  /** A new colour makes a new row of the same recording. */
  private readonly group = computed(() => this.sessionGroup(), {
    // updateColor copies the row but keeps its sessions array, so the origin is not searched
    // again. A reloaded list has new arrays and does start a new search.
    equal: (first, second) => first.sessions === second.sessions,
  });
  private readonly origin = signal<{ group: MotionSessionGroup; time: number } | undefined>(undefined);
  /**
   * The origin of the previous group stays set while the next search runs. Comparing the ids keeps
   * its borders from being used for the new group. A new page size cuts new pages from the same
   * origin.
   */
  protected readonly pages = computed(() => {
    const origin = this.origin();
    return origin?.group.id === this.groupId()
      ? new SamplePages(origin.group, origin.time, this.pageSize())
      : undefined;
  });

  constructor() {
    effect((onCleanup) => {
      const load = this.whileLoading(this.findOrigin(this.group()));
      onCleanup(() => load.unsubscribe());
    });
    effect((onCleanup) => {
      const pages = this.pages();
      const page = pages?.page(this.pageIndex());
      // An index past the last page goes back to the first. The same happens while there are no
      // pages yet.
      if (!pages || !page) return this.pageIndex.set(0);
      const load = this.whileLoading(this.loadPage(pages, page));
      onCleanup(() => load.unsubscribe());
    });
  }

  protected onPageChanged({ pageIndex, pageSize }: DatatablePageEvent): void {
    // Must be read before pageIndex is overwritten, as it compares the new index with the old one.
    this.isGoingBack = pageIndex < this.pageIndex();
    this.pageSize.set(pageSize);
    this.pageIndex.set(pageIndex);
  }

  /**
   * Relies on a group having at least one session. If no sample is found for a newly opened group,
   * pages stays undefined and the table stays empty.
   */
  private findOrigin(group: MotionSessionGroup): Observable<unknown> {
    const [session] = group.sessions;
    const { start } = spanOf(session);
    return this.samplesOf({ session, start, end: start + firstSampleSearch }).pipe(
      tap(([first]) => {
        if (first) this.origin.set({ group, time: first.time });
        else this.snackbar.error('no initial data found');
      }),
    );
  }

  /** A page inside a gap of the recording leads to the nearest sample in the direction of the step, if that is near. */
  private loadPage(pages: SamplePages, page: SamplePage): Observable<unknown> {
    const { isGoingBack } = this;
    const beyond = isGoingBack
      ? { start: page.start - nearestSampleSearch, end: page.start }
      : { start: page.end, end: page.start + nearestSampleSearch };
    return this.samplesOf(page).pipe(
      tap(this.rows.set),
      switchMap((rows) => (rows.length > 0 ? [] : this.samplesOf({ ...page, ...beyond }))),
      tap((rows) => {
        // Going back, the last sample found is the nearest; going forward, the first. When the
        // page had rows, the switchMap emits nothing and this step does not run.
        const nearest = rows.at(isGoingBack ? -1 : 0);
        const index = nearest && pages.indexAt(page.session, nearest.time);
        if (index !== undefined) this.pageIndex.set(index);
      }),
    );
  }

  /**
   * Returns the samples with start ≤ time < end, inside the session's own span. A failed request
   * counts as one without samples.
   */
  private samplesOf({ session, start, end }: SamplePage): Observable<SampleRow[]> {
    // The shell leaves out the samples at exactly either end of a request.
    const recorded = spanOf(session);
    // Asking from one millisecond earlier brings in a sample exactly at start. For 1000 to 2000
    // the request runs from 999 to 2000, so 1000 is included and 2000 is not. The filter below
    // then restores the exact borders.
    const from = Math.max(Math.floor(start) - 1, recorded.start);
    const to = Math.min(Math.ceil(end), recorded.end);
    // Nothing of the session is left to ask for, for example when searching forward from its very
    // end.
    if (start >= Math.min(end, to)) return of([]);
    const responseIncludes = { xyz: true, time: true, temperature: true };
    return this.road.shell.motion
      .getData({ session, startDate: isoText(from), endDate: isoText(to), responseIncludes })
      .pipe(
        map((answer) => rowsOf(answer ?? {}).filter(({ time }) => time >= start && time < end)),
        catchError(() => of([])),
      );
  }

  /**
   * finalize also runs on unsubscribe. An effect's cleanup comes before its next run, so the
   * replaced load sets false before the new one sets true.
   */
  private whileLoading(load: Observable<unknown>) {
    this.isLoading.set(true);
    return load.pipe(finalize(() => this.isLoading.set(false))).subscribe();
  }
}

/**
 * xyz holds one array per axis, parallel to the times. Temperatures can be fewer and are spread
 * evenly: with 100 times and 4 temperatures, sample 30 takes number floor(30 * 4 / 100) = 1.
 */
function rowsOf({ xyz, time: times, temperature }: MotionDataResponse): SampleRow[] {
  if (!xyz || !times) return [];
  return Array.from(times, (time, index) => ({
    time,
    x: xyz[0][index],
    y: xyz[1][index],
    z: xyz[2][index],
    temperature: temperature?.[Math.floor((index * temperature.length) / times.length)],
  }));
}
