import type { DeploymentDto, NewDeploymentDto } from '#common/records/items/deployment';
import { ConvertUtil } from '#desktop/support/convert.util';
import { send, sendAddition, sendForList, sendUpdate } from './send';

const confirmation = (confirmAnimalDeletion?: boolean) =>
  confirmAnimalDeletion ? { confirmAnimalDeletion: true } : {};

const getByCollar = (collarId: number) =>
  sendForList<DeploymentDto>('getByCollar', `/user/collars/${collarId}/deployments`);

const startDay = ({ startDate }: NewDeploymentDto) =>
  ConvertUtil.timeToString(ConvertUtil.stringToTime(startDate))?.slice(0, 'yyyy-mm-dd'.length);

/** A collar has one deployment a day, so one that starts on the same day comes from an earlier attempt to add it. */
async function findMade(
  sent: NewDeploymentDto,
  isOnSameAnimal = ({ animalId }: DeploymentDto) => animalId === sent.animalId,
): Promise<DeploymentDto | undefined> {
  const onCollar = await getByCollar(sent.collarId);
  return onCollar.find((deployment) => startDay(deployment) === startDay(sent) && isOnSameAnimal(deployment));
}

export const DeploymentApi = {
  getAll: () => sendForList<DeploymentDto>('getAll', '/user/deployments'),
  get: (id: number) => send<DeploymentDto>('get', `/user/deployments/${id}`),
  getByAnimal: (animalId: number) => sendForList<DeploymentDto>('getByAnimal', `/user/animals/${animalId}/deployments`),
  getByCollar,
  findMade,
  add: (deployment: NewDeploymentDto) =>
    sendAddition(`/user/animals/${deployment.animalId}/deployments`, deployment, {
      findMade: () => findMade(deployment),
    }),
  update: (deployment: DeploymentDto, confirmAnimalDeletion?: boolean) =>
    sendUpdate('/user/deployments', deployment, { query: confirmation(confirmAnimalDeletion) }),
  delete: (id: number, confirmAnimalDeletion?: boolean) =>
    send<{ id: number }>('delete', `/user/deployments/${id}`, {
      query: confirmation(confirmAnimalDeletion),
      findMade: async () =>
        (await DeploymentApi.getAll()).some((deployment) => deployment.id === id) ? undefined : { id },
    }),
};
