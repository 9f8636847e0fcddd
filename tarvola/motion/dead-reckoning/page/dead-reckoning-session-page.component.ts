/*
 * Lets the user pick a session in the table and work on it in the tabs of a sidebar. The table's
 * selection holds a row key, which is looked up in the rows derived from the session service; the
 * tabs, the tab to start with and the fixes to load follow from the session found. While the
 * control service is working, the table refuses another choice and an effect selects the session
 * being worked on.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, linkedSignal, untracked } from '@angular/core';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { LayoutWithSidebarComponent } from '#web/shared/layout/layout-with-sidebar/layout-with-sidebar.component';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { MotionPagePreset } from '../../page/motion-page-preset';
import { collarIdFilter, minDurationFilter } from '../../sessions/session-filters';
import { type SideTab, SideTabsComponent } from '../../side-tabs/side-tabs.component';
import { day } from '../../time/time-span';
import { DeadReckoningAnimalComponent } from '../animal/dead-reckoning-animal.component';
import { DeadReckoningCalibrationComponent } from '../calibration/dead-reckoning-calibration.component';
import { DeadReckoningControlService } from '../dead-reckoning-control.service';
import { DeadReckoningSessionService, sessionKey } from '../dead-reckoning-session.service';
import { DeadReckoningResultsComponent } from '../results/dead-reckoning-results.component';
import { DeadReckoningTableComponent } from '../table/dead-reckoning-table.component';
import { durationField, sessionColumns, type SessionRow } from './session-columns';

type Tab = 'Animal' | 'Calibration' | 'Map' | 'Table';

const chooseDataFirst = 'Please select a timespan first';
const highlightStyle = { background: 'var(--color-info-fill)', 'box-shadow': 'inset 4px 0 var(--color-info-border)' };

/** The stretches in which a collar's two recordings overlap with GPS fixes, and the way from one of them to its path. */
@Component({
  selector: 'desktop-dead-reckoning-session-page',
  imports: [
    DatatableComponent,
    DeadReckoningAnimalComponent,
    DeadReckoningCalibrationComponent,
    DeadReckoningResultsComponent,
    DeadReckoningTableComponent,
    LayoutWithSidebarComponent,
    SideTabsComponent,
  ],
  providers: [TableSelectionService],
  templateUrl: './dead-reckoning-session-page.component.html',
  styles: ':host { display: block; height: 100% }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeadReckoningSessionPageComponent {
  protected readonly sessionService = inject(DeadReckoningSessionService);
  private readonly control = inject(DeadReckoningControlService);
  private readonly provider = inject(DesktopFrontendProviderService);
  private readonly selection = inject<TableSelectionService<string>>(TableSelectionService);
  private readonly motionPage = inject(MotionPagePreset);

  /**
   * The key is stored on the row because selection, row tracking and highlighting go by it. These
   * rows are new objects after each change of the service's data, so compare keys, not rows.
   */
  protected readonly tableData = computed(() =>
    this.sessionService.tableData().map((session): SessionRow => ({ ...session, key: sessionKey(session) })),
  );
  /**
   * Undefined without a selection, and also when the selected key is not among the loaded rows.
   */
  protected readonly selectedSession = computed(() =>
    this.tableData().find(({ key }) => key === this.selection.singleSelectionSignal()),
  );
  private readonly hasCalibrations = computed(() => Boolean(this.selectedSession()?.calibrations.length));
  private readonly hasResults = computed(() => this.selectedSession()?.calibrations.some(({ dataCount }) => dataCount));

  /** Changes when the sidebar has to start afresh: for another session, and when its data is chosen or cleared. */
  private readonly subject = computed(() => `${sessionKey(this.selectedSession())} ${this.hasCalibrations()}`);

  /** Changes when the selection has other fixes, also because a synchronisation or a device has brought more. */
  private readonly fixesKey = computed(() => `${this.subject()} ${this.selectedSession()?.numberOfPositions}`);

  /**
   * The user's choice of tab holds until the subject changes. The computation also reads
   * hasCalibrations(), but that is part of the subject, so it causes no further resets.
   */
  protected readonly tab = linkedSignal<string, Tab>({
    source: this.subject,
    computation: () => (this.hasCalibrations() ? 'Calibration' : 'Animal'),
  });

  protected readonly tabs = computed((): SideTab<Tab>[] => {
    const isWorking = this.control.isWorking();
    // Names the step that is missing first: without calibrations the data has to be chosen, and
    // with them it is the results that are lacking.
    const whyNoResults = this.hasCalibrations() ? 'No results generated' : chooseDataFirst;
    const resultsTooltip = this.hasResults() ? '' : whyNoResults;
    const isResultsTabActive = this.tab() === 'Map' || this.tab() === 'Table';
    // Animal and Calibration exclude each other at the start: Animal is listed until there is a
    // calibration, and Calibration stays disabled while Animal is the open tab. Running work
    // disables Table outright, whereas Map stays open if there are results, with a note on the
    // Calibration tab that it may be slow.
    return [
      ...(this.hasCalibrations() ? [] : [{ label: 'Animal' as const }]),
      {
        label: 'Calibration',
        disabledReason: this.tab() === 'Animal' ? chooseDataFirst : '',
        busyNote: isWorking && isResultsTabActive ? 'map may be slow to respond' : '',
      },
      { label: 'Map', disabledReason: resultsTooltip },
      { label: 'Table', disabledReason: isWorking ? 'Table unavailable while calibration is running' : resultsTooltip },
    ];
  });

  /**
   * Marks the row last shown on the map. A change of the selection clears it, and the selected key
   * itself is not used, hence the unknown source type.
   */
  private readonly highlightedSessionKey = linkedSignal<unknown, string | undefined>({
    source: this.selection.singleSelectionSignal,
    computation: () => undefined,
  });

  protected readonly config: DatatableConfig<SessionRow> = {
    uniqueId: 'dr_session_table',
    title: 'Dead Reckoning Data',
    compact: true,
    columns: sessionColumns({
      showOnMap: ({ key, collarId, startDate, endDate }) => {
        this.highlightedSessionKey.set(key);
        void this.provider.openMapModal({ id: collarId }, startDate, endDate);
      },
      viewMotionData: ({ collarId, accSession, magSession }) =>
        this.motionPage.open(collarId, [accSession.startDate, magSession.startDate]),
      assignAnimal: ({ collarId }) => this.provider.assignAnimal(collarId),
    }),
    pagination: { internal: true, defaultSize: 20 },
    search: { internal: true },
    sort: { internal: true, initial: { column: durationField, direction: 'desc' } },
    select: { single: 'key', canSelect: () => !this.control.isWorking() },
    filter: {
      filters: [collarIdFilter('Collar ID'), minDurationFilter(day)],
      position: 'left',
      width: 200,
      toggleOnSelection: true,
    },
    trackBy: (_, { key }) => key,
    rowStyle: ({ key }) => (key === this.highlightedSessionKey() ? highlightStyle : undefined),
  };

  constructor() {
    // Loads the sessions at the start and again when the signal for assigning an animal changes.
    // Running load() untracked keeps signals that it reads from triggering another load.
    effect(() => {
      this.provider.assignAnimalSignal();
      untracked(() => this.sessionService.load());
    });
    // The method reads its signals inside this effect, so it is tried again when a load ends, the
    // rows change or the status names another calibration.
    effect(() => this.autoSelectWorkingSession());
    effect(() => {
      // The key alone triggers this effect. If selectedSession() were tracked, each progress
      // update would bring a new row object, clear the zoom range and load the same fixes again.
      this.fixesKey();
      untracked(() => {
        this.sessionService.activeZoomRange.set(undefined);
        this.sessionService.loadPositions(this.selectedSession());
      });
    });
  }

  /**
   * Selects the row that owns the calibration being worked on, for instance when the page is
   * opened during a run. It holds back while sessions are loading, as the rows may not contain
   * that session yet.
   */
  private autoSelectWorkingSession(): void {
    if (!this.control.isWorking() || this.sessionService.isLoading()) return;
    const { calibrationId } = this.control.status();
    const row = this.tableData().find(({ calibrations }) => calibrations.some(({ id }) => id === calibrationId));
    // Skipping a row that is already selected avoids needless selection events. The change itself
    // is untracked so that the effect does not come to depend on the selection model's internals.
    if (row && !this.selection.isSingleSelected(row.key)) {
      untracked(() => this.selection.singleSelection.select(row.key));
    }
  }
}
