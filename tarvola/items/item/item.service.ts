/*
 * Answers questions about cached items, such as their groups, their current partners and the
 * animal behind an event, and opens the dialogs that several pages share. The lookups are computed
 * from the entity collections and build on each other, so a change in the cache reaches them
 * without a call. Changes go the other way: a dialog or a colour choice updates a collection
 * first, and the positions on display are relabelled after that.
 */
import { computed, inject, Injectable } from '@angular/core';
import { catchError, map, type Observable, of, tap } from 'rxjs';
import type { MemberTarget } from '#common/channel/item-help-generic';
import { editOf } from '#common/records/edits';
import type { ItemTarget, ShareRole } from '#common/records/enumerations/item';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { DeploymentDto } from '#common/records/items/deployment';
import type { GroupDto } from '#common/records/items/item';
import type { RequestedShareDto } from '#common/records/items/share';
import { isRefusal } from '#web/core/requests/failure-message';
import { runNow } from '#web/core/requests/run-now';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { EditDeviceComponent } from '#web/shared/dialogs/edit-device/edit-device.component';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { ItemEntityServices } from '../cache/item-entity-services';
import { ConfirmDeletionDialogComponent } from '../confirmations/confirm-deletion-dialog/confirm-deletion-dialog.component';
import { currentDeployment } from '../deployments/deployment-dates';
import { CreateCollarDialogComponent } from '../import/create-collar-dialog/create-collar-dialog.component';
import {
  type PermissionRequestEntry,
  type PermissionRequestOptions,
  PermissionRequestService,
} from '../permission-requests/permission-request.service';
import { RequestDevicePermissionDialogComponent } from '../permission-requests/request-device-permission-dialog/request-device-permission-dialog.component';
import { PositionService } from '../positions/position.service';
import { ChangeOwnerDialogComponent, type ChangeOwnerData } from './change-owner-dialog/change-owner-dialog.component';
import { withoutGroup } from './without-group';

/**
 * Both fields may be missing, and an event that lacks either one cannot be matched to a
 * deployment.
 */
interface TimedEvent {
  idDevice?: number;
  acquisitionTime?: string;
}

/** What the pages look up in the item cache, and the item dialogs that they share. */
@Injectable({ providedIn: 'root' })
export class ItemService {
  private readonly itemEntityServices = inject(ItemEntityServices);
  private readonly dialogService = inject(DialogService);
  private readonly tableSelection = inject(TableSelectionService);
  private readonly positionService = inject(PositionService);
  private readonly permissionRequests = inject(PermissionRequestService);

  readonly idMap = {
    collar: this.itemEntityServices.collar.byId,
    animal: this.itemEntityServices.animal.byId,
    trap: this.itemEntityServices.trap.byId,
    camera: this.itemEntityServices.camera.byId,
    dropOff: this.itemEntityServices.dropOff.byId,
  };

  /** The groups of every cached item. */
  readonly groupMap = {
    collar: computed(() => this.groupsByMember('collar')),
    animal: computed(() => this.groupsByMember('animal')),
    trap: computed(() => this.groupsByMember('trap')),
  };

  /** The partner in each item's current deployment. */
  readonly deployMap = {
    collar: computed(() => this.partners('collar', 'animalId')),
    animal: computed(() => this.partners('animal', 'collarId')),
  };

  /** The deployments of collars that the user knows only from an animal. */
  readonly noAccessCollarDeploymentMap = computed(() => {
    // If two cached animals name collar 12 in a deployment and collar 12 is not cached, its entry
    // holds both deployments. Collars in the cache are left out, as they bring their own.
    const byCollar = new Map<number, DeploymentDto[]>();
    for (const deployment of this.itemEntityServices.animal.entities().flatMap((animal) => animal.deployments ?? [])) {
      const { collarId } = deployment;
      if (!this.idMap.collar().has(collarId)) byCollar.set(collarId, [...(byCollar.get(collarId) ?? []), deployment]);
    }
    return byCollar;
  });

  readonly knownUsers = computed(() => {
    const { collar, animal } = this.itemEntityServices;
    // Items without shares add nothing, and the set below reduces an address that occurs on
    // several items to one.
    const shares = [...collar.entities(), ...animal.entities()].flatMap((item) => item.shares ?? []);
    return [...new Set(shares.map((share) => share.email))];
  });

