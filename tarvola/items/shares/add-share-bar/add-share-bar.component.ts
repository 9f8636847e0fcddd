/*
 * Lets the user enter an address and a role, and emits them as one share; storing it is left to
 * the listener. The suggestions follow what is typed, and the roles on offer follow two inputs.
 * When an existing share is given, an effect fills the form from it and locks the address, so that
 * only the role can be changed.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import {
  FormControl,
  type FormGroupDirective,
  NonNullableFormBuilder,
  ReactiveFormsModule,
  Validators,
} from '@angular/forms';
import { MatAutocompleteModule } from '@angular/material/autocomplete';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatSelectModule } from '@angular/material/select';
import type { ShareRole } from '#common/records/enumerations/item';
import type { ShareDto } from '#common/records/items/share';
import { containing } from '#web/shared/format/containing';
import { ItemService } from '../../item/item.service';
import { requestableRoles } from '../../permission-requests/requestable-roles';

/** The form of one share. */
@Component({
  selector: 'quillmark-add-share-bar',
  imports: [
    MatAutocompleteModule,
    MatButtonModule,
    MatIconModule,
    MatInputModule,
    MatSelectModule,
    ReactiveFormsModule,
  ],
  templateUrl: './add-share-bar.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AddShareBarComponent {
  private readonly itemService = inject(ItemService);

  readonly isAtLeastDeviceManager = input(false);
  readonly showDeviceManager = input(false);
  /** A share whose role is to be changed; its address is fixed. */
  readonly existingShare = input<ShareDto>();
  readonly createShare = output<{ share: ShareDto }>();

  protected readonly form = inject(NonNullableFormBuilder).group({
    email: ['', [Validators.required, Validators.email]],
    role: new FormControl<ShareRole | null>('DATA_MANAGER', { nonNullable: true, validators: Validators.required }),
  });

  /**
   * valueChanges is silent until the field changes, so the suggestions start from an empty text.
   */
  private readonly typed = toSignal(this.form.controls.email.valueChanges, { initialValue: '' });
  protected readonly suggestions = computed(() => this.itemService.knownUsers().filter(containing(this.typed())));
  /**
   * Both inputs have to be true to widen the choice; one alone gives the same roles as none.
   */
  protected readonly roleOptions = computed(() =>
    requestableRoles(this.isAtLeastDeviceManager() && this.showDeviceManager()),
  );

  constructor() {
    // The effect depends on the role options as well as on the share, so a change in either fills
    // the form anew.
    effect(() => {
      const share = this.existingShare();
      if (!share) return;
      // A role that cannot be given here leaves the field empty, rather than proposing a lower one.
      const role = this.roleOptions().find(({ value }) => value === share.role)?.value ?? null;
      this.form.setValue({ email: share.email, role });
      this.form.controls.email.disable();
    });
  }

  protected submit(formDirective: FormGroupDirective): void {
    // The raw value includes the address even when its field is disabled; form.value would leave
    // it out.
    const { email, role } = this.form.getRawValue();
    if (this.form.invalid || !role) return;
    // As addresses are stored.
    this.createShare.emit({ share: { email: email.toLowerCase(), role } });
    // Resetting through the directive also clears the submitted state, so the emptied address
    // field does not show up as an error at once. The role goes back to DATA_MANAGER.
    formDirective.resetForm();
  }
}
