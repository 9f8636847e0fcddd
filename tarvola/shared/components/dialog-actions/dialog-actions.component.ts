/*
 * Offers texts, an icon, a colour and disabled states for a cancel and a confirm button, and
 * reports the user's choice through two outputs. It closes nothing itself; the dialog that listens
 * has to act.
 */
import {
  afterNextRender,
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  input,
  output,
  viewChild,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';

/** The pair of buttons that ends most dialogs: one that backs out, one that goes ahead. */
@Component({
  selector: 'quillmark-dialog-actions',
  imports: [MatButtonModule, MatIconModule],
  templateUrl: './dialog-actions.component.html',
  host: { class: 'actions' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DialogActionsComponent {
  readonly cancelText = input('Cancel');
  readonly hideCancel = input(false, { transform: booleanAttribute });
  readonly cancelDisabled = input(false, { transform: booleanAttribute });
  readonly confirmText = input('Confirm');
  readonly confirmIcon = input('check_circle');
  readonly confirmColor = input<'accent' | 'warn'>('accent');
  readonly confirmDisabled = input(false, { transform: booleanAttribute });
  readonly focusConfirm = input(false, { transform: booleanAttribute });

  readonly cancelled = output();
  readonly confirmed = output();

  /**
   * Reading ElementRef yields the DOM element that focus() needs, whatever directive sits on it.
   * The template must keep a `confirm` reference, since a required query throws when it finds
   * none.
   */
  private readonly confirmButton = viewChild.required<unknown, ElementRef<HTMLElement>>('confirm', {
    read: ElementRef,
  });

  constructor() {
    // The button exists only after rendering, so focusing has to wait until then. The callback
    // runs once; setting focusConfirm later moves no focus.
    afterNextRender(() => {
      if (this.focusConfirm()) {
        this.confirmButton().nativeElement.focus();
      }
    });
  }
}
