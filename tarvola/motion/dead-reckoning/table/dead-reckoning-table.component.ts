/*
 * Shows the corrected path of a session page by page, and leads from there to the map, to a date
 * or to an export. One effect asks for the number of segments and another for the current page;
 * each cancels its request when something it read changes. Pages are counted in segments, while
 * dates are looked up among fixes. The two fit together because `fixDays` follows the path, so a
 * fix's index there is also the index of the segment that begins at it.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { MatDatepicker, MatDatepickerModule } from '@angular/material/datepicker';
import type { DateTime } from 'luxon';
import { finalize, forkJoin, map, noop } from 'rxjs';
import { clamp } from '#common/clamp';
import type { DrCalibrationDto } from '#common/records/motion/calibration';
import type { DrPathDto, DrSessionDto } from '#common/records/motion/dead-reckoning';
import { RoadService } from '#web/core/bridge/road.service';
import { LoadedValue } from '#web/core/requests/loaded-value';
import { runNow } from '#web/core/requests/run-now';
import { EndingService, runningExport } from '#web/core/services/ending.service';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { CalendarHeaderDirective } from '#web/shared/inputs/calendar-header/calendar-header.directive';
import { columnsNamed, headerNameOf } from '#web/table/config/column-values';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { pickerDay } from '../../time/day-range-field/day-range-field.component';
import { firstIndex } from '../../time/first-index';
import { minute, utcDay } from '../../time/time-span';
import { DeadReckoningControlService } from '../dead-reckoning-control.service';
import { DeadReckoningSessionService } from '../dead-reckoning-session.service';
import { windowOfFixes } from '../fixes';
import { DeadReckoningExportDialogComponent } from './dead-reckoning-export-dialog.component';
import { pathColumns, type PathRow, pathRows, rowTint } from './path-rows';
import { resultsTableId, TableSettings } from './table-settings';

/**
 * The day of each fix that the stored path runs through. Others may have come since. Calibrations share their border fix,
 * and one may have only a part of its path.
 */
function daysOfPath(calibrations: readonly (DrCalibrationDto | undefined)[]): string[] {
  // All but the last calibration leave out their closing fix, since the next one begins with it.
  // Fixes at 0, 12, 24 and at 24, 36, 48 hours, with two segments each, give the days of 0, 12 and
  // then 24, 36, 48.
  return calibrations.flatMap((calibration, index) => {
    // A calibration that was not found adds no days.
    const { fixTimes = [], dataCount = 0 } = calibration ?? {};
    const isLast = index === calibrations.length - 1;
    // A run of `dataCount` segments touches one fix more than that. Cutting by this count leaves
    // out fixes that the path has not reached.
    return fixTimes.slice(0, isLast ? dataCount + 1 : dataCount).map(utcDay);
  });
}

