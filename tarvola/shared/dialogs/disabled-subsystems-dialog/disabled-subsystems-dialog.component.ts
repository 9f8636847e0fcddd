/*
 * Lists the subsystems of one device that are switched off, for display in a dialog. The title and
 * the list are both worked out once from the injected dialog data when the component is created,
 * so later changes to that data do not show.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { CardComponent } from '../../components/card/card.component';
import { DialogContent } from '../../dialog/dialog-content';

export interface DisabledSubsystemsData {
  subsystems: readonly { identifier?: number | null; name?: string | null }[];
  idDevice: number | string;
  /** Indexed by subsystem identifier. Despite the name, a set flag means that the subsystem is enabled. */
  disabledSubsystems?: readonly (boolean | null | undefined)[] | null;
  deviceClassName?: string | null;
}

@Component({
  selector: 'quillmark-disabled-subsystems-dialog',
  imports: [CardComponent],
  templateUrl: './disabled-subsystems-dialog.component.html',
  styleUrl: './disabled-subsystems-dialog.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DisabledSubsystemsDialogComponent extends DialogContent<DisabledSubsystemsData> {
  protected readonly title = `${this.data.deviceClassName || 'Device'} ${this.data.idDevice} - Disabled subsystems`;

  /**
   * The position in the flag list is the identifier to look up. False, null and missing flags all
   * count as disabled: [true, false, null] picks identifiers 1 and 2. A position without a
   * matching subsystem adds nothing, because flatMap flattens the empty list away.
   */
  protected readonly disabled = [...(this.data.disabledSubsystems ?? [])].flatMap((isEnabled, position) =>
    isEnabled ? [] : (this.data.subsystems.find(({ identifier }) => identifier === position) ?? []),
  );
}
