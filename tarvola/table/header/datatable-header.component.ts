/*
 * Assembles the buttons above a table from three sources: the search and filter settings of the
 * table's config, the buttons the config brings along, and the standard ones for export, compact
 * view and columns. The combined list goes through `arrangeHeaderButtons`, which divides it
 * between the bar and a menu. Presses on the standard buttons leave as outputs, because the
 * compact mode, the filter panel's state and the export belong to the host and come back in as
 * inputs. Only the length of the selection is read straight from a shared service.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { MatBadgeModule } from '@angular/material/badge';
import { MatButtonModule } from '@angular/material/button';
import { MatMenuModule } from '@angular/material/menu';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import { MatTooltipModule } from '@angular/material/tooltip';
import { MobileService } from '#web/core/services/mobile.service';
import { currentValue } from '#web/shared/components/card/header-icon-button';
import type { DatatableConfig, DatatableHeaderIconButton } from '../config/datatable-config';
import { iconColor } from '../config/icon-color';
import type { DatatableFiltersState } from '../filters/datatable-filter.service';
import { TableIconComponent } from '../row-actions/table-icon.component';
import { TableSelectionService } from '../selection/table-selection.service';
import { arrangeHeaderButtons } from './header-buttons';
import { DatatableSearchComponent } from './search/datatable-search.component';

/** The bar above a table. Projected content goes before its buttons. */
@Component({
  selector: 'table-datatable-header',
  imports: [
    DatatableSearchComponent,
    MatBadgeModule,
    MatButtonModule,
    MatMenuModule,
    MatProgressSpinnerModule,
    MatTooltipModule,
    TableIconComponent,
  ],
  templateUrl: './datatable-header.component.html',
  styleUrl: './datatable-header.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableHeaderComponent<Row> {
  readonly datatableConfig = input.required<DatatableConfig<Row>>();
  readonly titleExtension = input('');
  readonly dynamicTableTitle = input<string | null>();
  readonly isLoadingCSV = input(false);
  readonly isCompact = input(false);
  readonly hasData = input(false);
  readonly filtersState = input<DatatableFiltersState>();

  readonly searchFieldEdit = output<string>();
  readonly editColumn = output();
  readonly compactToggle = output();
  readonly export = output();
  readonly exportSelected = output();
  readonly filterToggle = output<boolean>();

  private readonly isNarrow = inject(MobileService).isOn;
  protected readonly selectionLength = inject(TableSelectionService).selectionLength;
  /**
   * Templates reach only members of their class, so the imported functions are exposed as fields.
   */
  protected readonly currentValue = currentValue;
  protected readonly iconColor = iconColor;

  /**
   * A dynamic title replaces the configured one together with its extension. An empty string or
   * null counts as no dynamic title, hence `||` and not `??`.
   */
  protected readonly title = computed(
    () => this.dynamicTableTitle() || `${this.datatableConfig().title ?? ''}${this.titleExtension()}`,
  );
  /**
   * A missing filter state reads as not collapsed, which makes this true on a wide screen. On a
   * narrow screen it is false whatever the state.
   */
  protected readonly isPanelFoldedAway = computed(() => !this.filtersState()?.isCollapsed && !this.isNarrow());

  /**
   * The order matters, because buttons without an `orderIndex` are taken from left to right. An
   * `orderIndex` counts from the right end: given A with index 0, then B and the filter button
   * without one, the bar becomes B, filter, A.
   */
  protected readonly buttons = computed(() => {
    const { headerIconButtons = [], search, filter } = this.datatableConfig();
    // The standard buttons follow the config's own: they move to the mobile menu as soon as one
    // configured button does. Search and filter get no such flag and therefore stay in the bar.
    const inMobileDropdown = headerIconButtons.some((button) => button.inMobileDropdown);
    const buttons = [
      ...(search?.internal || search?.signal ? [{ id: 'search' }] : []),
      ...headerIconButtons,
      ...this.ownButtons().map((button) => ({ ...button, inMobileDropdown })),
      ...(filter ? [this.filterButton()] : []),
    ];
    return arrangeHeaderButtons(buttons, this.isNarrow());
  });

  /**
   * A disabled button without a text for that state falls back to its normal hover text.
   */
  protected tooltipOf(button: DatatableHeaderIconButton): string | undefined {
    return (button.isDisabled?.() && currentValue(button.disabledHoverText)) || currentValue(button.hoverText);
  }

  /** Disabled buttons stay interactive for the sake of their tooltips. */
  protected press(button: DatatableHeaderIconButton, event: MouseEvent): void {
    if (!button.isDisabled?.()) button.onClick?.(event);
  }

  /**
   * Runs inside the `buttons` computation, so a change of the config, `hasData` or `isCompact`
   * builds the entries anew. Both exports need data in the table.
   */
  private ownButtons(): DatatableHeaderIconButton[] {
    const config = this.datatableConfig();
    const exportButton = { id: 'export-csv', icon: 'file_download' };
    const candidates: (DatatableHeaderIconButton | false | undefined)[] = [
      this.hasData() &&
        config.csvExport && { ...exportButton, hoverText: 'Export as csv', onClick: () => this.export.emit() },
      this.hasData() &&
        config.csvExportSelected && {
          ...exportButton,
          hoverText: 'Export selected',
          disabledHoverText: 'Please select the items you want to export first',
          // A function, not a value: `tooltipOf` and `press` get the selection as it is when they
          // ask, and the list need not be rebuilt for each selected row.
          isDisabled: () => this.selectionLength() === 0,
          onClick: () => this.exportSelected.emit(),
        },
      (config.showCompactModeIcon || config.compact) &&
        !config.hideCompactModeIcon && {
          id: 'compact-mode',
          icon: this.isCompact() ? 'grid_off' : 'grid_on',
          hoverText: 'Toggle compact view',
          onClick: () => this.compactToggle.emit(),
        },
      !config.disableEditColumns && {
        id: 'edit-columns',
        icon: 'edit_square',
        hoverText: 'Edit columns',
        onClick: () => this.editColumn.emit(),
      },
    ];
    // An unmet condition leaves false or undefined in the array; replacing it with an empty array
    // makes `flatMap` drop it.
    return candidates.flatMap((button) => button || []);
  }

  private filterButton(): DatatableHeaderIconButton {
    return {
      id: 'filter',
      icon: 'filter_alt',
      hoverText: 'Toggle filters',
      badge: this.filtersState()?.count,
      // Sends the opposite of the state at the time of the click, or true if there is no state
      // yet. Nothing is stored here, so the panel changes only once the host passes a new state
      // in.
      onClick: () => this.filterToggle.emit(!this.filtersState()?.isCollapsed),
    };
  }
}