/** The corrected path as points. A page is a run of consecutive fixes, which the shell computes on request. */
@Component({
  selector: 'desktop-dead-reckoning-table',
  imports: [CalendarHeaderDirective, DatatableComponent, MatDatepickerModule],
  templateUrl: './dead-reckoning-table.component.html',
  styleUrl: './dead-reckoning-table.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeadReckoningTableComponent {
  /** Its record changes when the list is loaded again. For another session the page makes another table. */
  readonly session = input.required<DrSessionDto>();

  readonly switchToMap = output();

  private readonly sessionService = inject(DeadReckoningSessionService);
  private readonly control = inject(DeadReckoningControlService);
  private readonly dialogService = inject(DialogService);
  private readonly road = inject(RoadService);
  private readonly ending = inject(EndingService);
  private readonly table = viewChild.required(DatatableComponent);
  private readonly picker = viewChild.required(MatDatepicker);

  private readonly settings = new TableSettings();
  /**
   * Four fixes enclose three segments. The lower bound of 1 keeps the page count from dividing by
   * zero.
   */
  private readonly segmentsPerPage = computed(() => Math.max(1, this.settings.gpsFixesPerPage() - 1));
  private readonly totalCount = signal(0);
  /**
   * A last page that is only partly filled counts too: 10 segments at 3 per page make 4 pages.
   */
  protected readonly pageCount = computed(() => Math.ceil(this.totalCount() / this.segmentsPerPage()));
  /**
   * Another page size puts other fixes on each page, so the table returns to the first one. The
   * session is left out of the source on purpose of this rule: a reloaded record keeps the page.
   */
  protected readonly pageIndex = linkedSignal({ source: this.segmentsPerPage, computation: () => 0 });

  protected readonly isLoading = signal(false);
  private readonly paths = signal<DrPathDto[]>([]);
  protected readonly tableData = computed(() => pathRows(this.paths()));
  /**
   * From the first to the last fix of the loaded page, for showing it on the map. Absent while the
   * page is empty.
   */
  private readonly currentPageRange = computed(() =>
    windowOfFixes(this.paths().flatMap(({ startPosition, endPosition }) => [startPosition, endPosition])),
  );

  private readonly fixDays = new LoadedValue({
    params: this.session,
    // `forkJoin` gives the calibrations in the order they were asked for, whichever answer comes
    // first. `daysOfPath` relies on that order to find the last one.
    load: ({ calibrations }) =>
      forkJoin(calibrations.map(({ id }) => this.control.getCalibrationById(id))).pipe(map(daysOfPath)),
    empty: [],
  }).value;
  protected readonly hasFixes = (date: DateTime | null) => this.fixDays().includes(date?.toISODate() ?? '');
  /**
   * The days follow the path, so the two ends of the list limit the calendar.
   */
  protected readonly pickableDays = computed(() => {
    const days = this.fixDays();
    return days.length > 0 ? { first: pickerDay(days[0]), last: pickerDay(days[days.length - 1]) } : undefined;
  });

  protected readonly config: DatatableConfig<PathRow> = {
    uniqueId: resultsTableId,
    columns: pathColumns,
    compact: true,
    hideCompactModeIcon: true,
    disableSort: true,
    pagination: { defaultSize: 1, hidePageSize: true },
    rowStyle: (row) => ({ background: rowTint(row) }),
    filter: {
      filters: this.settings.filters,
      position: 'left',
      width: 180,
      isCollapsed: true,
      saveStateInSession: true,
      keepsPage: true,
    },
    headerIconButtons: [
      {
        icon: 'visibility',
        hoverText: 'Show this page on map',
        // While another page loads, `paths` still holds the former one, and its range would lead
        // the map to the wrong place.
        isDisabled: () => !this.currentPageRange() || this.isLoading(),
        onClick: () => this.showPageOnMap(),
      },
      {
        icon: 'calendar_month',
        hoverText: 'Jump to date',
        isDisabled: () => !this.pickableDays(),
        onClick: () => this.picker().open(),
      },
      {
        icon: 'file_download',
        hoverText: 'Export to .csv',
        isDisabled: this.isLoading,
        onClick: () => this.openExportDialog(),
      },
    ],
  };

  constructor() {
    // A failed count leaves the former total standing, and with it the page count.
    effect((onCleanup) => {
      const load = this.control
        .getDataCount(this.session())
        .subscribe({ next: (count) => this.totalCount.set(count ?? 0), error: noop });
      onCleanup(() => load.unsubscribe());
    });
    // `loadPage` reads the session, page and resolution while the effect runs, which makes them
    // its dependencies. The cleanup comes before the next load, so `finalize` of the cancelled
    // request sets `isLoading` to false before the new one sets it to true.
    effect((onCleanup) => {
      const load = this.loadPage();
      onCleanup(() => load.unsubscribe());
    });
  }

  /**
   * Opens the page of the first fix on or after the picked day. ISO days can be compared as text
   * because they sort like dates.
   */
  protected onJumpToDate(date: DateTime | null): void {
    const day = date?.toISODate();
    if (!day) return;
    const index = firstIndex(this.fixDays(), (fixDay) => fixDay >= day);
    // The path's final fix begins no segment: with 4 segments at one per page it has index 4 and
    // is held to page 3. The inner maximum gives page 0, not -1, while there are no pages.
    this.pageIndex.set(clamp(Math.floor(index / this.segmentsPerPage()), 0, Math.max(0, this.pageCount() - 1)));
  }

  /**
   * The settings hold minutes, but the request takes milliseconds. The caller owns the returned
   * subscription and has to end it.
   */
  private loadPage() {
    const resolution = { time: this.settings.timeResolution() * minute, distance: this.settings.distanceResolution() };
    this.isLoading.set(true);
    return this.control
      .getData(this.session(), this.pageIndex(), resolution, this.segmentsPerPage())
      .pipe(finalize(() => this.isLoading.set(false)))
      .subscribe({
        next: (paths) => this.paths.set(paths ?? []),
        // Clears the rows, so that the former page does not stand under the new page number.
        error: (error) => {
          console.error('Error loading DR table data:', error);
          this.paths.set([]);
        },
      });
  }

  /**
   * The range is set before the switch, because the map view takes its first window from it.
   */
  private showPageOnMap(): void {
    this.sessionService.activeZoomRange.set(this.currentPageRange());
    this.switchToMap.emit();
  }

  private openExportDialog(): void {
    const table = this.table();
    this.dialogService.open(DeadReckoningExportDialogComponent, {
      data: {
        session: this.session(),
        resolution: { time: this.settings.timeResolution(), distance: this.settings.distanceResolution() },
        // Passed as a function, so that the dialog reads the displayed columns anew after each
        // change. A column's own CSV header comes before its table header.
        getColumns: () =>
          columnsNamed(table.columnService.displayColumns(), pathColumns).map((column) => ({
            fieldName: column.fieldName,
            headerName: column.csvHeader ?? headerNameOf(column),
          })),
        onEditColumns: () => table.editColumns(),
      },
      config: { width: '28rem' },
      // The request that the dialog closes with goes to the shell as it is.
      afterConfirm: (options) =>
        runNow(this.ending.during(() => this.road.shell.deadReckoning.csvExport(options), runningExport)),
    });
  }
}
