/*
 * Shows a notice at once when none is active, and otherwise queues it and shortens the time of the
 * one on screen. Dismissal, whether by timeout, click or withdrawal, is what moves the queue on:
 * it clears `active` and shows the next request. `active` and `queue` must therefore change
 * together with what is on screen. `openSnackBar` works apart from both and merely opens a view
 * with the shared defaults.
 */
import { DestroyRef, inject, Injectable } from '@angular/core';
import { inWords } from '#common/request-failure';
import type { ComponentType } from '@angular/cdk/portal';
import { MatSnackBar, type MatSnackBarConfig, type MatSnackBarRef } from '@angular/material/snack-bar';
import { CustomSnackbarComponent } from './custom-snackbar.component';
import type { NoticeRequest } from './notice';

const noticeKinds = {
  success: { icon: 'check_circle', color: 'var(--color-notice-success)', duration: 5000, queueDuration: 3500 },
  error: { icon: 'cancel', color: 'var(--color-notice-error)', duration: 10_000, queueDuration: 6500 },
  info: { icon: 'info', color: 'var(--color-notice-info)', duration: 6000, queueDuration: 4000 },
};

export const snackbarDefaults: MatSnackBarConfig = {
  duration: 6000,
  verticalPosition: 'bottom',
  horizontalPosition: 'center',
};
/**
 * Counts the waiting notices without the one on screen; errors may exceed it.
 */
const maxWaiting = 4;

interface ActiveNotice {
  openedAt: number;
  handle: MatSnackBarRef<unknown>;
  request: NoticeRequest;
}

const isError = ({ data }: NoticeRequest) => data.icon === noticeKinds.error.icon;

/**
 * Shows notices one at a time. A burst is queued and hurried through. What waits already is not queued again, and what
 * exceeds the queue is dropped, but never an error: a failure among many successes would pass for one.
 */
@Injectable({ providedIn: 'root' })
export class SnackbarService {
  private readonly snackBar = inject(MatSnackBar);
  private readonly destroyRef = inject(DestroyRef);
  private readonly queue: NoticeRequest[] = [];
  private active?: ActiveNotice;

  success(message: string): void {
    this.openKind('success', message);
  }

  error(message: string): void {
    this.openKind('error', message);
  }

  info(message: string): void {
    this.openKind('info', message);
  }

  /** Takes back what no longer holds. */
  withdraw(message: string): void {
    // One match is enough, since `openCustom` lets no message wait twice. The queue is searched
    // first because dismissing the active notice brings up the next, which could be the same
    // message.
    const waiting = this.queue.findIndex(({ data }) => data.message === message);
    if (waiting >= 0) this.queue.splice(waiting, 1);
    if (this.active?.request.data.message === message) this.active.handle.dismiss();
  }

  openCustom(request: NoticeRequest): void {
    if (!this.active) return this.show(request);
    if (this.queue.some(({ data }) => data.message === request.data.message)) return;
    if (this.queue.length >= maxWaiting) {
      if (!isError(request)) return;
      // The latest waiting notice that is no error makes room. If only errors wait, the index is
      // -1 and the queue grows past its limit.
      const spared = this.queue.findLastIndex((waiting) => !isError(waiting));
      if (spared >= 0) this.queue.splice(spared, 1);
    }
    this.openQueued(request, this.active);
  }

  openSnackBar<View>(view: ComponentType<View>, config: MatSnackBarConfig): MatSnackBarRef<View> {
    return this.snackBar.openFromComponent(view, { ...snackbarDefaults, ...config });
  }

  private openKind(kind: keyof typeof noticeKinds, message: string): void {
    // `times` keeps both durations, so the kind's table entry supplies everything but the message.
    const { icon, color, ...times } = noticeKinds[kind];
    this.openCustom({ ...times, data: { icon, color, message: inWords(message) } });
  }

  private show(request: NoticeRequest): void {
    const handle = this.openSnackBar(CustomSnackbarComponent, { duration: request.duration, data: request.data });
    this.active = { openedAt: Date.now(), handle, request };
    handle.afterDismissed().subscribe(() => {
      // Cleared even when nothing follows; otherwise the next notice would be queued behind one
      // that is gone and never be shown.
      this.active = undefined;
      const next = this.queue.shift();
      // The end of the application dismisses what is shown.
      if (next && !this.destroyRef.destroyed) this.show(next);
    });
  }

  private openQueued(request: NoticeRequest, active: ActiveNotice): void {
    // The shortened time stays with the request even if it turns out to be the last in the queue.
    this.queue.push({ ...request, duration: request.queueDuration });
    // An error opened 2 seconds ago has 6500 - 2000 = 4500 ms left; after 8 seconds the result is
    // -1500, which becomes 0.
    const remaining = active.request.queueDuration - (Date.now() - active.openedAt);
    // The timer holds this notice's own handle, so one that fires late cannot close a later
    // notice.
    setTimeout(() => active.handle.dismiss(), Math.max(remaining, 0));
  }
}
