/*
 * Shows one menu for whichever row was passed to `open`, by moving an invisible anchor to the
 * pointer and opening a Material menu on it. The `row` signal drives the entries and is cleared
 * when the menu closes. As the menu has no backdrop, a click anywhere in the document closes it.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { MatMenuModule, MatMenuTrigger } from '@angular/material/menu';
import type { DatatableRowAction } from '../config/datatable-config';
import { rowActionViews } from './row-action-view';
import { RowActionsMenuComponent } from './row-actions-menu.component';

/** Opens a row's actions at the pointer. It lies in the top left corner of its positioned parent. */
@Component({
  selector: 'table-row-context-menu',
  imports: [MatMenuModule, RowActionsMenuComponent],
  template: `
    <table-row-actions-menu #menu [views]="views()" [hasBackdrop]="false" />
    <div #anchor aria-hidden="true" [matMenuTriggerFor]="menu.panel()" (menuClosed)="onClosed()"></div>
  `,
  styles: ':host, div { position: absolute; top: 0; left: 0; }',
  host: { '(document:click)': 'close()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RowContextMenuComponent<Row> {
  readonly actions = input.required<readonly DatatableRowAction<Row>[]>();

  /** The row whose menu is open. */
  readonly row = signal<Row | undefined>(undefined);

  protected readonly views = computed(() => {
    const row = this.row();
    return row === undefined ? [] : rowActionViews(this.actions(), row);
  });

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly anchor = viewChild.required<ElementRef<HTMLElement>>('anchor');
  private readonly trigger = viewChild.required(MatMenuTrigger);

  open(row: Row, { clientX, clientY }: MouseEvent): void {
    // A row that offers nothing also closes a menu still open for another row.
    if (rowActionViews(this.actions(), row).length === 0) {
      this.close();
      return;
    }
    // Not `position: fixed`, which a dragged dialog's transform would shift.
    const corner = this.host.getBoundingClientRect();
    // The anchor is placed relative to the host: with the host's corner at 200, 100 and the
    // pointer at 250, 130, it goes to 50px, 30px.
    Object.assign(this.anchor().nativeElement.style, {
      left: `${clientX - corner.left}px`,
      top: `${clientY - corner.top}px`,
    });
    // Set before opening, so that the entries belong to the new row.
    this.row.set(row);
    this.trigger().openMenu();
    // `openMenu` does nothing if the menu is already open, so the move to the new pointer position
    // has to be asked for.
    this.trigger().updatePosition();
  }

  protected close(): void {
    if (this.trigger().menuOpen) this.trigger().closeMenu();
  }

  protected onClosed(): void {
    // If the menu is open again by the time the event arrives, the row belongs to the new opening
    // and must stay.
    if (!this.trigger().menuOpen) this.row.set(undefined);
  }
}