  getGroupNames(kind: MemberTarget, id: number): string[] {
    // An id that is not cached gives an empty list, and a group without a name gives an empty
    // text.
    return (this.groupMap[kind]().get(id) ?? []).map((group) => group.name ?? '');
  }

  isInGroups(kind: MemberTarget, id: number, names: readonly string[]): boolean {
    return this.getGroupNames(kind, id).some((name) => names.includes(name));
  }

  groupFilteredData(kind: MemberTarget, names: readonly string[]): AnyItemDto[] {
    const items = this.itemEntityServices.of(kind).entities();
    // No names means no filter, not an empty result.
    if (names.length === 0) return items;
    // An item without groups passes only if the names include the special entry for it. With
    // "North" and that entry chosen, members of North and ungrouped items remain, while an item
    // that is in South alone is dropped.
    return items.filter(({ id }) =>
      this.getGroupNames(kind, id).length > 0 ? this.isInGroups(kind, id, names) : names.includes(withoutGroup),
    );
  }

  getTableSelected(kind: ItemTarget): AnyItemDto[] {
    // The selection holds bare ids, which are resolved within the given kind.
    return this.itemEntityServices.withIds(kind, this.tableSelection.selectionSignal());
  }

  findAnimalDeploymentOfEvent({ idDevice, acquisitionTime: time }: TimedEvent): DeploymentDto | undefined {
    // The number is compared with undefined, so 0 is still looked up, whereas an empty time is
    // treated as missing.
    if (idDevice === undefined || !time) return undefined;
    const collar = this.idMap.collar().get(idDevice);
    // A cached collar is judged by its own deployments alone; those known from animals step in
    // only when the collar is not cached.
    const deployments = collar ? collar.deployments : this.noAccessCollarDeploymentMap().get(idDevice);
    // As texts, "…00Z" would come after "…00.000Z".
    const instant = Date.parse(time);
    // Both ends are inclusive, and a missing end date means that the deployment is still open. If
    // one deployment ends at 10:00 and the next starts at 10:00, an event at that instant goes to
    // whichever comes first in the list.
    return deployments?.find(
      ({ startDate, endDate }) => Date.parse(startDate) <= instant && (!endDate || Date.parse(endDate) >= instant),
    );
  }

  findAnimalNameOfEvent(event: TimedEvent): string | undefined {
    return this.findAnimalDeploymentOfEvent(event)?.animalName;
  }

  getCurrentCollarNameOfAnimalId(animalId: number): string | undefined {
    const collarId = this.deployMap.animal().get(animalId);
    // Falls back to the number if the collar is not cached or its name is empty, so an animal
    // wearing such a collar 12 shows "12". Undefined is left for animals without a current
    // deployment.
    return collarId === undefined ? undefined : this.idMap.collar().get(collarId)?.name || String(collarId);
  }

  getCurrentAnimalNameOfCollarId(collarId: number): string | undefined {
    const animalId = this.deployMap.collar().get(collarId);
    // Unlike for collars, there is no fallback to a number here: an animal that is not cached
    // gives undefined.
    return animalId === undefined ? undefined : this.idMap.animal().get(animalId)?.name;
  }

  /** Only a refusal denies it: the owner of a collar keeps its page while the cloud is out of order. */
  hasUserAccessToCollar(id: number): Observable<boolean> {
    // After a failure, an id of 0 or below is denied whatever the reason, since it cannot stand
    // for a real collar.
    return this.itemEntityServices.collar.getByKey(id).pipe(
      map(() => true),
      catchError((failure) => of(id > 0 && !isRefusal(failure))),
    );
  }

