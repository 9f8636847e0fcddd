import { type Edit, isUnchanged } from '#common/records/edits';
import type { DeploymentDto, NewDeploymentDto } from '#common/records/items/deployment';
import { Check } from '#desktop/database/checks/check';
import { DeploymentDao } from '#desktop/database/dao/deployment.dao';
import { DeploymentUploadEntity } from '#desktop/database/entities/uploads/deployment-upload.entity';
import { DeploymentApi } from '#desktop/sync/clients/deployment.api';
import { findDeployment } from '#desktop/sync/upload/cloud-lookup';
import { changedRecord } from '#desktop/sync/upload/changed-record';
import { sendEdit } from '#desktop/sync/upload/send-edit';
import { HandleHelp } from '../handle.help';
import { ActionHelp } from './action.help';

function add(deployment: NewDeploymentDto): Promise<DeploymentDto> {
  const dto = { ...deployment, id: 0, animalId: Check.found(deployment.animalId) };
  const current = (change: { dto: DeploymentDto }) => ({ ...deployment, animalId: change.dto.animalId });
  return ActionHelp.upload({
    change: { ...new DeploymentUploadEntity('add', 0).toDto(), dto },
    cloud: (change) => DeploymentApi.add(current(change), () => findDeployment(current(change))),
    accepted: DeploymentDao.store,
    offline: async (change) => {
      const added = await ActionHelp.offlineDeployment(current(change));
      return [await DeploymentDao.add(added), new DeploymentUploadEntity('add', added.id, added)];
    },
  });
}

async function update(deployment: DeploymentDto, confirmAnimalDeletion?: boolean, edit?: Edit): Promise<DeploymentDto> {
  if (isUnchanged(edit)) return deployment;
  const change = new DeploymentUploadEntity('update', deployment.id, undefined, confirmAnimalDeletion).toDto();
  return ActionHelp.upload({
    change: { ...change, dto: { ...deployment, edit } },
    cloud: (current) =>
      sendEdit(current, current.dto, {
        get: DeploymentApi.get,
        update: (changed) => DeploymentApi.update(changed, confirmAnimalDeletion),
      }),
    accepted: DeploymentDao.store,
    offline: async ({ id, dto }) => {
      const changed = await changedRecord(dto, () => DeploymentDao.get(id));
      const waiting = new DeploymentUploadEntity('update', id, dto, confirmAnimalDeletion);
      return [await DeploymentDao.update(changed, confirmAnimalDeletion), waiting];
    },
  });
}

function remove(deploymentId: number, confirmAnimalDeletion?: boolean): Promise<void> {
  return ActionHelp.uploadAsSent(
    new DeploymentUploadEntity('delete', deploymentId).toDto(),
    ({ id }) => DeploymentApi.delete(id, confirmAnimalDeletion),
    ({ id }) => DeploymentDao.delete(id, confirmAnimalDeletion),
    ({ id, dto }) => new DeploymentUploadEntity('delete', id, dto, confirmAnimalDeletion),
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
