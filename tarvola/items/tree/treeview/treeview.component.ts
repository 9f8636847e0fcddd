/*
 * Lists the items of one kind with tick boxes and passes the ticks on to the shared selection and
 * the map focus. The list is narrowed in steps: all nodes of the kind, then the saved and group
 * filters, then the search text. "Select All", the count and Shift ranges work on the final list,
 * so hidden rows are neither counted nor changed by them. A change of filter starts over: the
 * kind's selection, the range start and the focus are dropped.
 */
import { ChangeDetectionStrategy, Component, computed, ElementRef, inject, input, signal } from '@angular/core';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { MemberTarget } from '#common/channel/item-help-generic';
import { ChipsFilterComponent } from '#web/table/filter-controls/chips-filter/chips-filter.component';
import { DatatableSavedFilterSelectComponent } from '#web/table/filters/saved/datatable-saved-filter-select.component';
import type { SelectionFilterId } from '#web/table/filters/selection-filter';
import type { FilterKind } from '../../filters/saved-filters';
import { StoredDatatableFiltersService } from '../../filters/stored-datatable-filters.service';
import { searchFilter } from '../search-filter';
import { TreeMapFocus } from '../tree-map-focus';
import { type TreeNode, TreeSelectionService } from '../tree-selection.service';

/** The panel in which the user ticks the items whose data a page shows. The selection itself is the application's. */
@Component({
  selector: 'quillmark-treeview',
  imports: [
    ChipsFilterComponent,
    DatatableSavedFilterSelectComponent,
    MatCheckboxModule,
    MatIconModule,
    MatInputModule,
    MatTooltipModule,
  ],
  templateUrl: './treeview.component.html',
  styleUrl: './treeview.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TreeviewComponent {
  private readonly selection = inject(TreeSelectionService);
  protected readonly filters = inject(StoredDatatableFiltersService);

  readonly treeviewItem = input.required<MemberTarget>();
  /** On the map page, zoom to an item when it is ticked. */
  readonly autoFocusEnabled = input(true);

  protected readonly maxNameLength = 20;
  /**
   * Must be created while the component is being constructed, because `TreeMapFocus` calls
   * `inject` and `effect`, which need an injection context. It takes the signal itself and so
   * follows later changes of the input.
   */
  protected readonly focus = new TreeMapFocus(this.autoFocusEnabled);
  protected readonly searchTerm = signal('');
  protected readonly isOpen = signal(true);
  /** Where Shift ranges start. */
  private lastToggledNodeId?: number;
  private isShiftHeld = false;

  /** Traps have neither saved filters nor group chips. */
  protected readonly filterItemType = computed(() => {
    const kind = this.treeviewItem();
    return kind === 'trap' ? undefined : kind;
  });

  private readonly nodes = computed(() => this.selection.nodes[this.treeviewItem()]());
  private readonly filteredBySelection = computed(() => {
    const kind = this.filterItemType();
    if (!kind) return this.nodes();
    // Gives a set of allowed ids; the nodes keep the order they have in the cache.
    const ids = this.filters.getIdsByEffectiveSelectionFilter(kind, this.filters.activeFilter(kind));
    return this.nodes().filter(({ id }) => ids.has(id));
  });
  protected readonly filteredNodes = computed(() => searchFilter(this.filteredBySelection(), this.searchTerm()));
  protected readonly selectedCount = computed(
    () => this.filteredNodes().filter((node) => this.isSelected(node)).length,
  );

  constructor() {
    // A tick box reports its change without the keys that were held, and before the click has bubbled up.
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    for (const type of ['click', 'keydown'] as const) {
      // In the capture phase the host hears the event before the tick box inside it does, so the
      // flag is up to date when `toggleNode` reads it.
      host.addEventListener(type, (event) => (this.isShiftHeld = event.shiftKey), { capture: true });
    }
  }

  protected isSelected(node: TreeNode): boolean {
    return this.selection.isSelected(node);
  }

  protected searchChanged(text: string): void {
    this.searchTerm.set(text);
    const kind = this.filterItemType();
    // The term is already set, so `filteredNodes` is computed anew here with the new text. The
    // filter gives way only if it alone hides the matches: a text that matches nothing leaves it,
    // and so does an empty one.
    const isHiddenByFilter = text && this.filteredNodes().length === 0 && searchFilter(this.nodes(), text).length > 0;
    if (kind && isHiddenByFilter) this.onFilterChange(kind, this.filters.defaultFilterValue(kind));
  }

  protected onFilterChange(kind: FilterKind, id: SelectionFilterId | undefined): void {
    this.filters.setActiveFilter(kind, id);
    this.startOver();
  }

  protected onGroupFilterChange(kind: FilterKind, name: unknown, isActive: boolean): void {
    // The name is taken out first in either case, so activating a group that is already active
    // does not list it twice.
    const others = this.filters.activeGroupValues(kind).filter((active) => active !== name);
    this.filters.setActiveGroupValues(kind, isActive ? [...others, String(name)] : others);
    this.startOver();
  }

  protected toggleAllFiltered(on: boolean): void {
    this.selection.toggleNodes(this.filteredNodes(), on);
    // After a bulk change no row is the natural start, so the next Shift click counts as a single
    // tick.
    this.lastToggledNodeId = undefined;
    if (!on) this.focus.clear();
  }

  /** Only its tick box deselects a row. */
  protected onNodeRowClick(node: TreeNode): void {
    // A ticked row stays ticked and only gets the map's focus again.
    if (this.isSelected(node)) this.focus.follow(node.id);
    else this.toggleNodeAndSyncFocus(node);
  }

  protected toggleNodeAndSyncFocus(node: TreeNode): void {
    this.toggleNode(node);
    // Read after the toggle, so this is the new state. In a range only the clicked row gains the
    // focus, and unticking clears it only when that row has it.
    if (this.isSelected(node)) this.focus.follow(node.id);
    else if (this.focus.isFocused(node)) this.focus.clear();
  }

  protected zoomTo(node: TreeNode, event: Event): void {
    // Ends the click here. If it went on to `onNodeRowClick`, an unticked node would be ticked as
    // well.
    event.stopPropagation();
    this.focus.zoomTo(node.id);
  }

  protected togglePanel(): void {
    this.isOpen.update((isOpen) => !isOpen);
    // Folding the panel gives up the focus; opening it again does not bring the focus back.
    if (!this.isOpen()) this.focus.clear();
  }

  private toggleNode(node: TreeNode): void {
    const listed = this.filteredNodes();
    // An end is -1 when there is no start yet or when a filter or the search hides it; then the
    // click counts as a single tick.
    const ends = [node.id, this.lastToggledNodeId].map((id) => listed.findIndex((other) => other.id === id));
    if (this.isShiftHeld && !ends.includes(-1)) {
      // The clicked row decides for the whole range: all its rows take the opposite of that row's
      // present state. With 100 to 104 listed, start 101 and a click on 104, the ends are 4 and 1,
      // and `slice(1, 5)` gives 101 to 104. The start stays, so a further Shift click spans from
      // 101 again.
      this.selection.toggleNodes(listed.slice(Math.min(...ends), Math.max(...ends) + 1), !this.isSelected(node));
    } else {
      this.selection.toggle(node);
      this.lastToggledNodeId = node.id;
    }
  }

  private startOver(): void {
    // Clears only this tree's kind; selected items of other kinds stay.
    this.selection.setSelectionFor(this.treeviewItem(), []);
    this.lastToggledNodeId = undefined;
    this.focus.clear();
  }
}
