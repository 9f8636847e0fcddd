import { inject, Injectable } from '@angular/core';
import type { ComponentType } from '@angular/cdk/portal';
import { MatDialog, type MatDialogConfig, type MatDialogRef } from '@angular/material/dialog';
import type { Observable } from 'rxjs';
import type { DialogDataOf, DialogResultOf } from './dialog-content';
import { type DialogFrameData, DialogWrapperComponent } from './dialog-wrapper.component';

export interface DialogOptions<Content> {
  data?: DialogDataOf<Content>;
  /** Stores the result. The dialog closes once that has succeeded; after a failure it still holds all that was entered. */
  save?: (result: DialogResultOf<Content>) => Observable<unknown>;
  /** Runs for every result but false, null and none; 0 and the empty text confirm too. */
  afterConfirm?: (result: DialogResultOf<Content>) => void;
  afterCancel?: () => void;
  /** Gives the content component before it is drawn, for example to listen to its outputs while the dialog stays open. */
  afterOpened?: (content: Content) => void;
  config?: MatDialogConfig;
  resizable?: boolean;
}

export type DialogHandle<Content> = MatDialogRef<
  DialogWrapperComponent<Content>,
  DialogResultOf<Content> | false | null
>;

const baseConfig: MatDialogConfig = {
  width: '25rem',
  maxWidth: '100vw',
  height: 'fit-content',
  maxHeight: '98dvh',
  panelClass: 'custom-dialog',
  autoFocus: 'dialog',
  // The frame closes it, unless that would cost what was entered.
  closeOnNavigation: false,
};

const isCancel = (result: unknown): result is false | null | undefined => result === false || result == null;

function saveBeforeClosing<Content>(
  handle: DialogHandle<Content>,
  save: (result: DialogResultOf<Content>) => Observable<unknown>,
): void {
  const close = handle.close.bind(handle);
  const { isSaving } = handle.componentInstance;
  // Not the library's `closePredicate`: it is asked once more when the result is stored, and knows no types.
  handle.close = (result) => {
    // The answer decides. Escape would cost what was entered if it is refused, and a second click would store it twice.
    if (isSaving()) return;
    if (isCancel(result)) return close(result);
    isSaving.set(true);
    save(result).subscribe({ complete: () => close(result), error: () => isSaving.set(false) });
  };
}

/** Opens every dialog of the application, inside a frame that can be dragged and, on request, resized. */
@Injectable({ providedIn: 'root' })
export class DialogService {
  private readonly dialog = inject(MatDialog);

  open<Content>(component: ComponentType<Content>, options: DialogOptions<Content> = {}): DialogHandle<Content> {
    const data: DialogFrameData<Content> = {
      originalComponent: component,
      originalData: options.data,
      hasSave: options.save !== undefined,
      resizable: options.resizable ?? false,
    };
    // The first dialog's backdrop already dims the page.
    const backdrop = this.dialog.openDialogs.length > 0 && { backdropClass: 'cdk-overlay-transparent-backdrop' };
    const config = { ...baseConfig, ...backdrop, ...options.config, data };
    const handle: DialogHandle<Content> = this.dialog.open(DialogWrapperComponent<Content>, config);

    if (options.save) saveBeforeClosing(handle, options.save);
    handle.componentInstance.originalInstance$.subscribe((content) => options.afterOpened?.(content));
    handle.afterClosed().subscribe((result) => {
      if (isCancel(result)) {
        options.afterCancel?.();
      } else {
        options.afterConfirm?.(result);
      }
    });
    return handle;
  }

  /** Whether a dialog is storing its result. That can take several requests, one after the other. */
  isSaving(): boolean {
    return this.frames().some((frame) => frame.isSaving());
  }

  /** Whether a dialog holds what nobody has stored so far. */
  isFilledIn(): boolean {
    return this.frames().some((frame) => frame.isFilledIn && frame.frameData.hasSave);
  }

  /** Whether "Back" leaves a dialog open, which is about the page beneath. */
  holdsPage(): boolean {
    return this.frames().some((frame) => frame.staysOpen());
  }

  openWide<Content>(component: ComponentType<Content>, options?: DialogOptions<Content>): DialogHandle<Content> {
    return this.openSized(component, { width: '50rem' }, options);
  }

  openWider<Content>(component: ComponentType<Content>, options?: DialogOptions<Content>): DialogHandle<Content> {
    return this.openSized(component, { width: '100rem' }, options);
  }

  openWiderTall<Content>(component: ComponentType<Content>, options?: DialogOptions<Content>): DialogHandle<Content> {
    return this.openSized(component, { width: '100rem', height: '98dvh' }, options);
  }

  private frames(): DialogWrapperComponent<unknown>[] {
    const frames = this.dialog.openDialogs.map(({ componentInstance }) => componentInstance);
    return frames.filter((frame) => frame instanceof DialogWrapperComponent);
  }

  private openSized<Content>(
    component: ComponentType<Content>,
    size: MatDialogConfig,
    options: DialogOptions<Content> = {},
  ): DialogHandle<Content> {
    const config = { ...size, ...options.config };
    return this.open(component, { ...options, config, resizable: options.resizable ?? true });
  }
}
