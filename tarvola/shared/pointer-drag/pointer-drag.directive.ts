/*
 * Turns pointer events on the host into a start, a series of distances and an end. `press` stores
 * the origin, `move` measures from it, and `release` clears it; the origin also drives the
 * `dragging` class.
 */
import { Directive, ElementRef, inject, output, signal } from '@angular/core';

export interface Travel {
  x: number;
  y: number;
}

/** Reports how far the pointer has travelled since it was pressed on the element. The element itself stays put. */
@Directive({
  selector: '[quillmarkPointerDrag]',
  host: {
    '[class.dragging]': 'origin()',
    '[style.touch-action]': '"none"',
    '(pointerdown)': 'press($event)',
    '(pointermove)': 'move($event)',
    '(lostpointercapture)': 'release()',
  },
})
export class PointerDragDirective {
  readonly dragStarted = output();
  readonly dragMoved = output<Travel>();
  readonly dragEnded = output();

  protected readonly origin = signal<Travel | undefined>(undefined);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected press(event: PointerEvent): void {
    // Button 0 is the main mouse button, a touch or a pen contact.
    if (event.button !== 0) {
      return;
    }
    event.preventDefault();
    // Capture keeps the moves coming when the pointer leaves the element, and its loss ends the
    // drag, also after a cancelled touch.
    this.element.setPointerCapture(event.pointerId);
    this.origin.set({ x: event.clientX, y: event.clientY });
    this.dragStarted.emit();
  }

  protected move(event: PointerEvent): void {
    const origin = this.origin();
    if (origin) {
      // Counted from the press, not from the last move: pressed at x 100, moves to 110 and 130
      // report 10 and 30.
      this.dragMoved.emit({ x: event.clientX - origin.x, y: event.clientY - origin.y });
    }
  }

  protected release(): void {
    this.origin.set(undefined);
    this.dragEnded.emit();
  }
}
