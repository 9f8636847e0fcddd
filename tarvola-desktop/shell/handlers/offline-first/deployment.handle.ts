import { type Edit, isUnchanged } from '#common/records/edits';
import type { DeploymentDto, NewDeploymentDto } from '#common/records/items/deployment';
import { DeploymentDao } from '#desktop/database/dao/deployment.dao';
import { DeploymentUploadEntity } from '#desktop/database/entities/uploads/deployment-upload.entity';
import { DeploymentApi } from '#desktop/sync/clients/deployment.api';
import { changedRecord } from '#desktop/sync/upload/changed-record';
import { subject } from '#desktop/sync/upload/entry-subjects';
import { HandleHelp } from '../handle.help';
import { ActionHelp } from './action.help';

const animalOf = ({ animalId }: NewDeploymentDto) => (animalId == null ? [] : [subject('animal', animalId)]);

function add(deployment: NewDeploymentDto): Promise<DeploymentDto> {
  return ActionHelp.upload({
    subjects: animalOf(deployment),
    cloud: () => DeploymentApi.add(deployment),
    accepted: DeploymentDao.store,
    offline: async () => {
      const dto = await ActionHelp.offlineDeployment(deployment);
      return [await DeploymentDao.add(dto), new DeploymentUploadEntity('add', dto.id, dto)];
    },
  });
}

function update(deployment: DeploymentDto, confirmAnimalDeletion?: boolean, edit?: Edit): Promise<DeploymentDto> {
  const { id } = deployment;
  if (isUnchanged(edit)) return DeploymentDao.get(id);
  return ActionHelp.upload({
    subjects: [subject('deployment', id), ...animalOf(deployment)],
    cloud: async () => {
      const changed = await changedRecord(deployment, edit, () => DeploymentApi.get(id));
      return DeploymentApi.update(changed, confirmAnimalDeletion);
    },
    accepted: DeploymentDao.store,
    offline: async () => {
      const changed = await changedRecord(deployment, edit, () => DeploymentDao.get(id));
      const waiting = new DeploymentUploadEntity('update', id, { ...deployment, edit }, confirmAnimalDeletion);
      return [await DeploymentDao.update(changed, confirmAnimalDeletion), waiting];
    },
  });
}

export class DeploymentHandle {
  static set(): void {
    for (const channel of ['getAll', 'get', 'getByAnimal', 'getByCollar'] as const) {
      HandleHelp.direct(channel, DeploymentDao, 'deployment');
    }
    HandleHelp.do('deployment', 'add', add);
    HandleHelp.do('deployment', 'update', update);
    HandleHelp.do('deployment', 'delete', (id, confirmAnimalDeletion) =>
      ActionHelp.uploadAsSent(
        subject('deployment', id),
        () => DeploymentApi.delete(id, confirmAnimalDeletion),
        () => DeploymentDao.delete(id, confirmAnimalDeletion),
        () => new DeploymentUploadEntity('delete', id, undefined, confirmAnimalDeletion),
      ),
    );
  }
}
