import type { DeploymentDto, NewDeploymentDto } from '#common/records/items/deployment';
import { send } from './send';

const confirmation = (confirmAnimalDeletion?: boolean) =>
  confirmAnimalDeletion ? { confirmAnimalDeletion: true } : {};

export const DeploymentApi = {
  getAll: () => send<DeploymentDto[]>('getAll', '/user/deployments'),
  get: (id: number) => send<DeploymentDto>('get', `/user/deployments/${id}`),
  getByAnimal: (animalId: number) => send<DeploymentDto[]>('getByAnimal', `/user/animals/${animalId}/deployments`),
  getByCollar: (collarId: number) => send<DeploymentDto[]>('getByCollar', `/user/collars/${collarId}/deployments`),
  add: (deployment: NewDeploymentDto) =>
    send<DeploymentDto>('add', `/user/animals/${deployment.animalId}/deployments`, { body: deployment }),
  update: (deployment: DeploymentDto, confirmAnimalDeletion?: boolean) =>
    send<DeploymentDto>('update', `/user/deployments/${deployment.id}`, {
      body: deployment,
      query: confirmation(confirmAnimalDeletion),
    }),
  delete: (id: number, confirmAnimalDeletion?: boolean) =>
    send<{ id: number }>('delete', `/user/deployments/${id}`, { query: confirmation(confirmAnimalDeletion) }),
};
