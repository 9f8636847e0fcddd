import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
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

/** The form of one new share. */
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
  readonly createShare = output<{ share: ShareDto }>();

  protected readonly form = inject(NonNullableFormBuilder).group({
    email: ['', [Validators.required, Validators.email]],
    role: new FormControl<ShareRole>('DATA_MANAGER', { nonNullable: true, validators: Validators.required }),
  });

  private readonly typed = toSignal(this.form.controls.email.valueChanges, { initialValue: '' });
  protected readonly suggestions = computed(() => this.itemService.knownUsers().filter(containing(this.typed())));
  protected readonly roleOptions = computed(() =>
    requestableRoles(this.isAtLeastDeviceManager() && this.showDeviceManager()),
  );

  protected submit(formDirective: FormGroupDirective): void {
    if (this.form.invalid) return;
    this.createShare.emit({ share: this.form.getRawValue() });
    formDirective.resetForm();
  }
}
