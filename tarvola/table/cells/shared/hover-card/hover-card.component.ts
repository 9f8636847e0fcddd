import { type ConnectedPosition, OverlayModule } from '@angular/cdk/overlay';
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, input, signal, type TemplateRef } from '@angular/core';

/** Shows a floating card beside its content while the pointer is on it. */
@Component({
  selector: 'table-hover-card',
  imports: [NgTemplateOutlet, OverlayModule],
  templateUrl: './hover-card.component.html',
  styleUrl: './hover-card.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HoverCardComponent {
  readonly card = input.required<TemplateRef<unknown>>();
  /** With a delay, the pointer can travel into the card, for example to scroll it. */
  readonly closeDelay = input(0);

  protected readonly isOpen = signal(false);
  protected readonly positions: ConnectedPosition[] = [
    { originX: 'end', originY: 'top', overlayX: 'start', overlayY: 'top', offsetX: 6 },
    { originX: 'end', originY: 'bottom', overlayX: 'start', overlayY: 'bottom', offsetX: 6 },
    { originX: 'start', originY: 'top', overlayX: 'end', overlayY: 'top', offsetX: -6 },
    { originX: 'start', originY: 'bottom', overlayX: 'end', overlayY: 'bottom', offsetX: -6 },
  ];

  private closeTimer?: ReturnType<typeof setTimeout>;

  protected open(): void {
    clearTimeout(this.closeTimer);
    this.isOpen.set(true);
  }

  protected close(): void {
    clearTimeout(this.closeTimer);
    this.closeTimer = setTimeout(() => this.isOpen.set(false), this.closeDelay());
  }
}
