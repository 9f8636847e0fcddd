/*
 * Joins the species catalogue with the cached animals and collars into lookups by item id. The
 * lookup for collars builds on the one for animals, so a catalogue that arrives late reaches both.
 * The catalogue is an empty list until it is loaded.
 */
import { computed, inject, Injectable } from '@angular/core';
import type { AnimalSpeciesDto } from '#common/records/items/animal';
import { isSameData } from '#web/core/requests/is-same-data';
import { reloadable } from '#web/core/requests/reloadable';
import type { SpeciesMap } from '#web/map/library/items/map-positions-list';
import { ItemEntityServices } from '../cache/item-entity-services';
import { recentDeployment } from '../deployments/deployment-dates';
import { ItemRestService } from './item-rest.service';

/**
 * Used as signal equality: a recomputed map with the same data keeps the old value, so its readers
 * are not run again.
 */
const isSameMap = (first: SpeciesMap, second: SpeciesMap) => isSameData([...first], [...second]);

/** The species catalogue, and the species of each animal and collar. */
@Injectable({ providedIn: 'root' })
export class AnimalSpeciesService {
  private readonly itemRestService = inject(ItemRestService);
  private readonly itemEntityServices = inject(ItemEntityServices);

  readonly animalSpecies = reloadable<AnimalSpeciesDto[]>(
    () => this.itemRestService.getAnimalSpecies(),
    [],
    isSameData,
  );

  /** A collar has the species of the animal that wore it last. */
  readonly speciesMap = {
    animal: computed(() => this.speciesOfAnimals(), { equal: isSameMap }),
    collar: computed(() => this.speciesOfCollars(), { equal: isSameMap }),
  };

  load(): void {
    this.animalSpecies.load();
  }

  private speciesOfAnimals(): SpeciesMap {
    const catalogue = new Map(this.animalSpecies().map((species) => [species.id, species]));
    const entries = this.itemEntityServices.animal.entities().flatMap(({ id, animalSpeciesId }) => {
      // An animal without a species id, or with one that the catalogue lacks, gets no entry at
      // all.
      const species = animalSpeciesId && catalogue.get(animalSpeciesId);
      return species ? [[id, species] as const] : [];
    });
    return new Map(entries);
  }

  private speciesOfCollars(): SpeciesMap {
    const entries = this.itemEntityServices.collar.entities().flatMap(({ id, deployments }) => {
      const deployment = recentDeployment(deployments);
      // Goes through the animal lookup, so a collar has no entry if it has no deployment or if its
      // animal is not cached or has no known species.
      const species = deployment && this.speciesMap.animal().get(deployment.animalId);
      return species ? [[id, species] as const] : [];
    });
    return new Map(entries);
  }
}
