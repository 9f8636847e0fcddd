/*
 * Turns animation frames into a moving time. `playFrom` sets the time and starts a chain of
 * frames, in which each `step` adds the elapsed time multiplied by the speed and books the next
 * frame. It has to be created in an injection context, since it stops itself when its owner is
 * destroyed.
 */
import { computed, DestroyRef, inject, signal } from '@angular/core';
import { clamp } from '#common/clamp';
import type { TimeSpan } from '../../time/time-span';

/** Multiples of real time. */
const SPEED_OPTIONS = [1, 10, 100];

/** The clock of trackplay. It follows the animation frames and calls `onEnd` in place of passing the span's end. */
export class Playhead {
  /** Absent while stopped. */
  readonly time = signal<number | undefined>(undefined);
  private readonly speedIndex = signal(0);
  readonly speed = computed(() => SPEED_OPTIONS[this.speedIndex()]);

  private frame: number | undefined;

  constructor(private readonly onEnd: () => void) {
    inject(DestroyRef).onDestroy(() => this.stop());
  }

  playFrom(time: number, span: TimeSpan): void {
    this.time.set(clamp(time, span.start, span.end));
    // A running chain is kept, so that a second call moves the time without doubling the pace.
    this.frame ??= requestAnimationFrame((now) => this.step(span, now, now));
  }

  stop(): void {
    if (this.frame !== undefined) cancelAnimationFrame(this.frame);
    this.frame = undefined;
    this.time.set(undefined);
    this.speedIndex.set(0);
  }

  cyclePlaybackSpeed(): void {
    this.speedIndex.update((index) => (index + 1) % SPEED_OPTIONS.length);
  }

  private step(span: TimeSpan, previous: number, now: number): void {
    // At speed 10, a frame 16 ms after the last one moves the time by 160 ms.
    const time = (this.time() ?? span.end) + (now - previous) * this.speed();
    // `frame` still holds the old id here, so `onEnd` has to lead to `stop`; otherwise `playFrom`
    // would not start a new chain.
    if (time >= span.end) return this.onEnd();
    this.time.set(time);
    this.frame = requestAnimationFrame((next) => this.step(span, now, next));
  }
}
