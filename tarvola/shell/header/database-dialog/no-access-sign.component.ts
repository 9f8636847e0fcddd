/*
 * Marks a folder that cannot be reached. The reason is both label and tooltip, and the sign
 * accepts the pointer even where its surroundings do not.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { MatTooltipModule } from '@angular/material/tooltip';

@Component({
  selector: 'desktop-no-access-sign',
  imports: [MatTooltipModule],
  template: '<span role="img" [attr.aria-label]="reason" [matTooltip]="reason">⚠️</span>',
  styles: ':host { margin-left: 6px; pointer-events: auto }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NoAccessSignComponent {
  protected readonly reason = 'No access to this directory (directory may not exist or lacks permissions)';
}
