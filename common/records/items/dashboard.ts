/*
 * Record shapes that extend the common item with colour, deployments and last-contact values, all
 * of them optional, in one base that a collar form and an animal form share.
 */
import type { ComType, NetworkStatus } from '../enumerations/airtime';
import type { MortalityStatus } from '../enumerations/event';
import type { AnimalDto } from './animal';
import type { DeploymentDto } from './deployment';
import type { ItemDto } from './item';

export interface DashboardItemDto extends ItemDto {
  color?: string;
  deployments?: DeploymentDto[];
  lastReception?: string;
  lastPosAcqTime?: string;
  lastPosMainV?: number;
  lastPosMortStatus?: MortalityStatus;
  networkStatus?: NetworkStatus;
}

export interface CollarDashboardDto extends DashboardItemDto {
  comType?: ComType;
  /** The customer name of the device type. */
  deviceType?: string;
}

/**
 * The picked members keep their `AnimalDto` types, so a change there reaches this record too.
 */
export interface AnimalDashboardDto
  extends DashboardItemDto, Pick<AnimalDto, 'animalSex' | 'accessOnlyFromCollar' | 'dateOfDeath' | 'animalSpeciesId'> {}
