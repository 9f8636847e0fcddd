import { ErrorEnum } from '#common/error.enum';
import type { DeploymentDto } from '#common/records/items/deployment';
import { Check } from '../checks/check';
import { DeploymentEntity } from '../entities/items/deployment.entity';
import { LibService } from '../lib.service';
import { DeleteQuery } from '../queries/delete.query';
import { InsertQuery } from '../queries/insert.query';
import { SelectQuery } from '../queries/select.query';
import { UpdateQuery } from '../queries/update.query';
import { InsertCustomQuery } from '../queries/write/insert-custom.query';
import { ItemDao } from './item.dao';

/** The periods in which animals wear collars. An animal goes with its last deployment, once the user confirms that. */
export class DeploymentDao {
  static async getAll(): Promise<DeploymentDto[]> {
    const animalIds = await SelectQuery.share.ownIds('animal');
    const collarIds = await SelectQuery.share.ownIds('collar');
    return SelectQuery.dto.eitherKey(DeploymentEntity, ['animalId', animalIds], ['collarId', collarIds]);
  }

  static async get(id: number): Promise<DeploymentDto> {
    Check.id(id);
    const deployment = await stored(id);
    await Check.deployment.eitherRole(deployment, 'ANIMAL_READER');
    return deployment;
  }

  static async getByAnimal(animalId: number): Promise<DeploymentDto[]> {
    Check.id(animalId);
    await Check.role.own('animal', animalId, 'ANIMAL_READER');
    return SelectQuery.dto.byKey(DeploymentEntity, ['animalId', animalId]);
  }

  static async getByCollar(collarId: number): Promise<DeploymentDto[]> {
    Check.id(collarId);
    await Check.role.own('collar', collarId, 'READER');
    return SelectQuery.dto.byKey(DeploymentEntity, ['collarId', collarId]);
  }

  static async add(dto: DeploymentDto): Promise<DeploymentDto> {
    Check.id(dto?.id);
    await Check.deployment.bothRole(dto, 'DATA_MANAGER');
    await Check.deployment.overlapping(dto);
    return DeploymentDao.store(dto);
  }

  /** Stores a deployment that is new or has changed, without judging it: that is for the cloud, or has been done. */
  static async store(dto: DeploymentDto): Promise<DeploymentDto> {
    const before = await SelectQuery.dto.oneById(DeploymentEntity, dto.id);
    await LibService.transaction(async () => {
      // A colleague may have moved it to a collar or an animal that the user does not see. A moved one can still carry
      // the former animal's name.
      await InsertCustomQuery.animalsFromDeploymentDtos([{ ...dto, animalName: undefined }]);
      await InsertCustomQuery.collarsFromIdDtos([dto]);
      if (!before) return InsertQuery.do(DeploymentEntity.fromDto(dto));
      await UpdateQuery.byId(DeploymentEntity, DeploymentEntity.updateFromDto(dto), dto.id);
      const remaining = await SelectQuery.count.byKey(DeploymentEntity, ['animalId', before.animalId]);
      if (remaining === 0) await ItemDao.deleteItem('animal', before.animalId);
    });
    return stored(dto.id);
  }

  static async update(dto: DeploymentDto, confirmAnimalDeletion?: boolean): Promise<DeploymentDto> {
    const { id, animalId, collarId } = Check.found(dto);
    Check.ids([id, animalId, collarId]);
    const before = await stored(id);
    await Check.deployment.eitherRole(before, 'DATA_MANAGER');
    if (animalId !== before.animalId) {
      await Check.role.own('animal', animalId, 'DATA_MANAGER');
      await takesItsAnimal(before, confirmAnimalDeletion);
    }
    if (collarId !== before.collarId) {
      await Check.role.own('collar', collarId, 'DATA_MANAGER');
    }
    await Check.deployment.overlapping({ ...dto, startDate: dto.startDate ?? before.startDate });
    return DeploymentDao.store(dto);
  }

  static async delete(id: number, confirmAnimalDeletion?: boolean): Promise<void> {
    const deployment = await DeploymentDao.get(id);
    await Check.deployment.eitherRole(deployment, 'DATA_MANAGER');
    await ((await takesItsAnimal(deployment, confirmAnimalDeletion))
      ? ItemDao.deleteItem('animal', deployment.animalId)
      : DeleteQuery.byId(DeploymentEntity, id));
  }
}

async function stored(id: number): Promise<DeploymentDto> {
  return Check.found(await SelectQuery.dto.oneById(DeploymentEntity, id));
}

/** Whether the deployment is its animal's last. Unconfirmed, that fails, so that the page can ask. */
async function takesItsAnimal(deployment: DeploymentDto, isConfirmed?: boolean): Promise<boolean> {
  try {
    await Check.deployment.animalStillDeployed(deployment);
    return false;
  } catch (failure) {
    if (failure === ErrorEnum.LAST_DEPLOYMENT && isConfirmed) {
      return true;
    }
    throw failure;
  }
}
