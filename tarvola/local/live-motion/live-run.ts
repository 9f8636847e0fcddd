import { computed, signal } from '@angular/core';
import type { DeviceReference } from '#common/records/devices/connection';
import type { LiveMotionSample } from '#common/records/devices/device-data';
import type { MotionDataType } from '#common/records/enumerations/motion';

const liveDataSize = 200;

/** What one call of the monitor measures. */
export class LiveRun {
  private readonly samples: LiveMotionSample[] = [];

  readonly isLive = signal(true);
  /** The newest samples. */
  readonly liveData = signal<readonly LiveMotionSample[]>([]);
  /** The whole recording, once it has ended. */
  readonly fullData = computed(() => (this.isLive() || this.samples.length === 0 ? undefined : this.samples));
  /** The smallest and the largest component of all samples. */
  readonly min = signal<number | undefined>(undefined);
  readonly max = signal<number | undefined>(undefined);

  constructor(
    readonly device: DeviceReference,
    readonly dataType: MotionDataType,
  ) {}

  add(sample: LiveMotionSample): void {
    this.min.update((min) => Math.min(min ?? Infinity, ...sample.xyz));
    this.max.update((max) => Math.max(max ?? -Infinity, ...sample.xyz));
    this.samples.push(sample);
    this.liveData.set(this.samples.slice(-liveDataSize));
  }
}
