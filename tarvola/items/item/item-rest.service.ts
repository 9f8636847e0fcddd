/*
 * Gives the rest of the program one way to read and write items, whatever their kind. Most calls
 * offer the road service two routes, one over a bridge and one over REST, and the REST route is a
 * function so that it is built only when it is needed. On the REST route the kind picks the
 * client: groups go to the client of their members, while animals and devices have their own.
 * Updates pass through a shared helper for whole records, and additions may be followed by a
 * second read to complete the answer.
 */
import { inject, Injectable } from '@angular/core';
import { catchError, map, type Observable, of, switchMap, tap, throwError } from 'rxjs';
import type { ItemTarget, ShareRole } from '#common/records/enumerations/item';
import type { AnimalSpeciesDto } from '#common/records/items/animal';
import type { Edit } from '#common/records/edits';
import type { AnyItemDto, NewItemDto } from '#common/records/items/any-item';
import { RoadService } from '#web/core/bridge/road.service';
import { environment } from '#web/core/environment/environment';
import type { TrailingArguments } from '#web/rest/frame/api-base.service';
import { beforeChange } from '#web/rest/interceptors/api-operation-snackbar.interceptor';
import * as dsApi from '#web/rest/device-storage/ds-api';
import * as userApi from '#web/rest/user/user-api';
import * as webApi from '#web/rest/web/web-api';
import { randomDefaultColor } from '#web/shared/colors/default-colors';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { RequestedShareRestService } from '../permission-requests/requested-share-rest.service';
import { PositionRestService } from '../positions/position-rest.service';
import { SelectedIds } from '../tree/selected-ids';
import { groupClient } from './group-client';
import { WholeRecordEdits } from './whole-record-edits';

/**
 * An existing colour is kept; a missing or empty one is replaced in a copy, so the passed item
 * stays as it was.
 */
const withColor = <Item extends { colorRgbCode?: string }>(item: Item): Item =>
  item.colorRgbCode ? item : { ...item, colorRgbCode: randomDefaultColor() };

/** Reads and writes items of every kind. */
@Injectable({ providedIn: 'root' })
export class ItemRestService {
  private readonly road = inject(RoadService);
  private readonly userItems = inject(userApi.Items);
  private readonly webItems = inject(webApi.Items);
  private readonly species = inject(dsApi.AnimalSpeciesCustomers);
  private readonly positions = inject(PositionRestService);
  private readonly requestedShares = inject(RequestedShareRestService);
  private readonly selectedIds = inject(SelectedIds);
  /**
   * One instance serves all updates of this service, which is what gives the keys used in update
   * their purpose.
   */
  private readonly edits = new WholeRecordEdits();

  /**
   * Groups ignore both flags over REST, and animals ignore the one for parameter data.
   */
  getAll(kind: ItemTarget, withAdditionalFields = false, withParameterData = false): Observable<AnyItemDto[]> {
    const overRest = (): Observable<AnyItemDto[]> => {
      if (ItemTypeHelper.isGroup(kind)) return groupClient(this.userItems, kind).getAllGroups();
      if (kind === 'animal') return this.webItems.animal.getDataWithAggregatedInformation(withAdditionalFields);
      return this.webItems[kind].getDataWithAggregatedInformation(withAdditionalFields, withParameterData);
    };
    // The colour is added after either route and to the answer alone; nothing is written back.
    return this.road
      .call((bridge) => bridge.item.getAll(kind, withParameterData), overRest)
      .pipe(map((items) => (kind === 'animal' ? items.map(withColor) : items)));
  }

  get(kind: ItemTarget, id: number): Observable<AnyItemDto> {
    return this.road.call(
      (bridge) => bridge.item.get(kind, id),
      () => this.read(kind, id),
    );
  }

  add(kind: ItemTarget, newItem: NewItemDto, applyCollarRoles?: boolean): Observable<AnyItemDto> {
    // A collar gets a colour on both routes, an animal only in the desktop environment.
    const needsColor = kind === 'collar' || (kind === 'animal' && environment.desktop);
    const item = needsColor ? withColor(newItem) : newItem;
    const overRest = (): Observable<AnyItemDto> => {
      if (ItemTypeHelper.isGroup(kind)) {
        // An answer that carries a role is taken as complete. Otherwise, as with a bare { id: 7 },
        // the group is read once more.
        return groupClient(this.userItems, kind)
          .addGroup(item)
          .pipe(switchMap((added) => (added.role ? of(added) : this.wholeOf(kind, added))));
      }
      if (kind === 'animal') return this.userItems.animal.addObject(item, applyCollarRoles);
      if (ItemTypeHelper.isRegister(kind)) return this.webItems[kind].add(item);
      // Reported through the observable, so callers handle it like any other failed request.
      return throwError(() => new Error(`A device of the kind ${kind} cannot be added.`));
    };
    return this.road
      .call((bridge) => bridge.item.add(kind, item, applyCollarRoles), overRest)
      .pipe(
        switchMap((added) => (ItemTypeHelper.isRegister(kind) ? this.withPositionCount(added) : of(added))),
        tap(({ id }) => {
          // Runs after the addition has succeeded, so a refused item does not enter the selection.
          // Kinds without a colour are left out.
          if (ItemTypeHelper.hasColor(kind)) this.selectedIds.add([id]);
        }),
      );
  }

