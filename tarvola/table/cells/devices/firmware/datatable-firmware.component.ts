import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';

@Component({
  selector: 'table-datatable-firmware',
  imports: [MatIconModule, MatTooltipModule],
  templateUrl: './datatable-firmware.component.html',
  styleUrl: '../../shared/cell.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableFirmwareComponent {
  readonly value = input<string | null>();
  readonly hasWrite = input<boolean>();
  readonly hasNewerFirmware = input<boolean>();
  /** Why the device cannot be updated now. */
  readonly objection = input<string>();

  /** Gives the click, which the listener may keep from the row. */
  readonly firmwareUpgrade = output<MouseEvent>();
}
