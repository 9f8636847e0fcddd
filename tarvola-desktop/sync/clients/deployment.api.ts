/*
 * Reads, adds, changes and deletes deployments. They can be listed for the user, an animal or a
 * collar, but are added under the path of their animal.
 */
import type { DeploymentDto, NewDeploymentDto } from '#common/records/items/deployment';
import { type Search, send, sendAddition, sendDeletion, sendForList, sendUpdate } from '../rest/send';

/**
 * The flag is sent only when it is true, so false and undefined give the same empty query.
 */
const confirmation = (confirmAnimalDeletion?: boolean) =>
  confirmAnimalDeletion ? { confirmAnimalDeletion: true } : {};

const getByCollar = (collarId: number) =>
  sendForList<DeploymentDto>('getByCollar', `/user/collars/${collarId}/deployments`);

const get = (id: number) => send<DeploymentDto>('get', `/user/deployments/${id}`);

const update = (deployment: DeploymentDto, confirmAnimalDeletion?: boolean) =>
  sendUpdate('/user/deployments', deployment, { query: confirmation(confirmAnimalDeletion) });

export const DeploymentApi = {
  getAll: () => sendForList<DeploymentDto>('getAll', '/user/deployments'),
  get,
  getByAnimal: (animalId: number) => sendForList<DeploymentDto>('getByAnimal', `/user/animals/${animalId}/deployments`),
  getByCollar,
  add: (deployment: NewDeploymentDto, findMade?: Search<DeploymentDto>) =>
    sendAddition(`/user/animals/${deployment.animalId}/deployments`, deployment, { findMade }),
  update,
  delete: (id: number, confirmAnimalDeletion?: boolean) =>
    sendDeletion(`/user/deployments/${id}`, {
      query: confirmation(confirmAnimalDeletion),
      // If deployment 12 is no longer in the full list, { id: 12 } stands for a deletion that has
      // worked. If it is still there, undefined says that nothing has been deleted yet.
      findMade: async () =>
        (await DeploymentApi.getAll()).some((deployment) => deployment.id === id) ? undefined : { id },
    }),
};
