import { inject } from '@angular/core';
import type { ResolveFn } from '@angular/router';
import { catchError, map, of } from 'rxjs';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import type { ActiveItem } from '#web/shared/kinds/item-type-helper';

/** Holds a page back until a collection is cached. After a failed load the page opens with what the cache has. */
function ItemEntityResolver(kind: ActiveItem): ResolveFn<boolean> {
  return () => {
    const collection = inject(ItemEntityServices).of(kind);
    if (collection.loaded()) {
      // After a failed load, only the dashboard's records stand in for the items.
      if (!collection.loading()) collection.getAllWhole();
      return true;
    }
    return collection.getAll().pipe(
      map(() => true),
      catchError(() => of(false)),
    );
  };
}

export const CollarEntityResolver = ItemEntityResolver('collar');

export const itemResolvers = {
  collar: CollarEntityResolver,
  animal: ItemEntityResolver('animal'),
  trap: ItemEntityResolver('trap'),
  dropOff: ItemEntityResolver('dropOff'),
  collarGroup: ItemEntityResolver('collarGroup'),
  animalGroup: ItemEntityResolver('animalGroup'),
  trapGroup: ItemEntityResolver('trapGroup'),
};
