/*
 * Passes the parts of a single fact to its template and holds no logic or state of its own. Every
 * input is optional, so a parent can bind a value that is still missing.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';

/** One fact of a top bar. Without anything to tell, it takes no room. */
@Component({
  selector: 'quillmark-details-top-bar-item',
  imports: [MatIconModule, MatTooltipModule],
  templateUrl: './details-top-bar-item.component.html',
  styleUrl: './details-top-bar-item.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DetailsTopBarItemComponent {
  readonly header = input<string | null>();
  readonly value = input<string | number | null>();
  readonly extraInfo = input<string | null>();
  readonly tooltip = input<string | null>();
  /**
   * The bare attribute is enough to switch it on, thanks to the booleanAttribute transform.
   */
  readonly isBold = input(false, { transform: booleanAttribute });
  readonly icon = input<string | null>();
  readonly badge = input<string | number | null>();
}
