/*
 * Lists entries of any type as chips, with the texts and the click behaviour supplied by the
 * settings. The entries are ordered by role, and the collapsed list shows only the first of them.
 * Add, edit and delete are reported to the parent through one event, whose type tells them apart.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, model, output } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { ClipboardService } from '#web/shared/clipboard/clipboard.service';
import { compareRoles } from '#web/shared/roles/share-roles';

export interface ListWithActionsSettings<Entry = unknown> {
  /** Entries that have a `role` are ordered by it. */
  list?: readonly Entry[];
  showAddButton?: boolean;
  showEditButton?: boolean;
  showDeleteButton?: boolean;
  toStringTranslator(entry: Entry): string;
  toTooltipTranslator?(entry: Entry): string;
  toClipboardTranslator?(entry: Entry): string;
  /** Replaces the copying. */
  clickAction?(entry: Entry): void;
}

export interface ListActionEvent<Entry = unknown> {
  type: 'add' | 'edit' | 'delete';
  element: Entry | null;
}

/**
 * The instanceof check comes first because the in operator throws on a primitive, and a list may
 * well hold plain strings.
 */
function roleOfEntry(entry: unknown): string | undefined {
  return entry instanceof Object && 'role' in entry ? String(entry.role) : undefined;
}

@Component({
  selector: 'table-datatable-list-with-actions',
  imports: [MatIconModule, MatTooltipModule],
  templateUrl: './datatable-list-with-actions.component.html',
  styleUrls: ['../../shared/cell.scss', './datatable-list-with-actions.component.scss'],
  host: { '[class.compact]': 'compactMode()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableListWithActionsComponent<Entry> {
  readonly settings = input<ListWithActionsSettings<Entry>>();
  readonly readonly = input<boolean>();
  /**
   * A two-way binding, so the parent can follow or set the expansion; undefined counts as
   * collapsed.
   */
  readonly showMore = model<boolean>();
  readonly compactMode = input(false);
  readonly horizontalList = input<boolean>();

  readonly buttonClicked = output<ListActionEvent<Entry>>();

  private readonly clipboardService = inject(ClipboardService);

  /**
   * toSorted works on a copy, so the list in the settings keeps its order. Entries that compare as
   * equal stay in the order they came in.
   */
  protected readonly entries = computed(() =>
    (this.settings()?.list ?? []).toSorted((first, second) => compareRoles(roleOfEntry(first), roleOfEntry(second))),
  );
  protected readonly shownEntries = computed(() => (this.showMore() ? this.entries() : this.entries().slice(0, 1)));

  protected onChipClick(settings: ListWithActionsSettings<Entry>, entry: Entry): void {
    // Both functions are called on the settings object, so they may use "this". If neither is set,
    // a click does nothing.
    if (settings.clickAction) {
      settings.clickAction(entry);
    } else if (settings.toClipboardTranslator) {
      void this.clipboardService.copy(settings.toClipboardTranslator(entry));
    }
  }
}
