import { computed, inject, Injectable, signal } from '@angular/core';
import type { SharedMotionFileDto } from '#common/records/motion/motion-file';
import { loadInto } from '#web/items/requests/load-into';
import { RoadService } from '#web/shell/bridge/road.service';

const sizeUnits = ['B', 'KB', 'MB', 'GB', 'TB'];
const dayMilliseconds = 86_400_000;
const shareDays = 90;

/** The motion files that the maker has shared with the user. */
@Injectable({ providedIn: 'root' })
export class MotionFileService {
  private readonly road = inject(RoadService);

  readonly sharepointFiles = signal<SharedMotionFileDto[]>([]);
  readonly isLoadingSharepointFiles = signal(false);
  readonly unDownloadedSharedFiles = computed(() => this.sharepointFiles().filter(({ isLocal }) => !isLocal));

  static formatSize(bytes: number): string {
    const exponent = Math.max(
      0,
      sizeUnits.findLastIndex((_, power) => bytes >= 1024 ** power),
    );
    const value = bytes / 1024 ** exponent;
    return `${Number(value.toFixed(value < 10 ? 1 : 0))} ${sizeUnits[exponent]}`;
  }

  /** Days until a share ends; a part of a day counts in full. */
  static getRemainingDays(sharedAt: string | undefined): number {
    if (!sharedAt) return 0;
    return Math.max(0, Math.ceil(shareDays + (Date.parse(sharedAt) - Date.now()) / dayMilliseconds));
  }

  loadSharepointFiles(): void {
    const files = this.road.desktop?.motion.getSharedFiles();
    if (files) loadInto(files, this.sharepointFiles.set, this.isLoadingSharepointFiles);
  }
}
