import { computed, effect, inject, type Signal, untracked } from '@angular/core';
import type { DeviceItemDto } from '#common/records/items/device';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';

/** The cached device with this id. Lists hold only part of a record, so each newly shown device is read in full. */
export function injectShownDevice(kind: 'collar' | 'trap', id: Signal<number>): Signal<DeviceItemDto | undefined> {
  const collection = inject(ItemEntityServices).of(kind);
  effect(() => {
    const shownId = id();
    if (shownId) untracked(() => collection.getByKey(shownId));
  });
  return computed(() => collection.byId().get(id()));
}
