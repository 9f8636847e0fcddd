import { type Edit, isUnchanged } from '#common/records/edits';
import type { DeploymentDto, NewDeploymentDto } from '#common/records/items/deployment';
import { Check } from '#desktop/database/checks/check';
import { DeploymentDao } from '#desktop/database/dao/deployment.dao';
import { DeploymentUploadEntity } from '#desktop/database/entities/uploads/deployment-upload.entity';
import { DeploymentApi } from '#desktop/sync/clients/deployment.api';
import { changedRecord } from '#desktop/sync/upload/changed-record';
import { HandleHelp } from '../handle.help';
import { ActionHelp } from './action.help';

function add(deployment: NewDeploymentDto): Promise<DeploymentDto> {
  const { animalId } = deployment;
  const change = new DeploymentUploadEntity('add', 0, {
    ...deployment,
    id: 0,
    animalId: Check.found(animalId),
  }).toDto();
  const current = () => ({ ...deployment, animalId: change.dto?.animalId });
  return ActionHelp.upload({
    change,
    cloud: () => DeploymentApi.add(current()),
    accepted: DeploymentDao.store,
    offline: async () => {
      const dto = await ActionHelp.offlineDeployment(current());
      return [await DeploymentDao.add(dto), new DeploymentUploadEntity('add', dto.id, dto)];
    },
  });
}

async function update(deployment: DeploymentDto, confirmAnimalDeletion?: boolean, edit?: Edit): Promise<DeploymentDto> {
  if (isUnchanged(edit)) return deployment;
  const dto = { ...deployment, edit };
  const change = { ...new DeploymentUploadEntity('update', dto.id).toDto(), dto };
  return ActionHelp.upload({
    change,
    cloud: async () =>
      DeploymentApi.update(await changedRecord(dto, () => DeploymentApi.get(dto.id)), confirmAnimalDeletion),
    accepted: DeploymentDao.store,
    offline: async () => {
      const changed = await changedRecord(dto, () => DeploymentDao.get(dto.id));
      const waiting = new DeploymentUploadEntity('update', dto.id, dto, confirmAnimalDeletion);
      return [await DeploymentDao.update(changed, confirmAnimalDeletion), waiting];
    },
  });
}

function remove(id: number, confirmAnimalDeletion?: boolean): Promise<void> {
  const change = new DeploymentUploadEntity('delete', id).toDto();
  return ActionHelp.uploadAsSent(
    change,
    () => DeploymentApi.delete(change.id, confirmAnimalDeletion),
    () => DeploymentDao.delete(change.id, confirmAnimalDeletion),
    () => new DeploymentUploadEntity('delete', change.id, undefined, confirmAnimalDeletion),
  );
}

export class DeploymentHandle {
  static set(): void {
    for (const channel of ['getAll', 'get', 'getByAnimal', 'getByCollar'] as const) {
      HandleHelp.direct(channel, DeploymentDao, 'deployment');
    }
    HandleHelp.do('deployment', 'add', add);
    HandleHelp.do('deployment', 'update', update);
    HandleHelp.do('deployment', 'delete', remove);
  }
}
