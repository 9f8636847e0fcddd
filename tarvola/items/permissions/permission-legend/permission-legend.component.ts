/*
 * Supplies the fixed texts of a legend that links each role to a colour; there are no inputs and
 * no state that changes.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { HoverCardComponent } from '#web/table/cells/shared/hover-card/hover-card.component';

/** Explains the colours of the ids in the list behind a member count. */
@Component({
  selector: 'quillmark-permission-legend',
  imports: [HoverCardComponent, MatButtonModule, MatIconModule],
  templateUrl: './permission-legend.component.html',
  styleUrl: './permission-legend.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PermissionLegendComponent {
  /**
   * Ordered from the highest role down to none. The colour is given in words only, so recolouring
   * the ids means updating these texts too.
   */
  protected readonly entries = [
    { role: 'OWNER', text: 'Green -> Owner' },
    { role: 'DEVICE_MANAGER', text: 'Orange -> Device Manager' },
    { role: 'DATA_MANAGER', text: 'Blue -> Data Manager' },
    { role: 'READER', text: 'Black -> Reader' },
    { role: 'NONE', text: 'Grey -> No Permission' },
  ];
}
