/*
 * Shows a page of commands for the collars ticked in the tree and lets the user send, copy, cancel
 * and export them. Tree, status filter, sorting and paging are signals that feed two computed
 * requests, one for the count and one for the page. Two effects hand these to the page service,
 * which holds the loaded list and count that the table shows. Sending and canceling change that
 * list directly, without waiting for a reload. The page is first asked for once the table has
 * reported its page size.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import type { Sort } from '@angular/material/sort';
import { MatTooltipModule } from '@angular/material/tooltip';
import { tap } from 'rxjs';
import type { CustomerCommandDto } from '#common/records/schedules/command';
import type { RemoteCommandModalData } from '#web/core/desktop/remote-command-modal-data';
import { loadInto } from '#web/core/requests/load-into';
import { runNow } from '#web/core/requests/run-now';
import { MobileService } from '#web/core/services/mobile.service';
import { DeviceDataService } from '#web/items/catalogue/device-data.service';
import { injectSelectionButton } from '#web/items/events/paging/table-parts';
import { ItemService } from '#web/items/item/item.service';
import { PositionService } from '#web/items/positions/position.service';
import { TreePageComponent } from '#web/items/tree/tree-page/tree-page.component';
import { TreeSelectionService } from '#web/items/tree/tree-selection.service';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmationDialogComponent } from '#web/shared/dialogs/confirmation-dialog/confirmation-dialog.component';
import { ExportCsvOptionsComponent } from '#web/shared/dialogs/export-options/export-csv-options.component';
import { LayoutWithSidebarComponent } from '#web/shared/layout/layout-with-sidebar/layout-with-sidebar.component';
import { sortedJson } from '#web/shared/schedules/schedule-helper';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { commandedFences } from '#web/table/cells/commands/command-content.service';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent, type DatatablePageEvent } from '#web/table/datatable/datatable.component';
import { DatatableExporter } from '#web/table/export/datatable-exporter';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { TarvolaTourGuideService } from '#web/tours/tarvola-tour-guide.service';
import {
  type CommandPageQuery,
  type CommandSelection,
  RemoteCommandRestService,
} from '../command/remote-command-rest.service';
import { CustomerRemoteCommandModalComponent } from '../dialog/customer-modal/customer-remote-command-modal.component';
import { CanSendCommandsService } from './can-send-commands.service';
import { injectCommandColumns } from './command-columns';
import { isStillRetried, statesByStatus } from './command-states';
import { CommandDetailsSidebarComponent } from './details-sidebar/command-details-sidebar.component';
import { RemoteCommandPageService } from './remote-command-page.service';

const maxExportRows = 200_000;
/**
 * Serves as the first order, as the table's initial sort and as the fallback when sorting is
 * switched off, so the header and the request agree.
 */
const newestFirst = { orderBy: 'insertTs', orderDirection: 'desc' } as const;
/**
 * Signals compare by reference, and both requests are built as new objects each time. Comparing
 * their content keeps the old object when nothing has really changed, so the effects below do not
 * load again.
 */
const byContent = { equal: (first: unknown, second: unknown) => sortedJson(first) === sortedJson(second) };

