import {
  afterNextRender,
  computed,
  DestroyRef,
  Directive,
  ElementRef,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { observeSize } from '#web/shared/layout/observe-size';

const bufferScreens = 0.25;

/** Tells a scroll area which of its equally high rows to draw, and how much room to leave for the others. */
@Directive({ selector: '[tableVirtualRows]', exportAs: 'virtualRows' })
export class VirtualRowsDirective {
  readonly rowCount = input.required<number>();
  readonly rowHeight = input.required<number>();

  /** The position of the first row in view. */
  readonly scrolledToRow = output<number>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly scrollTop = signal(0);
  /** Before it is measured, the area is taken to be as high as it can get. */
  private readonly height = signal(window.innerHeight);

  private readonly rowsInView = computed(() => Math.ceil(this.height() / this.rowHeight()));
  private readonly buffer = computed(() => Math.ceil(this.rowsInView() * bufferScreens));
  /** The scroll position lags behind when the list has just become shorter. */
  private readonly firstInView = computed(() =>
    Math.max(0, Math.min(Math.floor(this.scrollTop() / this.rowHeight()), this.rowCount() - this.rowsInView())),
  );

  readonly start = computed(() => Math.max(0, this.firstInView() - this.buffer()));
  readonly end = computed(() => Math.min(this.rowCount(), this.firstInView() + this.rowsInView() + this.buffer()));
  readonly roomAbove = computed(() => this.start() * this.rowHeight());
  readonly roomBelow = computed(() => (this.rowCount() - this.end()) * this.rowHeight());

  constructor() {
    const destroyRef = inject(DestroyRef);
    // A listener in the template would have every scrolled pixel check all cells.
    this.element.addEventListener('scroll', () => this.onScroll(), { passive: true });
    afterNextRender(() =>
      observeSize(this.element, destroyRef, ({ height }) => {
        // A hidden tab has no height, and comes back scrolled to the top.
        if (height > 0) this.height.set(Math.round(height));
        this.scrollTop.set(this.element.scrollTop);
      }),
    );
  }

  scrollToTop(): void {
    this.element.scrollTop = 0;
    this.scrollTop.set(0);
  }

  private onScroll(): void {
    this.scrollTop.set(this.element.scrollTop);
    this.scrolledToRow.emit(Math.floor(this.element.scrollTop / this.rowHeight()));
  }
}
