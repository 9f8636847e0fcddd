/*
 * Turns the belt it is given into labelled rows by way of beltRows.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import type { BeltDto } from '#common/records/items/device-build';
import { DetailsItemComponent } from '../../details-item/details-item.component';
import { beltRows } from '../belt-rows';

@Component({
  selector: 'quillmark-belt-info',
  imports: [DetailsItemComponent],
  templateUrl: './belt-info.component.html',
  styleUrl: './belt-info.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class BeltInfoComponent {
  readonly belt = input<BeltDto | null>();

  /**
   * A missing belt is read as an empty object, because beltRows destructures its argument; the
   * result is then an empty list.
   */
  protected readonly rows = computed(() => beltRows(this.belt() ?? {}));
}
