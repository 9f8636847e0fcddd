/*
 * Asks for the email address of the new owner, sends the transfer and closes with true once it has
 * succeeded. The opener can tell a transfer from a dismissed dialog by that result.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { NonNullableFormBuilder, ReactiveFormsModule, Validators } from '@angular/forms';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { loadInto } from '#web/core/requests/load-into';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { ItemRestService } from '../item-rest.service';

/**
 * The target is limited to the kinds of device that the REST service can pass on, and the id names
 * one device of that kind.
 */
export interface ChangeOwnerData {
  target: 'collar' | 'dropOff' | 'trap';
  id: number;
}

/** Passes a device to another user; the former owner stays as its Device Manager. */
@Component({
  selector: 'quillmark-change-owner',
  imports: [CardComponent, MatButtonModule, MatIconModule, MatInputModule, ReactiveFormsModule],
  templateUrl: './change-owner-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChangeOwnerDialogComponent extends DialogContent<ChangeOwnerData, true> {
  private readonly itemRestService = inject(ItemRestService);

  protected readonly form = inject(NonNullableFormBuilder).group({
    email: ['', [Validators.required, Validators.email]],
  });
  /**
   * Handed to loadInto to reflect the running request.
   */
  protected readonly isSending = signal(false);

  protected submit(): void {
    // Guards against a second transfer while the first is under way, whatever the state of the
    // button in the template.
    if (this.form.invalid || this.isSending()) return;
    const { target, id } = this.data;
    const request = this.itemRestService.passOwnership(target, id, this.form.controls.email.value, 'DEVICE_MANAGER');
    loadInto(request, () => this.close(true), this.isSending);
  }
}
