import { computed, type Signal, signal } from '@angular/core';
import type { DrPositionDto } from '#common/records/motion/dead-reckoning';

/** The fixes that the correction leaves out, so that the path's drift to them shows how good it is. */
export class Evaluation {
  /** Absent while evaluation mode is off. */
  readonly skipped = signal<ReadonlySet<string> | undefined>(undefined);
  readonly isActive = computed(() => this.skipped() !== undefined);
  readonly skippedTimes = computed(() => this.skipped() ?? new Set<string>());

  /** The first and the last fix anchor the track. */
  private readonly skippableTimes = computed(() =>
    this.fixes()
      .slice(1, -1)
      .map(({ acquisitionTime }) => acquisitionTime),
  );

  constructor(private readonly fixes: Signal<readonly DrPositionDto[]>) {}

  skipEveryOther(): void {
    this.skipped.set(new Set(this.skippableTimes().filter((_, index) => index % 2 === 0)));
  }

  /** Including the last left-out fix ends the mode. */
  toggle(time: string): void {
    if (!this.skippableTimes().includes(time)) return;
    const times = new Set(this.skippedTimes());
    if (!times.delete(time)) times.add(time);
    this.skipped.set(times.size > 0 ? times : undefined);
  }

  end(): void {
    this.skipped.set(undefined);
  }
}
