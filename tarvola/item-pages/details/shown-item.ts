import { computed, effect, inject, type Signal, untracked } from '@angular/core';
import type { DeviceItemDto } from '#common/records/items/device';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { PositionService } from '#web/items/positions/position.service';

/** The cached device with this id. Lists lack its telemetry, so it is read by itself, and again when data have arrived. */
export function injectShownDevice(kind: 'collar' | 'trap', id: Signal<number>): Signal<DeviceItemDto | undefined> {
  const collection = inject(ItemEntityServices).of(kind);
  const { eventVersion } = inject(PositionService);
  effect(() => {
    const shownId = id();
    eventVersion();
    if (shownId) untracked(() => collection.getByKey(shownId));
  });
  return computed(() => collection.byId().get(id()));
}