  /**
   * Does nothing for an item that is not cached.
   */
  updateColor(kind: 'collar' | 'animal', colorRgbCode: string, id: number): void {
    const collection = this.itemEntityServices.of(kind);
    const item = collection.byId().get(id);
    if (!item) return;
    const repaint = () => this.positionService.relabel(kind, id, { color: colorRgbCode });
    // An item that the user sees only through a collar is recoloured in the cache alone, without a
    // request, so the positions can be repainted at once.
    if (item.accessOnlyFromCollar) {
      collection.updateOneInCache({ ...item, colorRgbCode });
      repaint();
    } else {
      // The repainting waits for the answer, so a failed update leaves the positions in their
      // former colour.
      runNow(collection.update(item, { colorRgbCode }).pipe(tap(repaint)));
    }
  }

  importDevice(type: 'collar' | 'trap'): void {
    this.dialogService.open(CreateCollarDialogComponent, { data: { type }, config: { width: '36rem' } });
  }

  editDevice(kind: MemberTarget, device: AnyItemDto): void {
    const { id } = device;
    const collection = this.itemEntityServices.of(kind);
    // Takes the name from the answer to the update, so the positions show what was stored rather
    // than what was typed.
    const rename = ({ name }: AnyItemDto) => this.positionService.relabel(kind, id, { name });
    // The record is both the content of the dialog and the basis of the comparison in save, so the
    // edit is worked out against what the user was shown.
    const open = (data = device) =>
      this.dialogService.open(EditDeviceComponent<AnyItemDto>, {
        data,
        save: (edited) => collection.update(data, editOf(data, edited)).pipe(tap(rename)),
      });
    // The cached record may be partial, so the whole one is fetched first and the dialog opens
    // with it.
    runNow(collection.getWhole(id).pipe(tap(open)));
  }

  /** Only animals are deleted by the dialog. */
  delete(type: ItemTarget, ids: readonly number[]): void {
    this.dialogService.open(ConfirmDeletionDialogComponent, { data: { ids, type } });
  }

  changeOwnerModal(target: ChangeOwnerData['target'], id: number): void {
    this.dialogService.open(ChangeOwnerDialogComponent, {
      data: { target, id },
      afterConfirm: () => {
        // The transfer changes the user's role on the device, so the cached record is read again.
        this.itemEntityServices.of(target).refresh(id);
        // The selection may still point to the device in its former state.
        this.tableSelection.singleSelection.clear();
      },
    });
  }

  openRequestDevicePermissionModal(data: readonly PermissionRequestEntry[]): void {
    this.dialogService.open(RequestDevicePermissionDialogComponent, { data, config: { width: '30rem' } });
  }

  confirmAndRequestPermission(
    target: ItemTarget,
    ids: readonly number[],
    role: ShareRole,
    options?: PermissionRequestOptions,
  ): void {
    // The request service takes a list of entries of mixed kinds; this wraps a single kind for
    // callers that have just one.
    this.permissionRequests.confirmAndRequestPermissions([{ target, ids }], role, options);
  }

  confirmAndWithdrawRequestedShares(kind: ItemTarget, requests: readonly RequestedShareDto[]): void {
    this.permissionRequests.confirmAndWithdraw(kind, requests);
  }

  private groupsByMember(kind: MemberTarget): ReadonlyMap<number, GroupDto[]> {
    const members = this.itemEntityServices.of(kind).entities();
    // Starts each cached item with an empty list, so an item without groups can be told from an
    // unknown id.
    const groups = new Map<number, GroupDto[]>(members.map(({ id }) => [id, []]));
    for (const group of this.itemEntityServices.of(`${kind}Group`).entities()) {
      // The set drops repeated ids and accepts a missing member list. With items 1 and 2 cached, a
      // group listing 1, 1 and 9 is added once to item 1, leaves 2 empty and skips 9.
      for (const id of new Set(group.membersIds)) groups.get(id)?.push(group);
    }
    return groups;
  }

  /**
   * The key has to name the other side of the deployment: the animal for collars, the collar for
   * animals.
   */
  private partners(kind: 'collar' | 'animal', partnerKey: 'animalId' | 'collarId'): ReadonlyMap<number, number> {
    const partners = new Map<number, number>();
    for (const { id, deployments } of this.itemEntityServices.of(kind).entities()) {
      const deployment = currentDeployment(deployments);
      // Items without a current deployment get no entry, which the name lookups above read as
      // having no partner.
      if (deployment) partners.set(id, deployment[partnerKey]);
    }
    return partners;
  }
}
