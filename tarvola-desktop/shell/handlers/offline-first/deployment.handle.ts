/*
 * Serves the deployment channels. Reads go straight to `DeploymentDao`, while each write becomes a
 * `DeploymentUploadEntity` and takes the road of `ActionHelp.upload`, which has the cloud make it
 * or stores it locally and queues it.
 */
import { type Edit, isUnchanged } from '#common/records/edits';
import type { DeploymentDto, NewDeploymentDto } from '#common/records/items/deployment';
import { Check } from '#desktop/database/checks/check';
import { DeploymentDao } from '#desktop/database/dao/deployment.dao';
import { DeploymentUploadEntity } from '#desktop/database/entities/uploads/deployment-upload.entity';
import { LocalChange } from '#desktop/sync/upload/local-change';
import { UserUploadSync } from '#desktop/sync/upload/user-upload.sync';
import { HandleHelp } from '../handle.help';
import { ActionHelp } from './action.help';

const upload = (change: DeploymentUploadEntity) =>
  ActionHelp.upload(change.toDto(), UserUploadSync.deployment, LocalChange.deployment);

async function add(deployment: NewDeploymentDto): Promise<DeploymentDto> {
  // The id 0 is a placeholder: the cloud's answer replaces it, or offline a free local number. A
  // missing animal is refused before anything is queued.
  const dto = { ...deployment, id: 0, animalId: Check.found(deployment.animalId) };
  return Check.found(await upload(new DeploymentUploadEntity('add', 0, dto)));
}

async function update(deployment: DeploymentDto, confirmAnimalDeletion?: boolean, edit?: Edit): Promise<DeploymentDto> {
  // An edit without changes ends here, with no request and no queue entry.
  if (isUnchanged(edit)) return deployment;
  const dto = { ...deployment, edit };
  return Check.found(await upload(new DeploymentUploadEntity('update', deployment.id, dto, confirmAnimalDeletion)));
}

async function remove(deploymentId: number, confirmAnimalDeletion?: boolean): Promise<void> {
  // No record is passed, as `ActionHelp` reads the row from the database before it is deleted.
  await upload(new DeploymentUploadEntity('delete', deploymentId, undefined, confirmAnimalDeletion));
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
