/*
 * Works out from the Movebank account and the row whether the switch may be used and how it
 * stands. A toggle is undone on screen and emitted as a request, so the account stays the single
 * source of the displayed state.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { type MatSlideToggle, MatSlideToggleModule } from '@angular/material/slide-toggle';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { MovebankAccountDto } from '#common/records/account/forwarding';
import type { ShareRole } from '#common/records/enumerations/item';

/** Whether a collar's new data goes to Movebank. The switch only moves when the page passes in a changed account. */
@Component({
  selector: 'table-datatable-movebank-switch',
  imports: [MatIconModule, MatSlideToggleModule, MatTooltipModule],
  templateUrl: './datatable-movebank-switch.component.html',
  styleUrls: ['../../shared/cell.scss', './datatable-movebank-switch.component.scss'],
  host: { '[class.compact]': 'isCompactMode()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableMovebankSwitchComponent {
  readonly movebankAccount = input<MovebankAccountDto | null>();
  readonly dataRow = input<{ id?: number; idDevice?: number; role?: ShareRole }>();
  readonly isCompactMode = input(false);

  readonly toggleMovebankDevice = output<{ id: number; isInMovebank: boolean }>();
  readonly syncCollarWithMovebank = output<{ id: number }>();

  /**
   * Rows can carry their id under either name; `id` wins when both are set.
   */
  protected readonly id = computed(() => this.dataRow()?.id ?? this.dataRow()?.idDevice);
  protected readonly isAllowed = computed(
    () => this.dataRow()?.role !== 'READER' && !!this.movebankAccount()?.movebankUsername,
  );
  /**
   * A missing account, list or device entry counts as not forwarding.
   */
  protected readonly isForwarding = computed(
    () => !!this.movebankAccount()?.deviceList?.find(({ idDevice }) => idDevice === this.id())?.forwardData,
  );

  protected onToggle(toggle: MatSlideToggle, id: number): void {
    // The toggle has already flipped itself. An unchanged binding would not set it back, so this
    // is done by hand.
    toggle.checked = this.isForwarding();
    // Sends the state before the click: switching on a collar that is not forwarding emits false.
    this.toggleMovebankDevice.emit({ id, isInMovebank: this.isForwarding() });
  }
}
