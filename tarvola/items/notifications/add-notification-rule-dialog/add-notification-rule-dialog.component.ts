/*
 * Takes an address from the form and gives it to the devices named in the dialog data. What is
 * typed drives three derived values: its type, the known addresses to offer, and a message about
 * devices that are full. submit() goes by the same values, then leaves the requests to
 * NotificationService and closes at once, without waiting for their answers.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NonNullableFormBuilder, ReactiveFormsModule, Validators } from '@angular/forms';
import { MatAutocompleteModule } from '@angular/material/autocomplete';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { environment } from '#web/core/environment/environment';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { containing } from '#web/shared/format/containing';
import { CustomValidators } from '#web/shared/forms/custom-validators';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { ItemEntityServices } from '../../cache/item-entity-services';
import { UserService } from '../../user/user.service';
import {
  addressValidator,
  hasReachedLimit,
  NOTIFICATION_EMAIL_LIMIT,
  NOTIFICATION_PHONE_LIMIT,
} from '../address-rules';
import { NotificationService } from '../notification.service';

/**
 * One type holds for all the ids, since it picks the cache in which they are looked up.
 */
export interface NotificationDevices {
  deviceIds: readonly number[];
  type: 'collar' | 'trap';
}

/** Adds one address to one or more devices. */
@Component({
  selector: 'quillmark-add-notification-rule',
  imports: [CardComponent, MatAutocompleteModule, MatButtonModule, MatIconModule, MatInputModule, ReactiveFormsModule],
  templateUrl: './add-notification-rule-dialog.component.html',
  styleUrl: './add-notification-rule-dialog.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AddNotificationRuleDialogComponent extends DialogContent<NotificationDevices> {
  private readonly itemEntityServices = inject(ItemEntityServices);
  private readonly notificationService = inject(NotificationService);
  private readonly userService = inject(UserService);

  protected readonly emailLimit = NOTIFICATION_EMAIL_LIMIT;
  protected readonly phoneLimit = NOTIFICATION_PHONE_LIMIT;
  protected readonly supportEmail = environment.supportEmail;
  protected readonly form = inject(NonNullableFormBuilder).group({
    address: ['', [Validators.required, addressValidator]],
  });

  /**
   * A form control is not a signal, so its changes are turned into one; otherwise the computed
   * values below would not follow the typing. The initial value matches the empty control.
   */
  private readonly typed = toSignal(this.form.controls.address.valueChanges, { initialValue: '' });
  private readonly typedType = computed(() => CustomValidators.getAddressType(this.typed()));
  private readonly devices = computed(() => this.itemEntityServices.withIds(this.data.type, this.data.deviceIds));

  /**
   * Offers known addresses that contain the typed text. An address already used by even one of the
   * devices is left out, as is one without an id, because a rule refers to its address by id.
   */
  protected readonly offered = computed(() => {
    const used = this.notificationService.generateAddressMap(
      this.devices().flatMap((device) => device.notifications ?? []),
    );
    const matches = containing(this.typed());
    return this.notificationService
      .addresses()
      .filter(({ addressId, value }) => addressId && !used.has(addressId) && matches(value));
  });

  /**
   * One line for each device without room for the typed kind of address, or an empty string when
   * nothing stands in the way. Emails and phone numbers are counted apart: a device with 20 email
   * rules and 3 SMS rules is named for an email but not for a phone number. Users with
   * ignoreNotificationLimit never get a message.
   */
  protected readonly limitMessage = computed(() => {
    if (this.userService.user()?.ignoreNotificationLimit) return '';
    return this.devices()
      .filter((device) => hasReachedLimit(device.notifications ?? [], this.typedType()))
      .map(({ id }) => `${ItemTypeHelper.toDeviceString(this.data.type)} ${id} reached to its notification limits`)
      .join('\n');
  });

  /**
   * The message is also the lock: any text in it stops the submission.
   */
  protected submit(): void {
    if (this.form.invalid || this.limitMessage()) return;
    // Only an exact match reuses a known address. A mere part of one, though it brings up offers,
    // is sent as a new address, which must get its id before rules can name it.
    const known = this.offered().find(({ value }) => value === this.typed());
    if (known) this.notificationService.addRules(this.data.deviceIds, known.addressId);
    else
      this.notificationService.addAddressAndRules({ type: this.typedType(), value: this.typed() }, this.data.deviceIds);
    this.close();
  }
}
