/*
 * Shows a value as text and, unless it is read-only, toggles an overlay with the editor on a
 * click. Opening and closing go through `setOpen`, which keeps the `isOpen` signal and the
 * `openChange` output in step. The editor also closes when `isClosed` turns true, or on Enter,
 * which is followed on the whole document from key down to key up.
 */
import { CdkTrapFocus } from '@angular/cdk/a11y';
import { CdkConnectedOverlay, OverlayModule } from '@angular/cdk/overlay';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  type ElementRef,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { ConnectedPosition } from '@angular/cdk/overlay';
import { observeSize } from '../../layout/observe-size';

/**
 * In order of preference, as the overlay takes the first position that fits the window: below the
 * value, then above it, each time trying the start edge before the end edge. The gap of 4 pixels
 * turns negative above, where it must point upwards.
 */
const overlayPositions: ConnectedPosition[] = [
  { originX: 'start', originY: 'bottom', overlayX: 'start', overlayY: 'top', offsetY: 4 },
  { originX: 'end', originY: 'bottom', overlayX: 'end', overlayY: 'top', offsetY: 4 },
  { originX: 'start', originY: 'top', overlayX: 'start', overlayY: 'bottom', offsetY: -4 },
  { originX: 'end', originY: 'top', overlayX: 'end', overlayY: 'bottom', offsetY: -4 },
];

/** A labelled value that opens its content, the editor, in an overlay. */
@Component({
  selector: 'quillmark-header-item',
  imports: [CdkTrapFocus, MatButtonModule, MatIconModule, MatTooltipModule, OverlayModule],
  templateUrl: './header-item.component.html',
  styleUrl: './header-item.component.scss',
  host: {
    '[class.limited]': '!noEllipsis() && !readonly()',
    '(document:keydown.enter)': 'onEnterPressed($event)',
    '(document:keyup.enter)': 'onEnterReleased()',
  },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HeaderItemComponent {
  readonly label = input<string>();
  readonly icon = input<string>();
  readonly headerTooltip = input<string>();
  readonly value = input<string | number | null>();
  /** The value's tooltip; the value itself when absent. */
  readonly hover = input<string>();
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly noPadding = input(false, { transform: booleanAttribute });
  readonly noEllipsis = input(false, { transform: booleanAttribute });
  /** Closes the editor each time it turns true. */
  readonly isClosed = input(false, { transform: booleanAttribute });

  readonly openChange = output<boolean>();

  readonly isOpen = signal(false);

  protected readonly overlayPositions = overlayPositions;
  /**
   * `??` lets 0 show as "0"; only null and undefined become blank.
   */
  protected readonly text = computed(() => String(this.value() ?? ''));
  protected readonly placeholderName = computed(() => (this.readonly() ? '' : 'Select'));

  private readonly overlay = viewChild.required(CdkConnectedOverlay);
  private readonly editor = viewChild<ElementRef<HTMLElement>>('editor');

  /** Whether the Enter key that is down will close the editor, and does not open it, or choose or press something in it. */
  private isClosingByEnter = false;

  constructor() {
    effect(() => {
      if (this.isClosed()) {
        // Untracked, so that `isClosed` alone can rerun the effect. An item reopened while the
        // input stays true therefore stays open.
        untracked(() => this.onClose());
      }
    });
    // A choice can add fields to the open editor, which would then run over the window's edge.
    effect((onDestroy) => {
      // Reruns when the editor element appears or goes. `onDestroy` here is the effect's own
      // cleanup hook, which fires before each rerun and not just at the component's end, so the
      // watch on an old element can stop in time.
      const editor = this.editor()?.nativeElement;
      if (editor) observeSize(editor, { onDestroy }, () => this.overlay().overlayRef.updatePosition());
    });
  }

  onClose(): void {
    this.setOpen(false);
  }

  protected onClickValue(): void {
    if (!this.readonly()) {
      this.setOpen(!this.isOpen());
    }
  }

  protected onEnterPressed(event: Event): void {
    // The event reaches the document last, after handlers inside the editor have had their turn. A
    // prevented default shows that one of them used the key; on a button, Enter presses the
    // button.
    const hasOwnUse = event.defaultPrevented || event.target instanceof HTMLButtonElement;
    this.isClosingByEnter = this.isOpen() && !hasOwnUse;
  }

  protected onEnterReleased(): void {
    // Asks again whether the editor is open, since it may have been closed between key down and
    // key up, and `openChange` would then emit false twice.
    if (this.isClosingByEnter) this.closeIfOpen();
    this.isClosingByEnter = false;
  }

  protected closeIfOpen(): void {
    if (this.isOpen()) {
      this.onClose();
    }
  }

  private setOpen(isOpen: boolean): void {
    // Set before the output emits, so a listener that reads `isOpen` sees the new state.
    this.isOpen.set(isOpen);
    this.openChange.emit(isOpen);
  }
}
