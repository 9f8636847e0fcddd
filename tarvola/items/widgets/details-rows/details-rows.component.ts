/*
 * Draws a list of prepared rows and decides nothing about their content. With display set to
 * contents the host has no box of its own, so its children become items of the parent's grid.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { MatTooltipModule } from '@angular/material/tooltip';
import { DetailsItemComponent } from '#web/shared/components/details-item/details-item.component';
import type { SpecRow } from '#web/shared/components/device-specs/spec-row';

/** Labelled values that take their places in the grid of the parent. */
@Component({
  selector: 'quillmark-details-rows',
  imports: [DetailsItemComponent, MatTooltipModule],
  templateUrl: './details-rows.component.html',
  host: { style: 'display: contents' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DetailsRowsComponent {
  /**
   * Required, so a parent with nothing to show passes an empty list.
   */
  readonly rows = input.required<readonly SpecRow[]>();
  /** By header. */
  readonly hoverTexts = input<Partial<Record<string, string>>>({});
}
