/*
 * Words a confirmation question, asks it, and after agreement hands the work to the REST service
 * and reports the result in the snackbar. Item names and recipient addresses come from the entity
 * cache, so the question can be put together without a server call. Nothing is sent or withdrawn
 * before the user proceeds.
 */
import { inject, Injectable } from '@angular/core';
import { tap } from 'rxjs';
import type { ItemTarget, ShareRole } from '#common/records/enumerations/item';
import type { RequestedShareDto } from '#common/records/items/share';
import { environment } from '#web/core/environment/environment';
import { allSettled } from '#web/core/requests/all-settled';
import { runNow } from '#web/core/requests/run-now';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { ItemEntityServices } from '../cache/item-entity-services';
import { ProceedService } from '../confirmations/proceed.service';
import { isAtLeastDeviceManager } from '../shares/role-tests';
import { getPermissionRoleLabel } from './requestable-roles';
import { RequestedShareRestService } from './requested-share-rest.service';

/**
 * `requestedRole` and `useGenericRecipientText` are not read by this service; the request dialog
 * takes both from its first entry.
 */
export interface PermissionRequestEntry {
  target: ItemTarget;
  ids: readonly number[];
  requestedRole?: ShareRole;
  useGenericRecipientText?: boolean;
}

export interface PermissionRequestOptions {
  /** For items whose owners the user cannot know. */
  useGenericRecipientText?: boolean;
  /** Runs after "Proceed", before the requests go out. */
  onConfirm?: () => void;
}

/**
 * Adds a plain "s" for every count except one, zero included, so it suits only words with a
 * regular plural.
 */
const counted = (count: number, word: string) => `${count} ${word}${count === 1 ? '' : 's'}`;
const idList = (ids: readonly number[]) => `(${ids.length === 1 ? 'ID' : 'IDs'}: ${ids.join(', ')})`;

/** Asks before a permission request is sent or withdrawn, naming its items and recipients. */
@Injectable({ providedIn: 'root' })
export class PermissionRequestService {
  private readonly transport = inject(RequestedShareRestService);
  private readonly itemEntityServices = inject(ItemEntityServices);
  private readonly proceed = inject(ProceedService);
  private readonly snackbar = inject(SnackbarService);

  confirmAndRequestPermissions(
    entries: readonly PermissionRequestEntry[],
    role: ShareRole,
    { useGenericRecipientText, onConfirm }: PermissionRequestOptions = {},
  ): void {
    const items = entries.map((entry) => this.describe(entry)).join(', ');
    const recipients = useGenericRecipientText
      ? 'A permission request email will be sent.'
      : `The permission request email will be sent to: ${this.getPermissionRequestRecipientEmails(entries).join(', ')}.`;
    const question = `You are requesting ${getPermissionRoleLabel(role)} access for ${items}. ${recipients}`;

    this.proceed.ask('Request Permission Upgrade', question, () => {
      onConfirm?.();
      // There is one call per entry, as each carries its own kind. `allSettled` joins the results
      // into one boolean, so two kinds still lead to a single notice, and one failed call is
      // enough for the error text.
      const requests = entries.map(({ target, ids }) => this.transport.requestPermission(target, ids, role));
      allSettled(requests).subscribe((allSent) => {
        if (allSent) this.snackbar.info('Permission request sent.');
        else this.snackbar.error('Sending the permission request failed. Please try again.');
      });
    });
  }

  confirmAndWithdraw(target: ItemTarget, requests: readonly RequestedShareDto[]): void {
    if (requests.length === 0) return;
    // A device may occur in several requests: device ids 9, 5, 5 become 5, 9. The comparison
    // function is needed because the default sort compares numbers as text and would put 10 before
    // 9.
    const ids = [...new Set(requests.map(({ deviceId }) => deviceId))].sort((first, second) => first - second);
    // The count is written out even for one device, as in "1 collar (ID: 5)", where `describe`
    // would give "collar (ID: 5)".
    const items =
      target === 'animal'
        ? this.describe({ target, ids })
        : `${counted(ids.length, ItemTypeHelper.toDialogString(target))} ${idList(ids)}`;

    // Runs through `tap` when the withdrawal emits a value, so a failed one is not announced as
    // done.
    const announce = () => this.snackbar.info('Permission request withdrawn.');
    this.proceed.ask(
      'Withdraw Permission Request',
      `You are about to withdraw your permission request for ${items}.`,
      () => runNow(this.transport.withdraw(target, requests).pipe(tap(announce))),
    );
  }

  /**
   * Collects the addresses of those who hold at least the device manager role on the items.
   * Someone who shares several items is listed once, and when nobody is found the configured
   * fallback address is returned, so the list is never empty.
   */
  getPermissionRequestRecipientEmails(entries: readonly PermissionRequestEntry[]): string[] {
    const emails = entries
      .flatMap(({ target, ids }) => this.itemEntityServices.withIds(target, ids))
      .flatMap((item) => item.shares ?? [])
      .filter(({ role }) => isAtLeastDeviceManager(role))
      .map(({ email }) => email);
    return emails.length > 0 ? [...new Set(emails)] : [environment.permissionRequestFallbackEmail];
  }

  /**
   * Collar 4 alone gives "collar (ID: 4)"; collars 5 and 9 give "2 collars (IDs: 5, 9)". Animals
   * are listed by name instead of id.
   */
  private describe({ target, ids }: PermissionRequestEntry): string {
    const word = ItemTypeHelper.toDialogString(target);
    if (target !== 'animal') return `${ids.length === 1 ? word : counted(ids.length, word)} ${idList(ids)}`;

    // An animal that is not in the cache, or has no name there, appears as its id, for example "ID
    // 7".
    const names = ids.map((id) => this.itemEntityServices.animal.byId().get(id)?.name ?? `ID ${id}`);
    return ids.length === 1 ? `${word} ${names[0]}` : `${counted(ids.length, word)} (${names.join(', ')})`;
  }
}
