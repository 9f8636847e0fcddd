/*
 * Keeps the shared motion files, the text that announces them and the names the user has already
 * seen. `load` fetches the files and cuts the stored names down to those still offered, and
 * `markAllAsSeen` replaces them with the current ones. Both write through `setSeen`, which keeps
 * signal and storage in step.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import type { SharedMotionFileDto } from '#common/records/motion/motion-file';
import { LocalStorageService } from '#web/core/storage/local-storage.service';
import { MotionFileService } from '#web/motion/files/motion-file.service';
import * as webApi from '#web/rest/web/web-api';
import { describeItems } from './describe-items';

const seenFilesKey = 'seen-shared-motion-files';
const mostCollarsListed = 10;
const hint = 'Download and view in Tarvola Desktop under Data → Motion.';

function describe(files: readonly SharedMotionFileDto[]): string {
  const count = `${files.length} shared motion file${files.length === 1 ? '' : 's'}`;
  // Files without a collar id drop out here but still count in the total. The comparison is needed
  // because a plain `sort` compares as text and would put 12 before 7.
  const ids = [...new Set(files.flatMap(({ collarId }) => collarId ?? []))].sort((first, second) => first - second);
  const collars = ids.length > 0 ? ` for ${describeItems.collars(ids, mostCollarsListed)}` : '';
  const size = MotionFileService.formatSize(files.reduce((sum, file) => sum + (file.size ?? 0), 0));
  const days = files.map((file) => MotionFileService.getRemainingDays(file.createdDateTime));
  // The set merges equal ends: 10 and 88 give "10–88", twice 90 gives "90". The list must not be
  // empty, as `Math.min()` of nothing is Infinity; `notification` checks that first.
  const span = [...new Set([Math.min(...days), Math.max(...days)])].join('–');
  return `${count} available${collars} (${size} · ${span}d left).`;
}

/** Tells a user in the browser about shared motion files, which only the desktop application can open. */
@Injectable({ providedIn: 'root' })
export class SharedMotionNotificationService {
  private readonly collars = inject(webApi.Items).collar;
  private readonly storage = inject(LocalStorageService);

  readonly files = signal<readonly SharedMotionFileDto[]>([]);
  readonly seenFileNames = signal<readonly string[]>([]);

  private readonly fileNames = computed(() => this.files().flatMap(({ name }) => name || []));
  readonly hasUnseenFiles = computed(() => this.fileNames().some((name) => !this.seenFileNames().includes(name)));
  readonly notification = computed(() =>
    this.files().length > 0 ? { message: describe(this.files()), hint } : undefined,
  );

  load(): void {
    this.collars.getSharedMotionFiles().subscribe({
      next: (files) => {
        // Has to come before the next line, which filters by `fileNames`, and that is computed
        // from this signal.
        this.files.set(files);
        this.setSeen(this.storedNames().filter((name) => this.fileNames().includes(name)));
      },
      // A failure says nothing about which files still exist, so the stored list stays.
      error: () => this.files.set([]),
    });
  }

  markAllAsSeen(): void {
    this.setSeen(this.fileNames());
  }

  private setSeen(names: readonly string[]): void {
    this.seenFileNames.set(names);
    if (names.length > 0) this.storage.set(seenFilesKey, names);
    else this.storage.remove(seenFilesKey);
  }

  private storedNames(): string[] {
    try {
      // A missing key reads as an empty list, broken JSON ends in the `catch`, and entries other
      // than strings are dropped, so unreadable storage only makes files count as unseen.
      const stored: unknown = JSON.parse(this.storage.get(seenFilesKey) ?? '[]');
      return Array.isArray(stored) ? stored.filter((name) => typeof name === 'string') : [];
    } catch {
      return [];
    }
  }
}
