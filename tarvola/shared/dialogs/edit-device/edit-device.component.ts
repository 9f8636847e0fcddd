/*
 * Lets the user edit the name, label and description of a device and closes the dialog with an
 * edited copy. The form is filled once from the dialog data, and that data is never modified.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { NonNullableFormBuilder, ReactiveFormsModule } from '@angular/forms';
import { MatInputModule } from '@angular/material/input';
import { CardComponent } from '../../components/card/card.component';
import { DialogActionsComponent } from '../../components/dialog-actions/dialog-actions.component';
import { DialogContent } from '../../dialog/dialog-content';

export interface EditableDevice {
  id?: number | null;
  name?: string | null;
  /** The user's personal notes. */
  label?: string | null;
  description?: string | null;
  role?: string | null;
}

/** Open it as `EditDeviceComponent<Collar>` to get the edited copy back with the type that went in. */
@Component({
  selector: 'quillmark-edit-device',
  imports: [CardComponent, DialogActionsComponent, MatInputModule, ReactiveFormsModule],
  templateUrl: './edit-device.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EditDeviceComponent<Device extends EditableDevice = EditableDevice> extends DialogContent<Device, Device> {
  /** Has personal notes, and changes nothing that others see. */
  protected readonly isReader = this.data.role === 'READER';
  /**
   * The controls start with the device's own values, so a missing name, label or description
   * enters the form as null or undefined.
   */
  protected readonly form = inject(NonNullableFormBuilder).group({
    deviceName: [this.data.name],
    deviceLabel: [this.data.label],
    description: [this.data.description],
  });

  protected apply(): void {
    const { deviceName, deviceLabel, description } = this.form.getRawValue();
    // The spread comes first so that the edited fields win while the id, role and extra fields of
    // the type survive. An emptied name falls back to the old one, but an emptied label or
    // description is kept as empty.
    this.close({ ...this.data, name: deviceName || this.data.name, label: deviceLabel, description });
  }
}
