import { computed, Directive, inject, input } from '@angular/core';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { currentDeployment } from '#web/items/deployments/deployment-dates';
import { MovebankService } from '#web/items/movebank/movebank.service';

/** What the two layouts of an animal share. */
@Directive()
export abstract class AnimalLayout {
  readonly animalId = input.required<number>();

  protected readonly cache = inject(ItemEntityServices);
  protected readonly movebank = inject(MovebankService);
  protected readonly animal = computed(() => this.cache.animal.byId().get(this.animalId()));
  protected readonly currentDeployment = computed(() => currentDeployment(this.animal()?.deployments));

  /** Also absent when the user may not see the collar. */
  protected readonly currentCollar = computed(() => {
    const deployment = this.currentDeployment();
    return deployment && this.cache.collar.byId().get(deployment.collarId);
  });
}
