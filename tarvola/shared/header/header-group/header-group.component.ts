/*
 * Passes its inputs to the template and keeps no state. The host binding of `title` to null takes
 * the HTML attribute off the element, because a caller's plain `title="..."` would also bring up
 * the browser's own tooltip.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';

/** A titled box around a row of header items. */
@Component({
  selector: 'quillmark-header-group',
  imports: [MatIconModule, MatTooltipModule],
  templateUrl: './header-group.component.html',
  styleUrl: './header-group.component.scss',
  host: { '[attr.data-testid]': '"header-group-" + (title() ?? "")', '[attr.title]': 'null' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HeaderGroupComponent {
  readonly title = input<string>();
  readonly icon = input<string>();
  readonly headerTooltip = input<string>();
}
