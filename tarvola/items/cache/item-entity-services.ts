import { Injectable } from '@angular/core';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto, ItemDtoByTarget } from '#common/records/items/any-item';
import type { ActiveItem } from '#web/shared/kinds/item-type-helper';
import { ItemEntityCollectionService } from './item-entity-collection.service';
import { ItemEntityDataService } from './item-entity-data.service';

type Collection<Kind extends ActiveItem> = ItemEntityCollectionService<ItemDtoByTarget[Kind]>;

const collectionOf = (kind: ActiveItem) => new ItemEntityCollectionService(kind, new ItemEntityDataService(kind));

/** The item cache: one collection for each kind that has one. Pages hold no item lists of their own. */
@Injectable({ providedIn: 'root' })
export class ItemEntityServices {
  readonly animal: Collection<'animal'> = collectionOf('animal');
  readonly collar: Collection<'collar'> = collectionOf('collar');
  readonly trap: Collection<'trap'> = collectionOf('trap');
  readonly animalGroup: Collection<'animalGroup'> = collectionOf('animalGroup');
  readonly collarGroup: Collection<'collarGroup'> = collectionOf('collarGroup');
  readonly trapGroup: Collection<'trapGroup'> = collectionOf('trapGroup');
  readonly dropOff: Collection<'dropOff'> = collectionOf('dropOff');
  readonly camera: Collection<'camera'> = collectionOf('camera');

  readonly configurationDevice = undefined;
  readonly externalSensor = undefined;
  readonly dataLogger = undefined;
  readonly kx9Sensor = undefined;

  /** The collection of a kind that is known only at run time. */
  of(kind: ActiveItem): ItemEntityCollectionService<AnyItemDto>;
  of(kind: ItemTarget): ItemEntityCollectionService<AnyItemDto> | undefined;
  of(kind: ItemTarget): ItemEntityCollectionService<AnyItemDto> | undefined {
    return this[kind];
  }

  /** The cached items among these ids, in the order of the ids. */
  withIds(kind: ItemTarget, ids: readonly (number | string)[]): AnyItemDto[] {
    const cached = this.of(kind)?.byId();
    return ids.flatMap((id) => cached?.get(Number(id)) ?? []);
  }
}
