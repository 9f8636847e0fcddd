/*
 * Shows one floating box for whichever table cell the pointer is over. Listeners on the table area
 * find the cell, and `hover` records its indices, row key and bounds in a signal. From that,
 * `content` computes what to show and whether it goes above or below the cell. Once the box is
 * drawn and its width known, a render effect keeps it inside the window.
 */
import { NgComponentOutlet } from '@angular/common';
import {
  afterNextRender,
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { MobileService } from '#web/core/services/mobile.service';
import { datatableTooltip } from '../../config/column-values';
import type { DatatableColumn } from '../../config/datatable-column';

interface HoveredCell {
  rowIndex: number;
  /**
   * Recorded along with the index, because after a sort or a data update the same index can hold
   * another row.
   */
  rowKey: unknown;
  columnIndex: number;
  bounds: DOMRect;
}

/**
 * An element with an active tooltip of its own suppresses the box, so that two do not show at
 * once.
 */
const ownHoverText = '.mat-mdc-tooltip-trigger:not(.mat-mdc-tooltip-disabled)';
/**
 * Pixels that must be free below the cell; otherwise the box goes above, if there is more than
 * that there.
 */
const neededRoom = { text: 50, component: 200 };
const gap = 4;
const margin = { left: 8, right: 16 };

/** The one hover box of a table body. It finds the hovered cell by the indices that cells and rows carry. */
@Component({
  selector: 'table-cell-hover-box',
  imports: [NgComponentOutlet],
  templateUrl: './cell-hover-box.component.html',
  styleUrl: './cell-hover-box.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CellHoverBoxComponent<Row> {
  readonly area = input.required<HTMLElement>();
  readonly columns = input.required<readonly DatatableColumn<Row>[]>();
  readonly renderedRows = input.required<readonly Row[]>();
  /** Identifies the rendered row at a position. */
  readonly keyOf = input.required<(index: number, row: Row) => unknown>();

  private readonly mobileService = inject(MobileService);
  private readonly box = viewChild<ElementRef<HTMLElement>>('box');
  private readonly hoveredCell = signal<HoveredCell | undefined>(undefined);
  private hoveredElement?: HTMLElement;

  /** Follows the row through data updates, for as long as it stays under the pointer. */
  protected readonly content = computed(() => {
    const cell = this.hoveredCell();
    if (!cell || this.mobileService.isOn()) return undefined;
    const row = this.renderedRows().at(cell.rowIndex);
    const column = this.columns().at(cell.columnIndex);
    if (row === undefined || !column || this.keyOf()(cell.rowIndex, row) !== cell.rowKey) return undefined;

    const component = column.cellHoverComponent?.(row);
    const text = component ? '' : datatableTooltip(row, column);
    if (!component && !text) return undefined;
    const { top, bottom, left } = cell.bounds;
    const room = component ? neededRoom.component : neededRoom.text;
    // In a window 800 high, a text for a cell from 740 to 770 has 30 left below, under the needed
    // 50, so it goes above with `top` at 736. If neither side has room, it stays below.
    const isAbove = window.innerHeight - bottom < room && top > room;
    return { row, component, text, isAbove, left, top: isAbove ? top - gap : bottom + gap, class: column.tooltipClass };
  });

  constructor() {
    // Outside the table, no dialog's transform shifts the box and no card clips it.
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => document.body.append(host));
    // The host now sits in the document body, apart from the table, so it is taken out explicitly.
    inject(DestroyRef).onDestroy(() => host.remove());

    // `area` is a required input and cannot be read directly in the constructor. The cleanup
    // removes the listeners when the area changes or the component is destroyed.
    effect((onCleanup) => onCleanup(this.watch(this.area())));
    afterRenderEffect(() => {
      const box = this.box()?.nativeElement;
      const left = this.content()?.left;
      if (box && left !== undefined) {
        // In a window 1000 wide, a box of 300 starts at 684 at most. The left margin is applied
        // last, so a box wider than the window still shows its beginning.
        box.style.left = `${Math.max(margin.left, Math.min(left, window.innerWidth - margin.right - box.offsetWidth))}px`;
      }
    });
  }

  /** These listeners stay out of the template, where each movement would have all cells checked. */
  private watch(area: HTMLElement): () => void {
    const onMove = ({ target }: Event) => {
      const isFree = target instanceof Element && !target.closest(ownHoverText);
      this.hover((isFree && target.closest<HTMLElement>('td[data-col-idx]')) || undefined);
    };
    const onLeave = () => this.hover(undefined);
    // Scrolling moves the cell away from its recorded bounds, so the box closes until the pointer
    // moves again.
    const listeners = Object.entries({ mousemove: onMove, mouseleave: onLeave, scroll: onLeave, contextmenu: onLeave });
    for (const [type, listener] of listeners) area.addEventListener(type, listener);
    return () => listeners.forEach(([type, listener]) => area.removeEventListener(type, listener));
  }

  private hover(element: HTMLElement | undefined): void {
    // The mouse reports many movements within one cell; only a change of cell measures it and sets
    // the signal.
    if (element === this.hoveredElement) return;
    this.hoveredElement = element;
    // Without an element or an index this is NaN, which finds no row and so clears the hovered
    // cell.
    const rowIndex = Number(element?.parentElement?.dataset['rowIdx']);
    const row = this.renderedRows()[rowIndex];
    this.hoveredCell.set(
      element && row !== undefined
        ? {
            rowIndex,
            rowKey: this.keyOf()(rowIndex, row),
            columnIndex: Number(element.dataset['colIdx']),
            bounds: element.getBoundingClientRect(),
          }
        : undefined,
    );
  }
}
