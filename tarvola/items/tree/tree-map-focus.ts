import { computed, DOCUMENT, effect, inject, type Signal, signal, untracked } from '@angular/core';
import { MapService } from '#web/map/library/map.service';
import { ItemEntityServices } from '../cache/item-entity-services';
import { PositionService } from '../positions/position.service';

/** Lets one tree steer the map's focus. On any other page than the map it does nothing. */
export class TreeMapFocus {
  readonly isMapPage = inject(DOCUMENT).location.pathname.includes('map');

  private readonly mapService = inject(MapService);
  private readonly animals = inject(ItemEntityServices).animal;
  private readonly mapPositions = inject(PositionService).mapPositions.value;

  readonly focusedNodeId = signal<number | undefined>(undefined);
  /** The items that the map can zoom to. */
  readonly mapPositionIds = computed(
    () => new Set(this.mapPositions().flatMap(({ id, positions }) => (positions.length > 0 ? [id] : []))),
  );

  constructor(private readonly autoFocusEnabled: Signal<boolean>) {
    effect(() => {
      if (this.mapService.selectedMapItemId() == null) untracked(() => this.clear());
    });
  }

  isFocused({ id }: { id: number }): boolean {
    return this.animals.currentId(this.focusedNodeId()) === id;
  }

  /** Highlights an item that has been ticked, and zooms to it once its positions are there. */
  follow(id: number): void {
    if (!this.isMapPage) return;
    this.focusedNodeId.set(id);
    if (this.autoFocusEnabled()) {
      this.mapService.requestFocusItem(id);
    } else {
      this.mapService.clearRequestedFocusItem();
      this.mapService.selectItem(id);
    }
  }

  zoomTo(id: number): void {
    this.focusedNodeId.set(id);
    this.mapService.clearRequestedFocusItem();
    this.mapService.focusItem(id);
  }

  clear(): void {
    this.focusedNodeId.set(undefined);
    if (this.isMapPage) this.mapService.clearRequestedFocusItem();
  }
}
