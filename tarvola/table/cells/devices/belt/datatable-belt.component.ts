/*
 * Sums up a device's belt in a short label and opens the belt dialog on a click. Label and
 * emptiness are computed from the same input, and a missing belt is treated as an object without
 * fields throughout.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import type { BeltDto } from '#common/records/items/device-build';
import { BeltDialogComponent } from '#web/shared/components/device-specs/belt-dialog/belt-dialog.component';
import { BeltInfoComponent } from '#web/shared/components/device-specs/belt-info/belt-info.component';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { HoverCardComponent } from '../../shared/hover-card/hover-card.component';

@Component({
  selector: 'table-datatable-belt',
  imports: [BeltInfoComponent, HoverCardComponent],
  templateUrl: './datatable-belt.component.html',
  styleUrl: '../../shared/cell.scss',
  host: { '[class.compact]': 'isCompactModeActivated()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableBeltComponent {
  readonly belt = input<BeltDto | null>();
  readonly idDevice = input(0);
  readonly isCompactModeActivated = input(false);

  private readonly dialogService = inject(DialogService);

  /**
   * Null, undefined and {} count as empty. A belt whose keys are present but hold null does not,
   * since only the keys are counted.
   */
  protected readonly isBeltEmpty = computed(() => Object.keys(this.belt() ?? {}).length === 0);

  protected readonly label = computed(() => {
    // The maximal length takes precedence: 60 with a length of 45 gives "60 cm", and without it
    // the label starts with "45Ø". A 0 counts as missing in both.
    const { maximalLength, length, shape } = this.belt() ?? {};
    const circumference = length ? `${length}Ø` : '';
    return `${maximalLength ? `${maximalLength} cm` : circumference} - ${shape ?? ''}`;
  });

  protected onClickBelt(): void {
    this.dialogService.open(BeltDialogComponent, { data: { belt: this.belt() ?? {}, idDevice: this.idDevice() } });
  }
}
