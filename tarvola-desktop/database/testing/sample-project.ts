import type { ShareRole } from '#common/records/enumerations/item';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { DeploymentDto } from '#common/records/items/deployment';
import { ItemDao } from '../dao/item.dao';
import { AnimalSpeciesEntity } from '../entities/items/animal-species.entity';
import { storeSampleCatalogue } from '../entities/testing/sample-catalogue';
import { InsertQuery } from '../queries/insert.query';
import { signIn } from './seed';

export const ANN = 'ann@example.org';
export const BO = 'bo@example.org';
export const CY = 'cy@example.org';

/** Signs Ann in to a database that holds a catalogue, one species and her collars 1, 2 and 3. */
export async function startProject(): Promise<void> {
  await signIn(ANN);
  await storeSampleCatalogue();
  await InsertQuery.do(AnimalSpeciesEntity.fromId('lynx'));
  await InsertQuery.itemDtos('collar', [device(1), device(2), device(3)]);
}

export function device(id: number, role: ShareRole = 'OWNER', fields: Partial<AnyItemDto> = {}): AnyItemDto {
  return { id, name: `Device ${id}`, role, ...fields };
}

export function deployment(
  id: number,
  animalId: number,
  collarId: number,
  startDate: string,
  endDate?: string,
): DeploymentDto {
  return { id, animalId, collarId, startDate, endDate };
}

/** An animal that has worn the collar since 1 May 2024; its deployment has the animal's number. */
export function addAnimal(id: number, collarId: number, shareWithCollarUsers?: boolean): Promise<AnyItemDto> {
  const deployments = [deployment(id, id, collarId, '2024-05-01')];
  return ItemDao.add('animal', { id, name: 'Freya', animalSpeciesId: 'lynx', deployments }, shareWithCollarUsers);
}
