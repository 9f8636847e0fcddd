import { withEdits } from '#common/records/edits';
import type { DeploymentDto } from '#common/records/items/deployment';
import { DeploymentDao } from '#desktop/database/dao/deployment.dao';
import { DeploymentEntity } from '#desktop/database/entities/items/deployment.entity';
import { DeploymentUploadEntity } from '#desktop/database/entities/uploads/deployment-upload.entity';
import { type EditedRecord, noteEdits } from '#desktop/database/entities/uploads/edited-record';
import { DeploymentApi } from '#desktop/sync/clients/deployment.api';
import { HandleHelp } from '../handle.help';
import { ActionHelp } from './action.help';

async function noteChanges(deployment: DeploymentDto, former?: DeploymentDto): Promise<EditedRecord<DeploymentDto>> {
  const stored = await DeploymentDao.get(deployment.id);
  // The page may name another time of the same day.
  const ofDay = (record: DeploymentDto) => DeploymentEntity.fromDto(record).toDto();
  const edited = ofDay(deployment);
  const changed = former ? withEdits(stored, ofDay(former), edited) : edited;
  return noteEdits(stored, changed, DeploymentEntity.editableFields());
}

export class DeploymentHandle {
  static set(): void {
    for (const channel of ['getAll', 'get', 'getByAnimal', 'getByCollar'] as const) {
      HandleHelp.direct(channel, DeploymentDao, 'deployment');
    }
    HandleHelp.do('deployment', 'add', (deployment) =>
      ActionHelp.upload({
        cloud: () => DeploymentApi.add(deployment),
        offline: () => ActionHelp.offlineDeployment(deployment),
        store: DeploymentDao.add,
        queueRecord: (dto) => new DeploymentUploadEntity('add', dto.id, dto),
      }),
    );
    HandleHelp.do('deployment', 'update', (deployment, confirmAnimalDeletion, former) =>
      ActionHelp.upload<EditedRecord<DeploymentDto>, DeploymentDto>({
        subject: `deployment ${deployment.id}`,
        cloud: async () => {
          const readCurrent = () => DeploymentApi.get(deployment.id);
          const merged = await ActionHelp.merge(deployment, noteChanges(deployment, former), readCurrent);
          return DeploymentApi.update(merged, confirmAnimalDeletion);
        },
        offline: () => noteChanges(deployment, former),
        store: ({ formerly, ...dto }) => DeploymentDao.update(dto, confirmAnimalDeletion),
        queueRecord: (dto) => new DeploymentUploadEntity('update', dto.id, dto, confirmAnimalDeletion),
      }),
    );
    HandleHelp.do('deployment', 'delete', (id, confirmAnimalDeletion) =>
      ActionHelp.uploadAsSent(
        `deployment ${id}`,
        () => DeploymentApi.delete(id, confirmAnimalDeletion),
        () => DeploymentDao.delete(id, confirmAnimalDeletion),
        () => new DeploymentUploadEntity('delete', id, undefined, confirmAnimalDeletion),
      ),
    );
  }
}
