/*
 * Draws a 20px icon that takes its colour from the surrounding text, from either of two sources.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';

/** A registered vector icon or, without one, a font icon. */
@Component({
  selector: 'table-icon',
  imports: [MatIconModule],
  template: `
    @if (svgIcon(); as name) {
      <mat-icon [svgIcon]="name" />
    } @else {
      <mat-icon>{{ icon() }}</mat-icon>
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      vertical-align: top;
    }

    mat-icon.mat-icon.mat-icon-no-color {
      width: 20px;
      height: 20px;
      margin: 0;
      color: inherit;
      font-size: 20px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TableIconComponent {
  /**
   * Used only if `svgIcon` is missing or empty.
   */
  readonly icon = input<string>();
  /**
   * The name must be registered with Material's icon registry, and wins if both inputs are set.
   */
  readonly svgIcon = input<string>();
}
