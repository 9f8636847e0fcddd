import { computed, inject, Injectable, signal } from '@angular/core';
import { EMPTY, finalize, noop, type Observable } from 'rxjs';
import type { SharedMotionFileDto } from '#common/records/motion/motion-file';
import type { SuccessResult } from '#common/records/result';
import { RoadService } from '#web/core/bridge/road.service';
import { loadInto } from '#web/core/requests/load-into';
import { reloadable } from '#web/core/requests/reloadable';
import { runNow } from '#web/core/requests/run-now';
import { EndingService } from '#web/core/services/ending.service';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { MotionSessionService } from '../sessions/motion-session.service';
import { day } from '../time/time-span';

const sizeUnits = ['B', 'KB', 'MB', 'GB', 'TB'];
const shareDays = 90;

/** Brings files into the motion folder: the user's own, and those that the maker has shared. */
@Injectable({ providedIn: 'root' })
export class MotionFileService {
  private readonly road = inject(RoadService);
  private readonly ending = inject(EndingService);
  private readonly sessionService = inject(MotionSessionService);
  private readonly dialogService = inject(DialogService);

  readonly sharepointFiles = reloadable<SharedMotionFileDto[]>(
    () => this.road.desktop?.motion.getSharedFiles() ?? EMPTY,
    [],
  );
  readonly isSyncing = signal(false);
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
    return Math.max(0, Math.ceil(shareDays + (Date.parse(sharedAt) - Date.now()) / day));
  }

  loadSharepointFiles(): void {
    this.sharepointFiles.load();
  }

  /** For whatever has changed the motion folder. The list of shared files tells which of them are missing there. */
  reload(): void {
    this.sessionService.reloadBothStores();
    this.loadSharepointFiles();
  }

  importFiles(): void {
    runNow(this.bringIn(() => this.road.shell.motion.binImport()));
  }

  sharepointDownload(name: string): void {
    const channels = this.road.desktop?.motion;
    if (!channels) return;
    const download = this.bringIn(() => channels.sharepointDownload(name));
    loadInto(download, noop, this.isSyncing);
  }

  async openSharepointFilesDialog(): Promise<void> {
    this.loadSharepointFiles();
    const { SharedMotionFilesDialogComponent } = await import('./shared-motion-files-dialog.component');
    this.dialogService.open(SharedMotionFilesDialogComponent, {
      config: { width: '56rem', maxHeight: '75vh', position: { top: '12vh' } },
    });
  }

  /** What failed or was cancelled may have changed the folder too, so the lists are reloaded in any case. */
  private bringIn(request: () => Observable<SuccessResult>): Observable<SuccessResult> {
    const loss = 'Recordings are still being imported, and the rest would be missing.';
    return this.ending.during(request, loss).pipe(finalize(() => this.reload()));
  }
}
