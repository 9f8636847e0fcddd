import { computed, DestroyRef, inject, Injectable, Injector, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { catchError, firstValueFrom, fromEvent, lastValueFrom, merge, noop, type Observable, of } from 'rxjs';
import { ErrorEnum } from '#common/error.enum';
import { toDateTime } from '#web/shared/dates/date-time';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import type { Bridge } from '../bridge/bridge.types';
import { RoadService } from '../bridge/road.service';
import { DesktopFrontendProviderService } from './desktop-frontend-provider';
import { TessaryXWarnDialogComponent } from './notice-dialogs/tessary-x-warn-dialog.component';
import { UploadLimitDialogComponent } from './notice-dialogs/upload-limit-dialog.component';
import { WorkNoticesDialogComponent } from './notice-dialogs/work-notices-dialog.component';

/** Whether the shell is online and when it last synchronised; turns the shell's events into notices and dialogs. */
@Injectable({ providedIn: 'root' })
export class DesktopService {
  private readonly road = inject(RoadService);
  private readonly snackbar = inject(SnackbarService);
  private readonly dialogService = inject(DialogService);
  private readonly injector = inject(Injector);
  private readonly destroyRef = inject(DestroyRef);
  private isCheckingNet = false;
  private reading?: Promise<void>;

  readonly isOnline = signal(false);
  /** The network can be reached. If the shell is offline all the same, a synchronisation brings it online. */
  readonly netIsOnline = signal(false);
  readonly syncTime = signal('');
  /** What needs the cloud cannot be used now. Never so in a browser. */
  readonly isShellOffline = computed(() => !this.isOnline() && this.road.isLocal);
  readonly onlineOnlyTooltip = computed(() => this.withSyncHint('Only available in online mode.'));

  /** A phone shell need not offer every channel. */
  private get app(): Partial<Bridge['app']> {
    return this.road.bridge?.app ?? {};
  }

  private get provider(): DesktopFrontendProviderService {
    return this.injector.get(DesktopFrontendProviderService);
  }

  subscribe(): void {
    this.follow(this.road.on('app', 'onLog'), ([message, type]) => {
      console.info(`desktop: ${message}`);
      if (type === 'error' || type === 'success' || type === 'info') this.snackbar[type](message);
    });
    this.follow(this.road.on('app', 'onReload'), () => this.provider.reload());
    this.follow(this.road.on('app', 'onWorkNotice'), () => this.showWorkNotices());
    this.follow(this.road.on('app', 'onTessaryXWarning'), () => this.dialogService.open(TessaryXWarnDialogComponent));

    this.updateNetIsOnline();
    this.follow(merge(fromEvent(window, 'online'), fromEvent(window, 'offline')), () => this.updateNetIsOnline());

    this.follow(this.app.isOfflineMode?.(), (isOffline) => {
      this.isOnline.set(!isOffline);
      if (isOffline) this.showOfflineSnackbar('The app is offline.');
    });
    this.follow(this.road.on('app', 'onSwitchToOffline'), () => {
      this.isOnline.set(false);
      this.showOfflineSnackbar('The app is now offline.');
    });
    this.follow(this.road.on('app', 'onSwitchToOnline'), () => {
      this.snackbar.info('The app is now online.');
      this.isOnline.set(true);
      this.updateNetIsOnline();
      this.provider.loadMap();
    });
  }

  load(): void {
    this.follow(this.app.getLatestSyncTimestamp?.(), (time) =>
      this.syncTime.set(time ? toDateTime(time).toLocal().toFormat('yyyy-MM-dd HH:mm:ss') : ''),
    );
    // A login's run has ended before there was a page to tell.
    this.follow(this.app.getLatestSyncLeftovers?.(), (text) => text && this.snackbar.error(text));
    this.follow(this.app.getLatestSyncUploadLimitReachedCollarIds?.(), (data) => {
      if (data?.length) this.dialogService.open(UploadLimitDialogComponent, { data });
    });
    void this.showWorkNotices();
  }

  /** A failed run has often replaced part of the data already, and with them the numbers of what was made offline. */
  sync(): void {
    const reload = () => this.provider.reload();
    this.follow(this.app.sync?.(), reload, (failure) => {
      // That run goes on, and whoever started it reloads.
      if (!String(failure).includes(ErrorEnum.ALREADY_SYNCHRONIZING)) reload();
    });
  }

  updateNetIsOnline(): void {
    if (this.isCheckingNet) return;
    this.isCheckingNet = true;
    void this.checkNetAndRun(() => (this.isCheckingNet = false));
  }

  showOnlineOnlyError(prefix?: string): void {
    void this.checkNetAndRun(() => this.snackbar.error([prefix, this.onlineOnlyTooltip()].filter(Boolean).join(' ')));
  }

  showOfflineSnackbar(text: string): void {
    void this.checkNetAndRun(() => this.snackbar.info(this.withSyncHint(text)));
  }

  /** What comes while the user reads follows in a dialog of its own. */
  private showWorkNotices(): Promise<void> {
    return (this.reading ??= this.readWorkNotices()
      .catch(noop)
      .finally(() => (this.reading = undefined)));
  }

  private async readWorkNotices(): Promise<void> {
    const read = () => firstValueFrom(this.app.getWorkNotices?.() ?? of([]));
    for (let data = await read(); data.length > 0; data = await read()) {
      const dialog = this.dialogService.openWide(WorkNoticesDialogComponent, { data, config: { disableClose: true } });
      await lastValueFrom(dialog.afterClosed());
      await firstValueFrom(this.app.removeWorkNotices?.(data) ?? of(undefined));
    }
  }

  private withSyncHint(text: string): string {
    return this.netIsOnline() ? `${text} Synchronize ↻ to go online.` : text;
  }

  private async checkNetAndRun(then: () => void): Promise<void> {
    const check = this.app.netIsOnline?.() ?? of(navigator.onLine);
    this.netIsOnline.set(await firstValueFrom(check.pipe(catchError(() => of(false)))));
    then();
  }

  /** A failure has had its notice from the bridge wrapper. */
  private follow<Value>(
    source: Observable<Value> | undefined,
    next: (value: Value) => void,
    error: (failure: unknown) => void = noop,
  ): void {
    source?.pipe(takeUntilDestroyed(this.destroyRef)).subscribe({ next, error });
  }
}