  update(kind: ItemTarget, item: AnyItemDto, removeAccess: boolean, edit: Edit): Observable<AnyItemDto> {
    const { id } = item;
    // The options mark this read as the prelude to a change, so the interceptor can report its
    // failure as that of an edit.
    const read = () => this.read(kind, id, ...beforeChange);
    // Takes the whole record rather than the edit, since the REST calls replace records. The
    // access flag matters to groups alone here.
    const write = (whole: AnyItemDto, ...options: TrailingArguments<'body'>): Observable<AnyItemDto> => {
      if (ItemTypeHelper.isGroup(kind)) {
        return groupClient(this.userItems, kind).editGroup(id, whole, removeAccess, ...options);
      }
      if (kind === 'animal') return this.userItems.animal.editObject(id, whole, ...options);
      return this.webItems[kind].update(id, whole, ...options);
    };
    // The bridge receives the item and the edit together. Over REST the helper gets both, with a
    // key such as "collar 4" that keeps items of different kinds with the same number apart.
    return this.road.call(
      (bridge) => bridge.item.update(kind, item, removeAccess, edit),
      () => this.edits.send(`${kind} ${id}`, item, edit, { read, write }),
    );
  }

  delete(kind: ItemTarget, id: number): Observable<unknown> {
    // Groups and single items have differently named calls, but both routes end in the same kind
    // of answer.
    return this.road.call(
      (bridge) => bridge.item.delete(kind, id),
      () =>
        ItemTypeHelper.isGroup(kind)
          ? groupClient(this.userItems, kind).deleteGroup(id)
          : this.userItems[kind].deleteObject(id),
    );
  }

  /** The shells have no such channel; there, animals are deleted one by one. */
  deleteAnimals(ids: number[]): Observable<unknown> {
    return this.userItems.animal.deleteMultipleObjects(ids);
  }

  /**
   * The last argument is the role that the present owner keeps after the transfer.
   */
  passOwnership(
    kind: 'collar' | 'dropOff' | 'trap',
    id: number,
    newOwnerEmail: string,
    newSelfRole: ShareRole,
  ): Observable<unknown> {
    return this.road.call(
      (bridge) => bridge.item.passOwnership(kind, id, newOwnerEmail, newSelfRole),
      () => this.userItems[kind].passOwnership(id, newOwnerEmail, newSelfRole),
    );
  }

  requestPermission(kind: ItemTarget, ids: readonly number[], role?: ShareRole): Observable<unknown> {
    return this.requestedShares.requestPermission(kind, ids, role);
  }

  getAnimalSpecies(): Observable<AnimalSpeciesDto[]> {
    return this.road.call(
      (bridge) => bridge.item.getAnimalSpecies(),
      () => this.species.get(),
    );
  }

  /**
   * Shared by get, by update and by the completion of new groups; the trailing options let update
   * mark its read.
   */
  private read(kind: ItemTarget, id: number, ...options: TrailingArguments<'body'>): Observable<AnyItemDto> {
    if (ItemTypeHelper.isGroup(kind)) return groupClient(this.userItems, kind).getGroup(id, ...options);
    if (kind === 'animal') return this.userItems.animal.getObject(id, ...options);
    return this.webItems[kind].getById(id, ...options);
  }

  /** The answer to an addition may hold the new number alone, and says nothing of the user's role then. */
  private wholeOf(kind: ItemTarget, added: AnyItemDto): Observable<AnyItemDto> {
    // The group exists by now, so a failed read must not look like a failed addition; the short
    // answer is passed on instead.
    return this.read(kind, added.id).pipe(catchError(() => of(added)));
  }

  private withPositionCount(device: AnyItemDto): Observable<AnyItemDto> {
    // The count goes into a copy of the device, which is emitted once the count is known.
    return this.positions.count('collar', [device.id], {}).pipe(
      map((positionCount) => ({ ...device, positionCount })),
      // The device is stored by now, with or without its count.
      catchError(() => of(device)),
    );
  }
}
