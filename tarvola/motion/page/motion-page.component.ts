/*
 * Joins the list of recordings, the row selection and the views of the selected rows. Rows come
 * from the session service, and the ids chosen in the table narrow them to the selected groups.
 * Those groups decide which tabs are open to the user, and an effect hands their ids to the data
 * service. A second effect turns a wish left by another page into the table's initial selection
 * once matching rows have arrived.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { AppInfoService } from '#web/core/services/app-info.service';
import { LayoutWithSidebarComponent } from '#web/shared/layout/layout-with-sidebar/layout-with-sidebar.component';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { MotionGraphComponent } from '../charts/graph/motion-graph.component';
import { MotionScatterComponent } from '../charts/scatter/motion-scatter.component';
import { MotionDataService } from '../data/motion-data.service';
import { MotionExportComponent } from '../export/motion-export.component';
import { MotionFileService } from '../files/motion-file.service';
import { MotionTableComponent } from '../raw-table/motion-table.component';
import type { MotionSessionGroup } from '../sessions/motion-session-group';
import { MotionSessionService } from '../sessions/motion-session.service';
import { type SideTab, SideTabsComponent } from '../side-tabs/side-tabs.component';
import { enclosingWindow } from '../time/time-span';
import { MotionPagePreset, motionTableId } from './motion-page-preset';
import { motionColumns, motionFilters, sessionCountColumn } from './motion-table-parts';

type Tab = 'Graph' | 'Scatter' | 'Table' | 'Export';

/** The recordings of the motion folder, with charts, samples and exports of the selected ones. */
@Component({
  selector: 'desktop-motion-page',
  imports: [
    DatatableComponent,
    LayoutWithSidebarComponent,
    MotionExportComponent,
    MotionGraphComponent,
    MotionScatterComponent,
    MotionTableComponent,
    SideTabsComponent,
  ],
  providers: [TableSelectionService],
  templateUrl: './motion-page.component.html',
  styles: ':host { display: block; height: 100% }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MotionPageComponent {
  protected readonly sessionService = inject(MotionSessionService);
  protected readonly dataService = inject(MotionDataService);
  private readonly fileService = inject(MotionFileService);
  /**
   * Provided by this component, so each opened page starts with a selection of its own.
   */
  private readonly selection = inject<TableSelectionService<string>>(TableSelectionService);
  private readonly preset = inject(MotionPagePreset);
  private readonly appInfo = inject(AppInfoService);

  private readonly initialSelection = signal<string[] | undefined>(undefined);
  protected readonly selectedGroups = computed(() =>
    this.sessionService.tableData().filter(({ id }) => this.selection.isSelected(id)),
  );

  protected readonly tabs = computed((): SideTab<Tab>[] => [
    { label: 'Graph' },
    { label: 'Scatter' },
    {
      label: 'Table',
      disabledReason: this.selectedGroups().length === 1 ? '' : 'Select a single row to view the table',
    },
    { label: 'Export', disabledReason: exportDisabledReason(this.selectedGroups()) },
  ]);

  protected readonly tab = linkedSignal<SideTab<Tab>[], Tab>({
    source: this.tabs,
    // Keeps the open tab as long as it is enabled, and otherwise falls back to Graph. If Table is
    // open and a second row is selected, Table gets a disabledReason and the page shows Graph. An
    // empty reason counts as enabled.
    computation: (tabs, previous) =>
      tabs.find(({ label, disabledReason }) => label === previous?.value && !disabledReason)?.label ?? 'Graph',
  });

  /**
   * Built once, outside config, so the column objects stay the same when config is computed again
   * for new rows or a new badge.
   */
  private readonly columns = [
    ...motionColumns((id, color) => this.sessionService.updateColor(id, color)),
    ...(this.appInfo.isDevelop ? [sessionCountColumn] : []),
  ];

  protected readonly config = computed((): DatatableConfig<MotionSessionGroup> => ({
    uniqueId: motionTableId,
    title: 'Motion Data',
    compact: true,
    columns: this.columns,
    // Picking a colour replaces the row object but not its id, so the row is still recognised as
    // the same one.
    trackBy: (_, { id }) => id,
    pagination: { internal: true, defaultSize: 50 },
    search: { internal: true },
    sort: { internal: true, initial: { column: 'startDate', direction: 'desc' } },
    select: { multi: 'id', hideHeaderCheckbox: true, initial: this.initialSelection() },
    csvExport: true,
    csvExportHintText:
      'This export does not include raw motion data, only the current table view. Full data is available in the file details.',
    filter: {
      filters: motionFilters(enclosingWindow(this.sessionService.tableData())),
      position: 'left',
      width: 200,
      saveStateInSession: true,
      toggleOnSelection: true,
    },
    headerIconButtons: [
      {
        icon: 'cloud_download',
        hoverText: 'Shared Motion Files',
        doHide: !this.appInfo.isDesktop,
        badge: this.fileService.unDownloadedSharedFiles().length || undefined,
        onClick: () => void this.fileService.openSharepointFilesDialog(),
      },
      {
        icon: 'add',
        hoverText: 'Import .bin files e.g. ACC_Collar12345.binv2 or .csv from Tessary X',
        doHide: !this.appInfo.isDesktop && !this.appInfo.isMobile,
        onClick: () => this.importFiles(),
      },
    ],
  }));

  constructor() {
    // The session service outlives the page, so rows from an earlier visit are shown again without
    // a new load.
    if (this.sessionService.tableData().length === 0) this.sessionService.load();
    if (this.fileService.sharepointFiles().length === 0) this.fileService.loadSharepointFiles();
    // Reading tableData() makes this run again when the list arrives. After a match the stored
    // wish is gone and later runs get an empty list, which must not overwrite the initial
    // selection already set.
    effect(() => {
      const ids = this.preset.takeSelection(this.sessionService.tableData());
      if (ids.length > 0) this.initialSelection.set(ids);
    });
    // A picked colour also makes new groups, so select() can be called again with unchanged ids.
    effect(() => {
      const ids = this.selectedGroups().map(({ id }) => id);
      // Without untracked, tab() would become a dependency, and opening Export with nothing
      // selected would at once lead back to Graph.
      untracked(() => {
        this.dataService.select(ids);
        // Export has no disabledReason for an empty selection, so the fallback in tab would not
        // leave it. Scatter is the one tab that stays open without selected rows.
        if (ids.length === 0 && this.tab() !== 'Scatter') this.tab.set('Graph');
      });
    });
    // The data service is not provided by this component, so it has to be emptied when the page
    // goes away.
    inject(DestroyRef).onDestroy(() => this.dataService.clear());
  }

  /**
   * Group ids survive a reload, so a selection left in place would still match the rows after the
   * import. The data is cleared directly because the effect on the selection runs only later.
   */
  private importFiles(): void {
    this.selection.clearSelection();
    this.dataService.clear();
    this.fileService.importFiles();
  }
}

/**
 * Compares every group with the first. An empty selection gives an empty reason, since some() then
 * never reads groups[0]. The collar is checked first, so groups that differ in both collar and
 * type get the collar message.
 */
function exportDisabledReason(groups: readonly MotionSessionGroup[]): string {
  if (groups.some(({ collarId }) => collarId !== groups[0].collarId)) {
    return 'Different collars selected. Export only works for data of the same collar.';
  }
  return groups.some(({ dataType }) => dataType !== groups[0].dataType)
    ? 'Different data types selected. Export only works for data of the same type.'
    : '';
}
