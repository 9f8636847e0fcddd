import type { AgeClass, DeploymentEndType } from '../enumerations/item';

/** One collar on one animal, over whole UTC days. */
export interface DeploymentDto {
  id: number;
  animalId: number;
  collarId: number;
  animalName?: string;
  startDate: string;
  /** Absent while the deployment lasts. */
  endDate?: string;
  comment?: string;
  wildlifeAccess?: boolean;
  age?: AgeClass;
  /** Kilograms. */
  weight?: number;
  startLatitude?: number;
  startLongitude?: number;
  startPerson?: string;
  endLatitude?: number;
  endLongitude?: number;
  endPerson?: string;
  endType?: DeploymentEndType;
}

/** A deployment that has no number yet; the first one of a new animal has no animal number either. */
export type NewDeploymentDto = Omit<DeploymentDto, 'id' | 'animalId'> & Partial<Pick<DeploymentDto, 'id' | 'animalId'>>;
