import type { NetworkStatus } from '../enumerations/airtime';
import type { AnimalSex } from '../enumerations/item';
import type { DeploymentDto } from './deployment';
import type { ItemDto } from './item';
import type { AnimalLastDataDto } from './last-data';

export interface AnimalDto extends ItemDto, AnimalLastDataDto {
  /** The user sees the animal only through a share on a collar deployed on it. */
  accessOnlyFromCollar?: boolean;
  animalSex?: AnimalSex;
  animalSpeciesId?: string;
  dateOfBirth?: string;
  dateOfDeath?: string;
  deathComment?: string;
  networkStatus?: NetworkStatus;
  creationTimestamp?: string;
  updateTimestamp?: string;
  colorRgbCode?: string;
  deployments?: DeploymentDto[];
}

export interface AnimalSpeciesDto {
  id: string;
  english?: string;
  latin?: string;
  german?: string;
  tag?: string;
  comment?: string;
  isDeprecated?: boolean;
  oldDenotations?: string;
  animalFeatureTypes?: string[];
  /** The picture that the map draws at the end of an animal's track. */
  icon?: string;
  isDeleted?: boolean;
}
