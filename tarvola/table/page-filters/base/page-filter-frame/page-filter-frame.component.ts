/*
 * Takes a whole page filter as a single input, so that the frame can reach the filter's public
 * signals and methods without an input of its own for each of them.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FilterHeaderComponent } from '../../../filter-controls/filter-header/filter-header.component';
import { FilterBaseComponent } from '../filter-base.component';

/** A page filter's header, and its fields while it is switched on. */
@Component({
  selector: 'quillmark-page-filter-frame',
  imports: [FilterHeaderComponent],
  templateUrl: './page-filter-frame.component.html',
  styleUrl: '../../../filter-controls/filter-body.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PageFilterFrameComponent {
  readonly filter = input.required<FilterBaseComponent>();
  readonly showToggle = input(true);
}