/** The remote commands of the collars that are ticked in the tree. The cloud pages, sorts and filters them. */
@Component({
  selector: 'quillmark-commands-page',
  imports: [
    CommandDetailsSidebarComponent,
    DatatableComponent,
    LayoutWithSidebarComponent,
    MatButtonModule,
    MatIconModule,
    MatTooltipModule,
    TreePageComponent,
  ],
  templateUrl: './commands-page.component.html',
  styleUrl: './commands-page.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CommandsPageComponent {
  private readonly pageService = inject(RemoteCommandPageService);
  private readonly rest = inject(RemoteCommandRestService);
  private readonly treeSelection = inject(TreeSelectionService);
  private readonly tableSelection = inject(TableSelectionService);
  private readonly tours = inject(TarvolaTourGuideService);
  private readonly dialogService = inject(DialogService);
  private readonly snackbar = inject(SnackbarService);

  private readonly catalogue = inject(DeviceDataService);
  /** Without the catalogue, a copied command would lose its parameters, and without their categories hide them. */
  private readonly areParametersKnown = computed(
    () => this.catalogue.parameters().length > 0 && this.catalogue.parameterCategories().length > 0,
  );

  protected readonly collars = inject(ItemService).idMap.collar;
  protected readonly isNarrow = inject(MobileService).isOn;
  protected readonly canSendCommands = inject(CanSendCommandsService).canSendCommands;
  /**
   * The list belongs to the page service, so what prepend and markCanceled change there appears in
   * the table at once.
   */
  protected readonly page = this.pageService.commandPage;
  protected readonly count = this.pageService.commandCount.value;
  protected readonly isExporting = signal(false);
  protected readonly pageIndex = signal(0);
  /** 0 until the table has read its settings. */
  private readonly pageSize = signal(0);
  private readonly order = signal<Pick<CommandPageQuery, 'orderBy' | 'orderDirection'>>(newestFirst);
  private readonly statuses = signal<readonly string[]>([]);

  /**
   * Has neither page nor order, so turning a page or sorting does not count again. The words of
   * the filter become states: Acknowledged and Canceled together give ['ACKNOWLEDGED',
   * 'CANCELED'].
   */
  private readonly countRequest = computed(
    (): CommandSelection => ({
      deviceClassWithOwnIdPool: 'COLLAR',
      deviceIds: this.treeSelection.ids(),
      commandStateFilter: this.statuses().flatMap((status) => statesByStatus[status]),
    }),
    byContent,
  );
  /**
   * Builds on the count's request, so that the list and its total cannot differ in collars or
   * filter.
   */
  private readonly pageRequest = computed(
    (): CommandPageQuery => ({
      ...this.countRequest(),
      ...this.order(),
      page: this.pageIndex(),
      count: this.pageSize(),
    }),
    byContent,
  );

  /** One at most. */
  protected readonly selectedCommands = computed(() =>
    this.page.value().filter(({ idCommand }) => this.tableSelection.isSingleSelected(idCommand)),
  );

  /**
   * Created once. What changes later is read through the functions in it, which look at the
   * signals when they are called.
   */
  protected readonly config: DatatableConfig<CustomerCommandDto> = {
    uniqueId: 'commands_tarvola',
    title: 'Commands',
    columns: injectCommandColumns(),
    showCompactModeIcon: true,
    pagination: { options: [5, 10, 25, 50, 100], defaultSize: 100 },
    sort: { initial: { column: newestFirst.orderBy, direction: newestFirst.orderDirection } },
    select: { single: 'idCommand' },
    // Rows are told apart by their id, as a reload brings new objects for the same commands.
    trackBy: (_index, { idCommand }) => idCommand,
    filter: {
      position: 'right',
      toggleOnSelection: true,
      filters: [
        {
          type: 'multi-select',
          title: 'Status',
          options: Object.keys(statesByStatus).map((status) => ({ label: status, item: status })),
          onChange: (statuses: readonly string[] | undefined) => this.onStatusChanged(statuses ?? []),
        },
      ],
    },
    headerIconButtons: [
      {
        icon: 'info',
        hoverText: 'Commands Tour Guide',
        isDisabled: () => this.count() < 1,
        onClick: () => this.tours.showCommandsTourGuide(this.count() > 0),
      },
      {
        id: 'export-csv',
        icon: 'file_download',
        hoverText: 'Export',
        disabledHoverText: computed(() =>
          this.count() > maxExportRows
            ? 'Export limit of 200.000 lines exceeded. Please use filters to reduce the number of records.'
            : 'No commands found for your current selection.',
        ),
        // Exactly 200,000 commands can still be exported; one more disables the button and changes
        // its hover text.
        isDisabled: () => this.count() < 1 || this.count() > maxExportRows,
        onClick: () => this.onExportButtonClicked(),
      },
      injectSelectionButton('events', { hideAnimal: true }),
      {
        id: 'new-remote-command',
        icon: 'add',
        hoverText: 'Send New Remote Command',
        orderIndex: 6,
        // The button needs both: the narrow layout and a user who may send commands.
        doHide: () => !this.isNarrow() || !this.canSendCommands(),
        onClick: () => this.openNewRemoteCommandModal(),
      },
    ],
    rowActions: [
      {
        label: 'Copy as new command',
        matIcon: '360',
        doHide: () => !this.canSendCommands(),
        // Commands without parameters can be copied at once, as the catalogue matters to
        // parameters alone.
        doDisable: ({ parameterDataList }) => !!parameterDataList?.length && !this.areParametersKnown(),
        disabledHoverText: 'The list of parameters has not been loaded',
        onClick: (command) => this.copyAsNewCommand(command),
      },
      {
        label: 'Cancel retry',
        matIcon: 'cancel',
        color: 'warn',
        // The action goes away once the command has left the pending states or used up its
        // attempts.
        doHide: (command) => !this.canSendCommands() || !isStillRetried(command),
        onClick: (command) => this.cancelRetryAction(command),
      },
    ],
  };

  constructor() {
    // The requests below name the ticked ids as collars, so the collar tab has to be the selected
    // one.
    this.treeSelection.selectTab('collar');
    const { eventVersion } = inject(PositionService);
    // A new version of the same request loads the commands again, as after a synchronisation.
    effect(() => {
      // The value is not needed; reading it makes the effect run again when it changes.
      eventVersion();
      // The computed request is still the same object when just the version has changed. A copy is
      // a new reference, which a signal with default equality takes as a change.
      this.pageService.commandCountParams.set({ ...this.countRequest() });
    });
    effect(() => {
      eventVersion();
      // The size is 0 until the table reports it, and a request for no rows would be wasted.
      // Reading the request in the condition also keeps the effect listening, so it runs again
      // when the size arrives.
      if (this.pageRequest().count > 0) this.pageService.commandPageParams.set({ ...this.pageRequest() });
    });
  }

  protected onPageChanged({ pageIndex, pageSize }: DatatablePageEvent): void {
    this.pageIndex.set(pageIndex);
    this.pageSize.set(pageSize);
  }

  /**
   * A new order makes the old page number meaningless, so it starts from the first page. Material
   * reports an empty direction when sorting is switched off, which leads back to the newest first.
   * Effects run after both changes, so one request results.
   */
  protected onTableSort({ active, direction }: Sort): void {
    this.pageIndex.set(0);
    this.order.set(direction ? { orderBy: active, orderDirection: direction } : newestFirst);
  }

  protected openNewRemoteCommandModal(data: RemoteCommandModalData = {}): void {
    // Ends the selection first, so selectedCommands is empty while the dialog is open.
    this.tableSelection.singleSelection.clear();
    this.dialogService.openWiderTall(CustomerRemoteCommandModalComponent, {
      data,
      // The dialog hands back the commands that were sent, and they enter the list without a
      // reload.
      afterConfirm: (commands) => this.pageService.prepend(commands),
    });
  }

  /**
   * The new filter may have fewer pages than the one that is open, so paging starts again at 0.
   */
  private onStatusChanged(statuses: readonly string[]): void {
    this.statuses.set(statuses);
    this.pageIndex.set(0);
  }

  private copyAsNewCommand(command: CustomerCommandDto): void {
    // A deep copy, so that editing the schedules or parameters in the dialog cannot alter the
    // command in the table.
    const { idDevice, schedules, parameterDataList } = structuredClone(command);
    this.openNewRemoteCommandModal({
      selectedDeviceIds: [idDevice],
      schedules,
      parameterDataList,
      virtualFenceConstructionRules: commandedFences(command),
      readonly: false,
    });
  }

  /**
   * Asks first, then cancels. The notice and the new state hang on the reply: if the request
   * fails, neither happens and the row stays as it was.
   */
  private cancelRetryAction({ idCommand, idDevice }: CustomerCommandDto): void {
    const onCanceled = () => {
      this.snackbar.success('The command was successfully canceled');
      this.pageService.markCanceled(idCommand);
    };
    this.dialogService.open(ConfirmationDialogComponent, {
      data: {
        title: 'Submit confirmation',
        message: `Do you confirm the cancellation of the retry of command ${idCommand} for device ${idDevice}?`,
      },
      afterConfirm: () => runNow(this.rest.cancelRemoteCommand(idCommand).pipe(tap(onCanceled))),
    });
  }

  /**
   * Fetches the matching commands anew instead of taking the rows on screen. With 230 matches and
   * 100 per page, it asks for page 0 with a count of 230, in the current order and filter. The
   * request is read on confirmation, not on the click.
   */
  private onExportButtonClicked(): void {
    const datatableConfig = this.config;
    // The columns go into the file in the order of the configuration.
    const columnOrder = datatableConfig.columns.map(({ fieldName }) => fieldName);
    this.dialogService.open(ExportCsvOptionsComponent, {
      afterConfirm: (exportOptions) =>
        loadInto(
          this.rest.getCommands({ ...this.pageRequest(), page: 0, count: this.count() }),
          (data) => DatatableExporter.csv({ data, columnOrder, exportOptions, datatableConfig }),
          this.isExporting,
        ),
    });
  }
}
