/*
 * Keeps one current operation in static state and passes reports to its view, a desktop window or
 * the phone page. The methods for the kinds of work choose title and text and lead to `create`,
 * which first closes the previous view silently. However a view closes, its listener ends in
 * `end`, which clears the current operation and decides from the two flags which callbacks run.
 * One shared timer serves the delayed closes.
 */
import type { AppWindow } from '#desktop/platform/interfaces/windows';
import { CatchUtil } from '../catch.util';
import { ProgressTextEnum, ProgressTitleEnum, SyncProgressEnum } from '../enums/progress.enum';
import { Lib } from '../lib';
import type { ProgressConfig, ProgressView } from './progress-config';
import { ProgressWindow } from './progress-window';
import { ProgressWindowMobileService } from './progress-window-mobile.service';

type Callback = () => unknown;

/**
 * One run and its view. The flags are read only when the view closes, so they must be set before
 * that.
 */
interface Operation {
  config: ProgressConfig;
  view: ProgressView;
  isComplete: boolean;
  isSilent: boolean;
}

/** Shows the latest long operation; earlier ones go on unseen. Closing the window early cancels what it shows. */
export class ProgressWindowService {
  static getParent?: () => AppWindow | undefined;

  private static it?: Operation;
  private static closeTimeout?: NodeJS.Timeout;

  static autoUpdate(token: { cancel(): void }): void {
    const onCancel = () => token.cancel();
    ProgressWindowService.create({ title: ProgressTitleEnum.UPDATE, text: ProgressTextEnum.UPDATE, onCancel });
  }

  /** A sign-in and the run that follows it share one window. */
  static sync(options: { text: string; onCancel?: Callback; indeterminate?: boolean }): void {
    const title = ProgressTitleEnum.SYNC;
    const { it } = ProgressWindowService;
    // A completed window is not taken over: its `isComplete` stays set, so closing it would skip
    // the `onCancel` of the new run.
    if (!it || it.isComplete || !ProgressWindowService.isOpen(title))
      return ProgressWindowService.createModal({ title, ...options });
    // `end` reads the config when the window closes, so callbacks merged here replace the earlier
    // ones; an `onCancel` missing from the options leaves the earlier one in place.
    it.config = { ...it.config, ...options };
    it.view.text(options.text);
  }

  static rfConnection(text: string, onClose?: Callback): void {
    const title = ProgressTitleEnum.RF_CONNECTION;
    if (ProgressWindowService.isOpen(title)) ProgressWindowService.text(text);
    else ProgressWindowService.createModal({ title, text, indeterminate: true, onClose });
  }

  static motionExport(fileType: string, onCancel?: Callback): void {
    const text = `Exporting data to .${fileType} file...`;
    ProgressWindowService.createModal({ title: ProgressTitleEnum.MOTION_EXPORT, text, indeterminate: true, onCancel });
  }

  static deadReckoningExport(onCancel?: Callback): void {
    const text = 'Exporting data to .csv file...';
    ProgressWindowService.createModal({ title: ProgressTitleEnum.MOTION_EXPORT, text, onCancel });
  }

  static motionImport(): void {
    ProgressWindowService.createModal({ title: ProgressTitleEnum.MOTION_IMPORT, text: 'Importing .bin file...' });
  }

  static motionShareUpload(fileName: string, onCancel?: Callback): void {
    const text = `Uploading file ${fileName} to share...`;
    ProgressWindowService.createModal({ title: ProgressTitleEnum.MOTION_SHARE_UPLOAD, text, onCancel });
  }

  static motionShareDownload(fileName: string, onCancel?: Callback): void {
    const text = `Downloading file ${fileName} from share...`;
    ProgressWindowService.createModal({ title: ProgressTitleEnum.MOTION_SHARE_DOWNLOAD, text, onCancel });
  }

