/*
 * Keeps the offered columns in two lists, visible and hidden, and moves them between the two by
 * dragging or with the header buttons. The actions build new lists and pass them to `change`,
 * which sets the signal and emits the visible keys in their order. The dialog stores nothing
 * itself; saving is up to whoever listens.
 */
import { type CdkDragDrop, DragDropModule } from '@angular/cdk/drag-drop';
import { ChangeDetectionStrategy, Component, computed, output, signal } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { CardComponent } from '#web/shared/components/card/card.component';
import type { HeaderIconButton } from '#web/shared/components/card/header-icon-button';
import { DialogContent } from '#web/shared/dialog/dialog-content';

interface OfferedColumn {
  fieldName: string;
  headerName: string;
  hide?: boolean;
}

export interface EditColumnsData {
  shownColumns: readonly string[];
  datatableColumns: readonly OfferedColumn[];
}

type Side = 'visible' | 'hidden';
type Lists = Record<Side, readonly OfferedColumn[]>;

/** Shows, hides and orders a table's columns. Every change is reported at once. */
@Component({
  selector: 'table-edit-columns',
  imports: [CardComponent, DragDropModule, MatIconModule],
  templateUrl: './edit-columns-dialog.component.html',
  styleUrl: './edit-columns-dialog.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EditColumnsDialogComponent extends DialogContent<EditColumnsData> {
  readonly columnSelectionChanged = output<string[]>();

  private readonly offered = this.data.datatableColumns;
  /**
   * The visible columns take the order of `shownColumns`, the hidden ones that of the offer. A
   * shown key that is not on offer appears in neither list.
   */
  private readonly lists = signal<Lists>({
    visible: this.data.shownColumns.flatMap((key) => this.offered.filter(({ fieldName }) => fieldName === key)),
    hidden: this.offered.filter(({ fieldName }) => !this.data.shownColumns.includes(fieldName)),
  });

  protected readonly sections = computed<{ side: Side; heading: string; columns: readonly OfferedColumn[] }[]>(() => [
    { side: 'visible', heading: 'Visible columns', columns: this.lists().visible },
    { side: 'hidden', heading: 'Hidden columns', columns: this.lists().hidden },
  ]);

  protected readonly buttons: HeaderIconButton[] = [
    { icon: 'arrow_back', hoverText: 'Show all', onClick: () => this.showAll() },
    { icon: 'settings_backup_restore', hoverText: 'Restore default', onClick: () => this.restoreDefault() },
    { icon: 'arrow_forward', hoverText: 'Hide all', onClick: () => this.hideAll() },
  ];

  protected drop({ previousContainer, previousIndex, container, currentIndex }: CdkDragDrop<Side>): void {
    // Works on copies, so a drop that is refused below leaves the lists of the signal untouched.
    const lists = { visible: [...this.lists().visible], hidden: [...this.lists().hidden] };
    // The inner `splice` takes the column out before the outer one inserts it, so within one list
    // `currentIndex` counts without it: moving 0 to 2 in `a, b, c` gives `b, c, a`.
    lists[container.data].splice(currentIndex, 0, ...lists[previousContainer.data].splice(previousIndex, 1));
    // With no column chosen the table would fall back to its defaults and contradict this dialog.
    if (lists.visible.length > 0) this.change(lists);
  }

  private showAll(): void {
    const { visible, hidden } = this.lists();
    this.change({ visible: [...visible, ...hidden], hidden: [] });
  }

  /**
   * The first visible column stays, for the same reason that `drop` refuses to empty the list.
   */
  private hideAll(): void {
    const { visible, hidden } = this.lists();
    this.change({ visible: visible.slice(0, 1), hidden: [...hidden, ...visible.slice(1)] });
  }

  /**
   * Both lists are built from the offer, so the user's own order is given up along with the
   * selection.
   */
  private restoreDefault(): void {
    this.change({ visible: this.offered.filter(({ hide }) => !hide), hidden: this.offered.filter(({ hide }) => hide) });
  }

  private change(lists: Lists): void {
    this.lists.set(lists);
    this.columnSelectionChanged.emit(lists.visible.map(({ fieldName }) => fieldName));
  }
}
