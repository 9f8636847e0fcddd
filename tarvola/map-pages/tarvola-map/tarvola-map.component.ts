/*
 * Turns a selection of items into a query for the position service and shows what that service
 * loads. The inputs take precedence over the item tree, so the same component can follow the tree
 * or show a fixed set. Data runs in a circle: the query goes out through an effect in the
 * constructor, and the results are read back from the service, which is shared with other users of
 * its positions.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input } from '@angular/core';
import type { ItemTarget } from '#common/records/enumerations/item';
import { AnimalSpeciesService } from '#web/items/item/animal-species.service';
import { type MapPositionsQuery, PositionService } from '#web/items/positions/position.service';
import { TreeSelectionService } from '#web/items/tree/tree-selection.service';
import { UserService } from '#web/items/user/user.service';
import { BaseMapComponent } from '#web/map/base-map/base-map.component';
import { MapFilterService } from '#web/map/library/map-filter.service';

/** The positions of some collars or animals under the shared map filter. It fills its parent and has no controls. */
@Component({
  selector: 'quillmark-tarvola-map',
  imports: [BaseMapComponent],
  templateUrl: './tarvola-map.component.html',
  styles: ':host { display: block; height: 100%; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TarvolaMapComponent {
  /** The item tree's selection when absent. */
  readonly ids = input<readonly number[]>();
  /** The item tree's tab when absent. */
  readonly itemType = input<ItemTarget>();
  readonly isAnimationPlayActive = input(false);
  readonly shouldResetMapZoom = input(true);

  protected readonly positionService = inject(PositionService);
  protected readonly userService = inject(UserService);
  private readonly treeSelection = inject(TreeSelectionService);
  private readonly mapFilter = inject(MapFilterService);
  private readonly speciesService = inject(AnimalSpeciesService);

  /** Other kinds have no positions. */
  private readonly kind = computed(() => {
    // The two fallbacks are independent: a host that gives only ids still gets its kind from the
    // tree's tab.
    const kind = this.itemType() ?? this.treeSelection.tab();
    return kind === 'collar' || kind === 'animal' ? kind : undefined;
  });

  protected readonly speciesMap = computed(() => {
    const kind = this.kind();
    // Without a kind there is no species map either, and the value is undefined.
    return kind && this.speciesService.speciesMap[kind]();
  });

  /** An equal query must not start another load. */
  private readonly query = computed<MapPositionsQuery | undefined>(
    () => {
      const itemType = this.kind();
      // Copied into a plain array, whose order counts in the comparison below: [3, 5] and [5, 3]
      // are different queries.
      const ids = [...(this.ids() ?? this.treeSelection.ids())];
      // With nothing to ask for, the query is undefined, and the effect passes that on too, so the
      // service does not keep the parameters of the previous selection.
      if (!itemType || ids.length === 0) return undefined;
      // The version makes a query differ even when the items and the filter are the same, so a new
      // event version leads to a new load.
      return { itemType, ids, request: this.mapFilter.request(), version: this.positionService.eventVersion() };
    },
    { equal: (first, second) => JSON.stringify(first) === JSON.stringify(second) },
  );

  constructor() {
    effect(() => this.positionService.mapPositionsParams.set(this.query()));
  }
}
