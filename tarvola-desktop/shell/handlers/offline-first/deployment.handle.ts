import { type Edit, isUnchanged } from '#common/records/edits';
import type { DeploymentDto, NewDeploymentDto } from '#common/records/items/deployment';
import { Check } from '#desktop/database/checks/check';
import { DeploymentDao } from '#desktop/database/dao/deployment.dao';
import { DeploymentUploadEntity } from '#desktop/database/entities/uploads/deployment-upload.entity';
import { DeploymentApi } from '#desktop/sync/clients/deployment.api';
import { findDeployment } from '#desktop/sync/upload/cloud-lookup';
import { changedRecord } from '#desktop/sync/upload/changed-record';
import { editDeployment } from '#desktop/sync/upload/send-edit';
import { UserUploadSync } from '#desktop/sync/upload/user-upload.sync';
import { HandleHelp } from '../handle.help';
import { ActionHelp } from './action.help';

function add(deployment: NewDeploymentDto): Promise<DeploymentDto> {
  const dto = { ...deployment, id: 0, animalId: Check.found(deployment.animalId) };
  return ActionHelp.upload({
    change: { ...new DeploymentUploadEntity('add', 0).toDto(), dto },
    cloud: (current) => {
      const sent = { ...current.dto, id: undefined };
      return DeploymentApi.add(sent, () => findDeployment(sent));
    },
    accepted: DeploymentDao.store,
    offline: (current) => DeploymentDao.add(current.dto),
  });
}

async function update(deployment: DeploymentDto, confirmAnimalDeletion?: boolean, edit?: Edit): Promise<DeploymentDto> {
  if (isUnchanged(edit)) return deployment;
  const change = new DeploymentUploadEntity('update', deployment.id, undefined, confirmAnimalDeletion).toDto();
  return ActionHelp.upload({
    change: { ...change, dto: { ...deployment, edit } },
    cloud: editDeployment,
    accepted: DeploymentDao.store,
    offline: async ({ id, dto }) =>
      DeploymentDao.update(await changedRecord(dto, () => DeploymentDao.get(id)), confirmAnimalDeletion),
  });
}

function remove(deploymentId: number, confirmAnimalDeletion?: boolean): Promise<void> {
  return ActionHelp.uploadAsSent(
    new DeploymentUploadEntity('delete', deploymentId, undefined, confirmAnimalDeletion).toDto(),
    UserUploadSync.deployment,
    ({ id }) => DeploymentDao.delete(id, confirmAnimalDeletion),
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
