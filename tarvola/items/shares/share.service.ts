/*
 * Methods ending in Modal open a dialog and leave the sending to a method such as `add`, `update`
 * or `revokeOwnAccess`, which asks nothing, so calling one of those directly skips the question.
 * After an add, an update or the removal of another user's share, the item is reported as changed
 * through DataChangesService. When users give up their own access, the item is taken out of the
 * cache instead, because they can no longer read it. Requests are started by runNow, so callers
 * need not subscribe.
 */
import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { finalize, type Observable, tap } from 'rxjs';
import type { ShareRole } from '#common/records/enumerations/item';
import type { ItemDto } from '#common/records/items/item';
import type { ShareDto } from '#common/records/items/share';
import { RequestSeries } from '#web/core/requests/request-series';
import { runNow } from '#web/core/requests/run-now';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmDeleteComponent } from '#web/shared/dialogs/confirm-delete/confirm-delete.component';
import { ConfirmDowngradePermissionComponent } from '#web/shared/dialogs/confirm-downgrade-permission/confirm-downgrade-permission.component';
import { ConfirmPermissionComponent } from '#web/shared/dialogs/confirm-permission/confirm-permission.component';
import { listNames } from '#web/shared/kinds/compare-items';
import { type ActiveItem, ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { isHigherRole } from '#web/shared/roles/share-roles';
import { DataChangesService } from '../cache/data-changes.service';
import { ItemEntityServices } from '../cache/item-entity-services';
import { UserService } from '../user/user.service';
import { ConfirmRemovePermissionDialogComponent } from './confirm-remove-permission-dialog/confirm-remove-permission-dialog.component';
import { CreateShareDialogComponent, createShareRights } from './create-share-dialog/create-share-dialog.component';
import { allDataManager, allDeviceManager, allOwner, isAtLeastDataManager, isAtLeastDeviceManager } from './role-tests';
import { ShareRestService } from './share-rest.service';

/** Asks what a change of shares needs asked, sends it, and brings the item cache up to date. */
@Injectable({ providedIn: 'root' })
export class ShareService {
  private readonly transport = inject(ShareRestService);
  private readonly itemEntityServices = inject(ItemEntityServices);
  private readonly changes = inject(DataChangesService);
  private readonly userService = inject(UserService);
  private readonly dialogService = inject(DialogService);
  private readonly router = inject(Router);
  private readonly series = inject(RequestSeries);

  readonly isAtLeastDeviceManager = isAtLeastDeviceManager;
  readonly isAtLeastDataManager = isAtLeastDataManager;
  readonly isOwnerToAll = allOwner;
  readonly isAtLeastDeviceManagerToAll = allDeviceManager;
  readonly isAtLeastDataManagerToAll = allDataManager;

  isOwn(share: ShareDto): boolean {
    // The comparison is exact, so a difference in case makes it somebody else's share.
    return share.email === this.userService.email();
  }

  /**
   * The user's own share as the delete request needs it, built from the role on the item rather
   * than looked up in its shares.
   */
  getOwn(role: ShareRole | undefined): ShareDto {
    return { email: this.userService.email() ?? '', role };
  }

  isDowngraded(oldRole: ShareRole | undefined, share: ShareDto): boolean {
    // Counts only from DATA_MANAGER upwards: OWNER to READER is a downgrade, DATA_MANAGER to
    // DATA_MANAGER is not, and a role below DATA_MANAGER can drop without being noticed here.
    return isAtLeastDataManager(oldRole) && isHigherRole(oldRole, share.role);
  }

  createModal(type: ActiveItem, id: number, ownRole: ShareRole | undefined): void {
    this.dialogService.open(CreateShareDialogComponent, {
      data: { id, target: type, ...createShareRights(type, ownRole) },
      afterConfirm: ({ share }) => this.addModal(type, id, share),
    });
  }

  /** Of a user who has a share already, it is a change of that. */
  addModal(type: ActiveItem, id: number, share: ShareDto): void {
    // Looks in the cache, not on the server. An item that is not cached, or is cached without
    // shares, is treated as having no share for this user.
    const item = this.itemEntityServices.of(type).byId().get(id);
    if (item?.shares?.some(({ email }) => email === share.email)) return this.updateModal(type, item, share);
    this.confirmRole(type, share, () => this.add(type, id, share));
  }

  add(type: ActiveItem, id: number, share: ShareDto): Observable<unknown> {
    return this.thenReload(type, id, this.transport.add(type, id, [share]));
  }

  updateModal(type: ActiveItem, item: ItemDto, share: ShareDto): void {
    // A downgrade of the own role gets its own question and skips the one about managers' roles,
    // so OWNER to DATA_MANAGER asks once. All other changes go through confirmUpdate.
    if (!this.isOwn(share) || !this.isDowngraded(item.role, share)) return this.confirmUpdate(type, item.id, share);
    this.dialogService.open(ConfirmDowngradePermissionComponent, {
      data: { name: item.name ?? '' },
      afterConfirm: ({ confirm }) => (confirm ? this.update(type, item.id, share) : this.reload(type, item.id)),
    });
  }

  /** A manager's role is given only after a question. A refusal reloads the item, which resets the role selector. */
  confirmUpdate(type: ActiveItem, id: number, share: ShareDto): void {
    this.confirmRole(
      type,
      share,
      () => this.update(type, id, share),
      () => this.reload(type, id),
    );
  }

  update(type: ActiveItem, id: number, share: ShareDto): Observable<unknown> {
    return this.thenReload(type, id, this.transport.update(type, id, [share]));
  }

  deleteModal(type: ActiveItem, id: number, share: ShareDto): void {
    // Removing the own share means losing the item, so this takes the path that also leaves the
    // item's page.
    if (this.isOwn(share)) return this.unsubscribeModal(type, id, share, true);
    this.dialogService.open(ConfirmRemovePermissionDialogComponent, {
      // Without keepAccess, removing a user from a group takes the group's members away from them
      // too.
      afterConfirm: ({ confirm }) => confirm && this.delete(type, id, share),
    });
  }

  delete(type: ActiveItem, id: number, share: ShareDto, keepAccess?: boolean): Observable<unknown> {
    return this.thenReload(type, id, this.transport.delete(type, id, [share], keepAccess));
  }

  /** Gives up the user's own share, without a question. The item leaves the cache at once. */
  revokeOwnAccess(type: ActiveItem, id: number, share: ShareDto): Observable<unknown> {
    // The cache entry goes for good only if the request succeeds. After a refusal the item is
    // still there.
    const revocation = this.itemEntityServices
      .of(type)
      .removeUnlessFailing(id, this.transport.delete(type, id, [share]));
    // accessChanged replaces the usual reload, which would ask for an item the user has just lost.
    // It is skipped when the request fails.
    return runNow(revocation.pipe(tap(() => this.changes.accessChanged(type))));
  }

  unsubscribeModal(type: ActiveItem, id: number, share: ShareDto, navigate: boolean): void {
    this.dialogService.open(ConfirmDeleteComponent, {
      data: {
        title: `Revoke Access from ${type}`,
        bodyText: `Are you sure you want to revoke access from this ${type}? You won't be able to access it anymore.`,
      },
      // The returned observable can be dropped, since runNow has already started the request.
      // Navigation does not wait for it, so the user leaves the page even if the revocation is
      // then refused.
      afterConfirm: () => {
        this.revokeOwnAccess(type, id, share);
        if (navigate) void this.router.navigateByUrl(ItemTypeHelper.toRoute(type));
      },
    });
  }

  unsubscribeMultiple(type: ActiveItem, items: readonly ItemDto[]): void {
    this.dialogService.open(ConfirmDeleteComponent, {
      data: {
        title: `Revoke Access from ${type}s`,
        bodyText: `Are you sure you want to revoke access from selected ${type}s? You won't be able to access them anymore\n\n${listNames(items)}`,
      },
      afterConfirm: () => this.revokeOneByOne(type, items),
    });
  }

  private revokeOneByOne(type: ActiveItem, items: readonly ItemDto[]): void {
    // Ids are noted as their requests succeed, so that a failure halfway still leaves a record of
    // what was really given up.
    const revoked: number[] = [];
    const revoke = ({ id, role }: ItemDto) =>
      this.transport.delete(type, id, [this.getOwn(role)]).pipe(tap(() => revoked.push(id)));
    const forgetRevoked = () => {
      // If the very first request fails, nothing has changed and nobody needs to be told.
      if (revoked.length === 0) return;
      this.itemEntityServices.of(type).removeManyFromCache(revoked);
      this.changes.accessChanged(type);
    };
    // finalize runs on completion and on failure alike. With items 1, 2 and 3 and a refusal at 2,
    // it removes 1 from the cache and leaves 2 and 3. A tap on the result would miss that case.
    runNow(this.series.send(items, revoke).pipe(finalize(forgetRevoked)));
  }

  private confirmRole(type: ActiveItem, { role }: ShareDto, agreed: () => void, refused?: () => void): void {
    // Roles below DATA_MANAGER, or none at all, go ahead at once without a dialog.
    if (!role || !isAtLeastDataManager(role)) return agreed();
    this.dialogService.open(ConfirmPermissionComponent, {
      data: { type, role },
      // A refusal can come as a result with `confirm` false or as a dialog closed without one, so
      // `refused` is wired to both. addModal passes none, and a refusal there simply does nothing.
      afterConfirm: ({ confirm }) => (confirm ? agreed() : refused?.()),
      afterCancel: refused,
    });
  }

  private thenReload(type: ActiveItem, id: number, change: Observable<unknown>): Observable<unknown> {
    // The reload hangs on an emitted answer, so a failed change does not trigger it.
    return runNow(change.pipe(tap(() => this.reload(type, id))));
  }

  private reload(type: ActiveItem, id: number): void {
    this.changes.sharesChanged(type, [id]);
  }
}
