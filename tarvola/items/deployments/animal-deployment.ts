import type { AnimalDto, AnimalSpeciesDto } from '#common/records/items/animal';
import type { NewItemDto } from '#common/records/items/any-item';
import type { DeploymentDto, NewDeploymentDto } from '#common/records/items/deployment';
import type { CollarDto } from '#common/records/items/device';

export type AnimalDeploymentTask = 'add' | 'edit' | 'assignCollar' | 'assignAnimal';

/** What a page knows about the deployment to enter; the rest comes from the cache. */
export interface AnimalDeploymentOptions {
  type: AnimalDeploymentTask;
  collar?: CollarDto;
  collarId?: number;
  animal?: AnimalDto;
  animalId?: number;
  deployment?: DeploymentDto;
}

export interface AnimalDeploymentData extends Pick<
  AnimalDeploymentOptions,
  'type' | 'collar' | 'animal' | 'deployment'
> {
  collars: CollarDto[];
  animals: AnimalDto[];
  animalSpeciesOptions: AnimalSpeciesDto[];
}

export interface AnimalDeploymentResult {
  type: AnimalDeploymentTask;
  /** A new animal carries the deployment in its `deployments`. */
  animal: NewItemDto;
  deployment: NewDeploymentDto;
  /** Shares a new animal with all who have access to its collar. */
  applyCollarRoles?: boolean;
}
