/*
 * Draws a filter's title row and reports clicks on the title and changes of the toggle. It holds
 * no state of its own: whether the filter is enabled comes in as an input, so the parent has to
 * answer an event by changing that input.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { MatSlideToggleModule } from '@angular/material/slide-toggle';
import { MatTooltipModule } from '@angular/material/tooltip';

@Component({
  selector: 'quillmark-filter-header',
  imports: [MatIconModule, MatSlideToggleModule, MatTooltipModule],
  templateUrl: './filter-header.component.html',
  styleUrl: './filter-header.component.scss',
  host: { '[class.with-line]': 'showLine() && !isFilterEnabled()', '[attr.title]': 'null' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FilterHeaderComponent {
  readonly isFilterEnabled = input(false);
  readonly title = input<string>();
  readonly icon = input<string>();
  readonly svgIcon = input<string>();
  readonly showToggle = input(true);
  readonly showLine = input(true);
  readonly disabled = input(false);
  readonly titleTooltip = input('');

  readonly enabledFilterToggle = output<boolean>();
  readonly titleClicked = output();

  protected onTitleClick(): void {
    // A disabled header swallows the click, so parents need no check of their own.
    if (!this.disabled()) this.titleClicked.emit();
  }
}
