/*
 * Shows a registered SVG icon when the item names one, and otherwise its font icon, followed by
 * the caption. The host has no box of its own, so both become direct layout children of the
 * surrounding element.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import type { NavigationItem } from './navigation-items';

/** An item's icon and caption, laid out by the link or button around them. */
@Component({
  selector: 'quillmark-navigation-caption',
  imports: [MatIconModule],
  template: `
    @if (item().svgIcon; as name) {
      <mat-icon [svgIcon]="name" />
    } @else {
      <mat-icon>{{ item().icon }}</mat-icon>
    }
    <span>{{ item().caption }}</span>
  `,
  styles: `
    :host {
      display: contents;
    }

    mat-icon {
      width: 20px;
      height: 20px;
      font-size: 20px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NavigationCaptionComponent {
  /**
   * Required, since the template reads it without a fallback.
   */
  readonly item = input.required<NavigationItem>();
}
