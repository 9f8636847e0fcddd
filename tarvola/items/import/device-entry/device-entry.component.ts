/*
 * Turns typed text into a list of devices and emits it to the parent, which does the adding. One
 * parser decides on validity, on whether the button works and on what is emitted, so the three
 * agree. After an emission the form is emptied for the next entry.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, type OnInit, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, type FormGroupDirective, NonNullableFormBuilder, ReactiveFormsModule } from '@angular/forms';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatSelectModule } from '@angular/material/select';
import { ComType } from '#common/records/enumerations/airtime';
import { parseDeviceIdList } from '#web/shared/devices/device-ids';
import { Translator } from '#web/shared/format/translator';
import type { SuppliedDevice } from '../collar-import.service';

/**
 * Counted after ranges are expanded and duplicates removed, so 100 different ids pass and 101 are
 * refused.
 */
const maxDevices = 100;

/** Takes the numbers of devices to add: one with its link, or a list such as "101, 105-108". */
@Component({
  selector: 'quillmark-device-entry',
  imports: [MatButtonModule, MatIconModule, MatInputModule, MatSelectModule, ReactiveFormsModule],
  templateUrl: './device-entry.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeviceEntryComponent implements OnInit {
  readonly label = input.required<string>();
  /**
   * The transform lets a parent bind a missing query parameter directly, as null becomes an empty
   * text.
   */
  readonly initialIds = input('', { transform: (ids: string | null) => ids ?? '' });
  readonly busy = input(false);
  readonly supplied = output<SuppliedDevice[]>();

  protected readonly maxDevices = maxDevices;
  protected readonly comTypes = Object.values(ComType).map((value) => ({ value, label: Translator.comType(value) }));
  /**
   * An empty text counts as valid, so an untouched field shows no error; canAdd is what keeps it
   * from being submitted.
   */
  protected readonly form = inject(NonNullableFormBuilder).group({
    ids: ['', ({ value }: { value: string }) => (!value || readIds(value).length > 0 ? null : { ids: true })],
    comId: '',
    comType: new FormControl<ComType | null>(null),
  });

  /**
   * Form controls are not signals, so the text is mirrored into one for the computed values below
   * to follow it.
   */
  private readonly typed = toSignal(this.form.controls.ids.valueChanges, { initialValue: '' });
  protected readonly canAdd = computed(() => readIds(this.typed()).length > 0 && !this.busy());
  /** A com id belongs to one device. */
  protected readonly isList = computed(() => readIds(this.typed()).length > 1);

  ngOnInit(): void {
    // Inputs are not bound yet while the fields are initialised. Patching here also emits
    // valueChanges, which brings the mirrored text up to date.
    this.form.patchValue({ ids: this.initialIds() });
  }

  protected submit(formDirective: FormGroupDirective): void {
    if (!this.canAdd()) return;
    const { ids, comId, comType } = this.form.getRawValue();
    // A blank com id becomes undefined, and for a list it is dropped altogether, whereas the com
    // type applies to all devices of a list.
    const link = { comId: (!this.isList() && comId.trim()) || undefined, comType: comType ?? undefined };
    this.supplied.emit(readIds(ids).map((id) => ({ id, ...link })));
    formDirective.resetForm();
  }
}

/** No ids at all unless the whole text is a list of a size that can be sent at once. */
function readIds(text: string): number[] {
  // The pattern lets through digits, spaces, commas, semicolons and hyphens. A single letter, an
  // id of 0 or too many ids void the whole text rather than a part of it.
  const ids = /^[\d\s,;-]+$/.test(text) ? [...new Set(parseDeviceIdList(text))] : [];
  return ids.length <= maxDevices && !ids.includes(0) ? ids : [];
}
