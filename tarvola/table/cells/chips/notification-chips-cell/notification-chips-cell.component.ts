/*
 * Shows the notification rules of one device as chips and turns a chosen address or typed text
 * into requests to the parent. Typed text is cut into pieces, and each takes one of three ways: a
 * known address becomes a rule just as a chosen one does, a new valid one is emitted together with
 * the device, and a refused one may go back into the editor. Nothing is stored here, so chips and
 * options change only with the inputs.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output, viewChild, Output } from '@angular/core';
import {
  type NewNotificationAddressDto,
  type NewNotificationRuleDto,
  NOTIFICATION_SWITCHES,
  type NotificationAddressDto,
  type NotificationRuleDto,
} from '#common/records/account/notification';
import type { ShareRole } from '#common/records/enumerations/item';
import { LoggedInUserService } from '#web/core/auth/logged-in-user.service';
import { ClipboardService } from '#web/shared/clipboard/clipboard.service';
import { AnswerOutput } from '#web/shared/dialog/answer-output';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmationDialogComponent } from '#web/shared/dialogs/confirmation-dialog/confirmation-dialog.component';
import { CustomValidators } from '#web/shared/forms/custom-validators';
import { TableCollapseService } from '../../../selection/table-collapse.service';
import { chipOf, joinedLabels, optionOf } from '../chip-entries';
import { ChipsCellComponent } from '../chips-cell/chips-cell.component';
import { splitAddresses } from './typed-addresses';

export interface AddressForDevices {
  address: NewNotificationAddressDto;
  deviceIds: number[];
}

/**
 * Holds true under each name in NOTIFICATION_SWITCHES, so a new rule starts with all switches on,
 * and a switch added to that list is covered without a change here.
 */
const allEvents = Object.fromEntries(NOTIFICATION_SWITCHES.map((name) => [name, true]));

/** The addresses that are notified of a device's events. */
@Component({
  selector: 'table-notification-chips-cell',
  imports: [ChipsCellComponent],
  templateUrl: './notification-chips-cell.component.html',
  styleUrl: '../chips-host.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NotificationChipsCellComponent {
  readonly device = input<{ id?: number; idDevice?: number; role?: ShareRole }>();
  readonly rules = input<readonly NotificationRuleDto[]>();
  readonly addresses = input<readonly NotificationAddressDto[]>();
  readonly readonly = input<boolean>();
  readonly isCompactModeActivated = input(false);

  readonly addRule = output<NewNotificationRuleDto>();
  @Output() readonly deleteRule = new AnswerOutput<NotificationRuleDto>();
  readonly addAddressAndRules = output<AddressForDevices>();

  protected readonly collapseService = inject(TableCollapseService);
  private readonly dialogService = inject(DialogService);
  private readonly clipboardService = inject(ClipboardService);
  private readonly loggedInUser = inject(LoggedInUserService);
  private readonly editor = viewChild.required(ChipsCellComponent);

  protected readonly validators = [CustomValidators.address];
  /**
   * An id of 0 falls through to idDevice just as a missing one does: { id: 0, idDevice: 42 } gives
   * 42. Rules are matched against this number by their collarId.
   */
  protected readonly deviceId = computed(() => this.device()?.id || this.device()?.idDevice);
  private readonly rulesOfDevice = computed(() =>
    (this.rules() ?? []).filter(({ collarId }) => collarId === this.deviceId()),
  );
  protected readonly items = computed(() =>
    this.rulesOfDevice().map((rule) => chipOf(rule.id, rule.notificationAddressValue, rule)),
  );
  protected readonly overflowTooltip = computed(() => joinedLabels(this.items()));

  protected readonly options = computed(() => {
    // Compared by address id, so an address that already has a rule for this device is not offered
    // again, while rules of other devices do not matter.
    const used = new Set(this.rulesOfDevice().map((rule) => rule.notificationAddressId));
    return (this.addresses() ?? [])
      .filter(({ addressId }) => !used.has(addressId))
      .map((address) => optionOf(address.addressId, address.value, address));
  });

  protected onText(text: string, deviceId: number, isFinished: boolean): void {
    // Without the set, an address typed twice would be emitted twice, as the lookup in tryToAdd
    // may not know yet what was just sent.
    const pieces = [...new Set(splitAddresses(text, isFinished))];
    // This filter also does the adding: tryToAdd emits for a piece that it accepts and returns
    // false for one that must be kept.
    const refused = pieces.filter((piece) => !this.tryToAdd(piece, deviceId));
    // With one valid piece and "xyz", only "xyz" is put back. If all pieces are refused, or there
    // are none, the editor gets undefined instead of a text joined anew.
    this.editor().restoreText(refused.length === pieces.length ? undefined : refused.join(' '));
  }

  protected onSelected({ addressId }: NotificationAddressDto, deviceId: number): void {
    this.addRule.emit({ collarId: deviceId, notificationAddressId: addressId, ...allEvents });
  }

  protected onRemove(rule: NotificationRuleDto): void {
    // The rule reaches the parent only from the confirmation, so closing the dialog otherwise
    // leaves it in place.
    this.dialogService.open(ConfirmationDialogComponent, {
      afterConfirm: () => this.deleteRule.emit(rule),
    });
  }

  protected onChipClick(rule: NotificationRuleDto): void {
    // The copy is not awaited, and for a user who is not an admin the click does nothing here.
    if (this.loggedInUser.isAdmin()) void this.clipboardService.copy(rule.notificationAddressValue ?? '');
  }

  private tryToAdd(value: string, deviceId: number): boolean {
    // The match is exact, so a different spelling or case counts as a new address.
    const known = this.addresses()?.find((address) => address.value === value);
    if (known) {
      this.onSelected(known, deviceId);
      return true;
    }
    // The validator is called outside a form, with a bare object in place of the control. Like
    // other Angular validators it answers with errors for a bad value, so a truthy result means
    // refusal.
    if (CustomValidators.address({ value })) return false;
    this.addAddressAndRules.emit({
      address: { type: CustomValidators.getAddressType(value), value },
      deviceIds: [deviceId],
    });
    return true;
  }
}
