import { inject } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { type ListName, withLists } from '#common/records/answers';
import type { Edit } from '#common/records/edits';
import type { AnyItemDto, NewItemDto } from '#common/records/items/any-item';
import { compareItemsByName } from '#web/shared/kinds/compare-items';
import { type ActiveItem, ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { ItemRestService } from '../item/item-rest.service';

/** Where a collection gets its items from and sends its changes to. */
export interface EntityData<Dto> {
  getAll(): Observable<Dto[]>;
  getById(id: number): Observable<Dto>;
  add(entity: NewItemDto): Observable<Dto>;
  update(item: Dto, edit: Edit, removeAccess: boolean): Observable<Dto | null | undefined>;
  delete(id: number): Observable<unknown>;
}

/** Turns the requests of one collection into calls of the item transport. */
export class ItemEntityDataService implements EntityData<AnyItemDto> {
  private readonly itemRestService = inject(ItemRestService);

  constructor(readonly item: ActiveItem) {}

  getAll(): Observable<AnyItemDto[]> {
    // The list of drop-offs shows their release settings, which are parameters.
    const withParameterData = this.item === 'dropOff';
    return this.itemRestService
      .getAll(this.item, true, withParameterData)
      .pipe(map((items) => items.map((item) => this.completed(item, 'notifications')).sort(compareItemsByName)));
  }

  /** Unlike those of a list, the record has a device's parameters, even if there are none. */
  getById(id: number): Observable<AnyItemDto> {
    return this.itemRestService
      .get(this.item, id)
      .pipe(map((item) => this.completed(item, 'notifications', 'parameterDataList')));
  }

  add(entity: NewItemDto): Observable<AnyItemDto> {
    return this.itemRestService.add(this.item, entity, entity.applyCollarRoles);
  }

  update(item: AnyItemDto, edit: Edit, removeAccess: boolean): Observable<AnyItemDto> {
    const group = { name: '', label: '', membersIds: [], description: '', ...item };
    return this.itemRestService.update(this.item, ItemTypeHelper.isGroup(this.item) ? group : item, removeAccess, edit);
  }

  delete(id: number): Observable<unknown> {
    return this.itemRestService.delete(this.item, id);
  }

  private completed(item: AnyItemDto, ...names: ListName<AnyItemDto>[]): AnyItemDto {
    return ItemTypeHelper.isRegister(this.item) ? withLists(item, names) : item;
  }
}
