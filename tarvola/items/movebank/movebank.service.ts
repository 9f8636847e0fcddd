/*
 * Keeps the user's Movebank account in one reloadable value, from which the user name, the device
 * list and the forwarding map are derived. Changes to the account itself put the answer, or
 * undefined after deletion, straight into that value. Changes to the devices load the account
 * again instead. Device actions meant for the user pass through ask() and are sent after
 * confirmation.
 */
import { computed, inject, Injectable } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import type { MovebankAccountDto } from '#common/records/account/forwarding';
import { reloadable } from '#web/core/requests/reloadable';
import { runNow } from '#web/core/requests/run-now';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmDeleteComponent } from '#web/shared/dialogs/confirm-delete/confirm-delete.component';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { ProceedService } from '../confirmations/proceed.service';
import { MovebankRestService } from './movebank-rest.service';

/** The user's Movebank account, and which collars forward their data to it. */
@Injectable({ providedIn: 'root' })
export class MovebankService {
  private readonly transport = inject(MovebankRestService);
  private readonly dialogService = inject(DialogService);
  private readonly proceed = inject(ProceedService);
  private readonly snackbar = inject(SnackbarService);

  readonly account = reloadable<MovebankAccountDto | undefined>(() => this.transport.get(), undefined);
  readonly username = computed(() => this.account()?.movebankUsername);
  readonly deviceList = computed(() => this.account()?.deviceList ?? []);
  /**
   * A device that is missing from the map is not listed in the account; one listed without
   * forwardData counts as false.
   */
  readonly enabledMap = computed(
    () => new Map(this.deviceList().map(({ idDevice, forwardData }) => [idDevice, forwardData ?? false])),
  );

  load(): void {
    this.account.load();
  }

  /**
   * A known user name decides between edit and create. The answer is stored, so after a first call
   * with "first" the next call edits. Until the account has been loaded there is no name, and the
   * call creates.
   */
  setUsername(name: string): Observable<MovebankAccountDto> {
    const change = this.username() ? this.transport.edit(name) : this.transport.create(name);
    return runNow(change.pipe(tap((account) => this.account.set(account))));
  }

  displayRemoveConfirmationDialog(): void {
    this.dialogService.open(ConfirmDeleteComponent, {
      data: {
        title: 'Delete Movebank Account',
        bodyText: 'Are you sure, you want to delete Movebank account from Tarvola?',
      },
      afterConfirm: () => this.removeAccount(),
    });
  }

  removeAccount(): void {
    runNow(this.transport.delete().pipe(tap(() => this.account.set(undefined))));
  }

  /**
   * isForwarded is the present state, not the wished one: true asks to remove the device, false
   * asks to add it.
   */
  toggleDevice(id: number, isForwarded: boolean): void {
    if (isForwarded) {
      this.ask('Remove Device from Movebank', 'remove this device from Movebank', () => this.removeDevices([id]));
    } else {
      this.ask('Add Device to Movebank', 'add this device to Movebank', () => this.addDevices([id]));
    }
  }

  activateForwardingForCollars(ids: number[]): void {
    const devices = ids.length === 1 ? 'this device' : 'the selected devices';
    const wish = `enable auto forwarding to the Movebank account for ${devices}`;
    this.ask('Auto Forwarding to Movebank', wish, () => this.addDevices(ids));
  }

  syncCollars(ids: number[]): void {
    const announce = () => this.snackbar.info('Data sync with Movebank started.');
    // The message follows the answer to the request, so a failed request does not announce a
    // start.
    const upload = () => runNow(this.transport.syncDevices(ids).pipe(tap(announce)));
    if (ids.length === 1) this.ask("Sync device's data with Movebank", "sync this device's data with Movebank", upload);
    else this.ask('Upload Movebank Data', 'upload existing data to Movebank for the selected devices', upload);
  }

  /**
   * The answer is not used for the account; loading it again is what brings enabledMap up to date.
   */
  addDevices(ids: number[]): void {
    runNow(this.transport.addDevices(ids).pipe(tap(() => this.load())));
  }

  removeDevices(ids: number[]): void {
    runNow(this.transport.removeDevices(ids).pipe(tap(() => this.load())));
  }

  private ask(title: string, wish: string, action: () => void): void {
    this.proceed.ask(title, `Are you sure, you want to ${wish}?`, action);
  }
}