  static create(config: ProgressConfig): void {
    // Comes before the new view exists: closing calls `end` synchronously, which clears `it`. It
    // also drops a pending delayed close that would otherwise hit the new window.
    ProgressWindowService.silentClose();
    // Reads `operation` only when called, so a view must not call it from within its constructor.
    const onClose = () => ProgressWindowService.end(operation);
    const view = Lib.isMobile ? new ProgressWindowMobileService(config, onClose) : new ProgressWindow(config, onClose);
    const operation: Operation = { config, view, isComplete: false, isSilent: false };
    ProgressWindowService.it = operation;
  }

  static progress(percent: number, text?: string): void {
    const operation = ProgressWindowService.it;
    operation?.view.progress(percent, text);
    // The negated comparison also returns for NaN. 99 only moves the bar; 100 completes the view,
    // replaces the text and makes a later close skip `onCancel`.
    if (!operation || !(percent >= 100)) return;
    operation.view.complete();
    operation.view.text(ProgressTextEnum.COMPLETE);
    operation.isComplete = true;
  }

  /** For an operation that has just opened its window: `report` runs only while that is still the open one. */
  static whileOpen<Values extends unknown[]>(report: (...values: Values) => void): (...values: Values) => void {
    // Compares the operation itself and not its title, so a second window of the same kind does
    // not receive reports meant for the first.
    const { it } = ProgressWindowService;
    return (...values) => {
      if (ProgressWindowService.it === it) report(...values);
    };
  }

  static text(text: string): void {
    ProgressWindowService.it?.view.text(text);
  }

  static eventProgress(done: number, total: number): void {
    if (!ProgressWindowService.isOpen(ProgressTitleEnum.SYNC)) return;
    const { EVENT_UPLOAD: from, POSITION_DATA: to } = SyncProgressEnum;
    // Maps the share of events onto the stretch between the two marks: 1 of 2 gives `from` plus
    // half the distance, rounded down. With no events at all, the stretch counts as done.
    ProgressWindowService.progress(total > 0 ? from + Math.floor(((to - from) * done) / total) : to);
  }

  static startPositionDownload(): void {
    if (ProgressWindowService.isOpen(ProgressTitleEnum.SYNC))
      ProgressWindowService.text(ProgressTextEnum.POSITION_DOWNLOAD);
  }

  /** A later `close` or `create` replaces a delayed close. */
  static close(delay?: number): void {
    // The timer closes whatever is open when it fires, so there must be no more than one and each
    // new call has to clear it. A delay of 0 closes at once.
    clearTimeout(ProgressWindowService.closeTimeout);
    if (delay) ProgressWindowService.closeTimeout = setTimeout(() => ProgressWindowService.close(), delay);
    else ProgressWindowService.it?.view.close();
  }

  /** Closes without running the cancel and close callbacks. */
  static silentClose(delay?: number): void {
    // Marked at once and not when the delay ends, so closing by the user in the meantime runs no
    // callbacks either.
    if (ProgressWindowService.it) ProgressWindowService.it.isSilent = true;
    ProgressWindowService.close(delay);
  }

  static focus(): void {
    ProgressWindowService.it?.view.focus();
  }

  /** With a title, whether it is open for that kind of operation. */
  static isOpen(title?: string): boolean {
    const { it } = ProgressWindowService;
    return it !== undefined && (!title || it.config.title === title);
  }

  static hasParent(): boolean {
    // Compared with `false`, because without a getter or a window the chain yields undefined,
    // which must not count as a parent.
    return ProgressWindowService.getParent?.()?.isDestroyed === false;
  }

  private static createModal(config: ProgressConfig): void {
    const parent = ProgressWindowService.getParent?.();
    ProgressWindowService.create({ ...config, parent, modal: parent !== undefined });
  }

  private static end({ config, isComplete, isSilent }: Operation): void {
    // Cleared before the callbacks, as one of them may open the next window, whose operation would
    // otherwise be wiped here.
    ProgressWindowService.it = undefined;
    if (isSilent) return;
    for (const callback of [isComplete ? undefined : config.onCancel, config.onClose]) {
      // `Promise.try` turns a synchronous throw into a rejection, so a failing `onCancel` cannot
      // stop `onClose`. Neither is awaited: `onClose` starts while an asynchronous `onCancel` may
      // still be running.
      if (callback) Promise.try(callback).catch(CatchUtil.ignore());
    }
  }
}
