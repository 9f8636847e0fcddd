/*
 * Carries a label, a tooltip and two display flags for a value that the parent places inside the
 * element. The in-line flag acts through a class on the host element, so the stylesheet can react
 * to it.
 */
import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';

/** One labelled value; the value is the element's content. */
@Component({
  selector: 'quillmark-details-item',
  imports: [MatIconModule, MatTooltipModule, NgTemplateOutlet],
  templateUrl: './details-item.component.html',
  styleUrl: './details-item.component.scss',
  host: { '[class.in-line]': 'isInLine()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DetailsItemComponent {
  readonly header = input<string | null>();
  /**
   * Because of booleanAttribute, the bare attribute `isSmall` in a template counts as true, while
   * the text "false" counts as false.
   */
  readonly isSmall = input(false, { transform: booleanAttribute });
  readonly isInLine = input(false, { transform: booleanAttribute });
  readonly tooltip = input<string | null>();
}
