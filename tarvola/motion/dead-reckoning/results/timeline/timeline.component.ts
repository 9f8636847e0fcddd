/*
 * Keeps two versions of the chosen window: a live span that follows the slider, and the committed
 * `zoomRange` that the parent sees. Moves write only the live span. A pointer release, or a short
 * rest when no pointer is down, snaps that span to fixes and commits it, after which the slider
 * shows the committed window again.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  model,
  signal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map, timer } from 'rxjs';
import type { DrPositionDto } from '#common/records/motion/dead-reckoning';
import { TimeSliderComponent } from '../../../time/time-slider/time-slider.component';
import { type TimeSpan, type TimeWindow, toSpan } from '../../../time/time-span';
import { windowOfFixes } from '../../fixes';
import { snapToFixes } from '../fix-window';

/**
 * Moves without a pressed pointer, such as by keyboard, have no release to wait for, so a pause of
 * this length commits them.
 */
const restMilliseconds = 150;
const introductionMilliseconds = 10_000;

/** Chooses a window of fixes. It changes only when the user lets go, so that a drag does not redraw the map. */
@Component({
  selector: 'desktop-dead-reckoning-timeline',
  imports: [TimeSliderComponent],
  template: `
    @if (bounds(); as bounds) {
      <desktop-time-slider [bounds]="bounds" [span]="span()" (moved)="onMove($event)" />
    }
  `,
  styleUrl: './timeline.component.scss',
  host: {
    '[class.expanded]': 'isInitialExpanded() || liveZoomRange()',
    '(window:pointerup)': 'onPointerRelease()',
    '(window:pointercancel)': 'onPointerRelease()',
  },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TimelineComponent {
  readonly fixes = input.required<readonly DrPositionDto[]>();
  /** All fixes when absent. */
  readonly zoomRange = model<TimeWindow>();

  /**
   * Keeps the timeline expanded for its first ten seconds; after that only a live span expands it.
   */
  protected readonly isInitialExpanded = toSignal(timer(introductionMilliseconds).pipe(map(() => false)), {
    initialValue: true,
  });
  protected readonly liveZoomRange = signal<TimeSpan | undefined>(undefined);
  protected readonly bounds = computed(() => {
    const all = windowOfFixes(this.fixes());
    return all && toSpan(all);
  });
  /**
   * The live span wins during a drag. Undefined means that no window is chosen.
   */
  protected readonly span = computed(() => {
    const committed = this.zoomRange();
    return this.liveZoomRange() ?? (committed && toSpan(committed));
  });

  private isPointerDown = false;
  private commitTimer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    // The slider lets no press on its handles bubble up.
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Capturing listeners on the host run before the event reaches the slider, so the slider
    // cannot hide the press from them.
    host.addEventListener('pointerdown', () => this.onSliderPointerDown(), { capture: true });
    inject(DestroyRef).onDestroy(() => clearTimeout(this.commitTimer));
  }

  protected onMove(span: TimeSpan): void {
    this.liveZoomRange.set(span);
    clearTimeout(this.commitTimer);
    // Each move restarts the wait, so a quick series of moves is committed once.
    if (!this.isPointerDown) this.commitTimer = setTimeout(() => this.commit(), restMilliseconds);
  }

  private onSliderPointerDown(): void {
    this.isPointerDown = true;
    // A commit still pending from an earlier move would otherwise fire in the middle of the drag.
    clearTimeout(this.commitTimer);
  }

  protected onPointerRelease(): void {
    // The listener is on the window, because a drag may end outside the timeline. Releases of
    // presses that began elsewhere are ignored.
    if (this.isPointerDown) this.commit();
    this.isPointerDown = false;
  }

  /**
   * With fewer than two fixes there is nothing to snap to, and the move is dropped.
   */
  private commit(): void {
    const live = this.liveZoomRange();
    const snapped = live && snapToFixes(this.fixes(), live);
    this.liveZoomRange.set(undefined);
    const current = this.zoomRange();
    // Compares the times, since `snapToFixes` returns a new object each time and setting it would
    // count as a change.
    if (snapped && (snapped.start !== current?.start || snapped.end !== current.end)) this.zoomRange.set(snapped);
  }
}
