/*
 * Lets the user confirm a release by typing the expected email, sends the commands and hands back
 * the records of those taken. The phase goes from unsent to sending, and then to sent or back to
 * unsent if a part failed. The same dispatch serves each try, so a repeat sends only what has not
 * been taken yet, and its list of created records grows over the tries.
 */
import { ChangeDetectionStrategy, Component, computed, signal } from '@angular/core';
import { MatFormFieldModule } from '@angular/material/form-field';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import type { CustomerCommandDto, CustomerNewRemoteCommandDto } from '#common/records/schedules/command';
import { AlertComponent } from '#web/shared/components/alert/alert.component';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { closeThrough } from '#web/shared/dialog/close-through';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { CommandDispatch } from '../../command-dispatch';

export interface DropOffConfirmationData {
  commands: readonly CustomerNewRemoteCommandDto[];
  selectedDeviceIds: readonly number[];
  /** What the user has to type. */
  email: string;
}

/** The last check before drop-offs are released. Its result is every release that the cloud has taken. */
@Component({
  selector: 'quillmark-dropoff-confirmation-dialog',
  imports: [AlertComponent, CardComponent, DialogActionsComponent, MatFormFieldModule, MatIconModule, MatInputModule],
  templateUrl: './drop-off-confirmation-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DropoffConfirmationDialogComponent extends DialogContent<DropOffConfirmationData, CustomerCommandDto[]> {
  protected readonly dispatch = new CommandDispatch('The Drop off successfully sent to the device');
  protected readonly typed = signal('');
  protected readonly phase = signal<'unsent' | 'sending' | 'sent'>('unsent');
  protected readonly canSend = computed(
    () =>
      this.phase() === 'unsent' &&
      this.data.commands.length > 0 &&
      this.typed() !== '' &&
      this.typed() === this.data.email,
  );

  /**
   * The running or last send, kept so that onClose can wait for it.
   */
  private sending?: Promise<boolean>;

  constructor() {
    super();
    closeThrough(this.dialogRef, () => void this.onClose());
  }

  protected async onSend(): Promise<void> {
    if (!this.canSend()) return;
    // Set before the first await, so that a second click finds canSend false and fires nothing.
    this.phase.set('sending');
    this.sending = this.dispatch.send(this.data.commands);
    // After a partial failure the button works again, with the typed text still in place.
    this.phase.set((await this.sending) ? 'sent' : 'unsent');
  }

  /** Waits for running calls: a release that is on its way must not look unsent. */
  protected async onClose(): Promise<void> {
    // Before any send this is undefined and the wait ends at once. Failed calls do not make it
    // throw, because the dispatch turns them into false.
    await this.sending;
    const created = this.dispatch.created();
    // The result is undefined, not an empty list, when nothing was taken. After a partial failure
    // it still holds the releases that went through.
    this.close(created.length > 0 ? created : undefined);
  }
}
