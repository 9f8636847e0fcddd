import {
  afterNextRender,
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
  viewChildren,
} from '@angular/core';
import { clamp } from '#common/clamp';
import { DAY_MINUTES } from '../../model/schedule-limits';
import type { StartDate } from '../period-texts';
import type { ActiveWindow, Segment } from '../period-window';
import { type Handle, type HandleName, handlesOf, loweredBubbles, moveHandle } from './slider-handles';

const defaultStep = 15;
const keyDirections: Record<string, number | undefined> = { ArrowLeft: -1, ArrowDown: -1, ArrowRight: 1, ArrowUp: 1 };

/** Sets the active window of a period by dragging. Its end may run into the next period. All values are minutes. */
@Component({
  selector: 'rc-schedule-range-slider',
  // A key can be released when the focus has already moved on.
  host: { '[class.two-rows]': 'lowered().length > 0', '(document:keyup)': 'report()' },
  templateUrl: './schedule-range-slider.component.html',
  styleUrl: './schedule-range-slider.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScheduleRangeSliderComponent {
  readonly offset = input<number | undefined>(0);
  readonly duration = input<number | undefined>(0);
  readonly periodLength = input<number | undefined>(DAY_MINUTES);
  readonly step = input(defaultStep);
  readonly startDate = input<StartDate>();
  readonly maxOffset = input<number>();

  /** The moved window, once its handle or the key is let go. */
  readonly valueChange = output<ActiveWindow>();

  private readonly track = viewChild.required<ElementRef<HTMLElement>>('track');
  private readonly bubbles = viewChildren<ElementRef<HTMLElement>>('bubble');

  private readonly stored = computed(() => ({ offset: this.offset() ?? 0, duration: this.duration() ?? 0 }));
  /** Runs ahead of the inputs while a handle moves. */
  private readonly window = linkedSignal(() => this.stored());
  private readonly period = computed(() => this.periodLength() || DAY_MINUTES);
  private readonly grid = computed(() => this.step() || defaultStep);
  private readonly trackWidth = signal(0);
  private readonly bubbleWidths = signal<number[]>([], { equal: (before, now) => before.join() === now.join() });

  protected readonly activeHandle = signal<HandleName | undefined>(undefined);
  protected readonly handles = computed(() => handlesOf(this.window(), this.period(), this.startDate()));
  protected readonly lowered = computed(() =>
    loweredBubbles(this.handles(), this.bubbleWidths(), this.trackWidth() / this.period()),
  );
  protected readonly selection = computed((): Segment[] => {
    const { offset, duration } = this.window();
    const wrappedEnd = offset + duration - this.period();
    if (wrappedEnd <= 0) return [{ left: offset, width: duration }];
    return [
      { left: offset, width: this.period() - offset },
      { left: 0, width: Math.min(wrappedEnd, this.period()) },
    ];
  });

  constructor() {
    afterRenderEffect(() => {
      this.handles();
      this.measure();
    });
    const observer = typeof ResizeObserver === 'undefined' ? undefined : new ResizeObserver(() => this.measure());
    afterNextRender(() => observer?.observe(this.track().nativeElement));
    inject(DestroyRef).onDestroy(() => observer?.disconnect());
  }

  protected percent(minutes: number): number {
    return Math.min((minutes * 100) / this.period(), 100);
  }

  /** The track holds the pointer, since the handle itself may disappear during the drag. */
  protected startDrag(event: PointerEvent, handle: Handle, grip: HTMLElement): void {
    if (event.button !== 0) return;
    event.preventDefault();
    // So that the arrow keys go on where the drag ends.
    grip.focus({ preventScroll: true });
    this.activeHandle.set(handle.name);
    this.track().nativeElement.setPointerCapture(event.pointerId);
    this.drag(event);
  }

  protected drag(event: PointerEvent): void {
    const name = this.activeHandle();
    if (!name) return;
    const { left, width } = this.track().nativeElement.getBoundingClientRect();
    const fraction = clamp((event.clientX - left) / (width || 1), 0, 1);
    this.applyHandleValue(name, fraction * this.period());
  }

  protected endDrag(): void {
    this.activeHandle.set(undefined);
    this.report();
  }

  protected report(): void {
    const [moved, stored] = [this.window(), this.stored()];
    if (moved.offset !== stored.offset || moved.duration !== stored.duration) this.valueChange.emit(moved);
  }

  protected onKeydown(event: KeyboardEvent, handle: Handle): void {
    const direction = keyDirections[event.key];
    if (!direction) return;
    event.preventDefault();
    // Keys can repeat faster than the view is drawn, so the handle that the template holds may be out of date.
    const { value } = this.handles().find(({ name }) => name === handle.name) ?? handle;
    this.applyHandleValue(handle.name, value + direction * this.grid());
  }

  private applyHandleValue(name: HandleName, value: number): void {
    const snapped = Math.round(value / this.grid()) * this.grid();
    this.window.update((window) => moveHandle(window, name, snapped, this.period(), this.maxOffset()));
  }

  private measure(): void {
    this.trackWidth.set(Math.round(this.track().nativeElement.getBoundingClientRect().width));
    this.bubbleWidths.set(this.bubbles().map(({ nativeElement }) => nativeElement.offsetWidth));
  }
}
