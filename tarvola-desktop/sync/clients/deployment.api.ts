import type { DeploymentDto, NewDeploymentDto } from '#common/records/items/deployment';
import { ConvertUtil } from '#desktop/support/convert.util';
import { UploadHelp } from '../upload/upload.help';
import { deploymentTitle } from '../upload/work-notices';
import { complete } from './complete';
import { send, sendAddition, sendForList, sendUpdate } from './send';

const confirmation = (confirmAnimalDeletion?: boolean) =>
  confirmAnimalDeletion ? { confirmAnimalDeletion: true } : {};

const getByCollar = (collarId: number) =>
  sendForList<DeploymentDto>('getByCollar', `/user/collars/${collarId}/deployments`);

const startDay = ({ startDate }: NewDeploymentDto) =>
  ConvertUtil.timeToString(ConvertUtil.stringToTime(startDate))?.slice(0, 'yyyy-mm-dd'.length);

const get = (id: number) => send<DeploymentDto>('get', `/user/deployments/${id}`);

const update = (deployment: DeploymentDto, confirmAnimalDeletion?: boolean) =>
  sendUpdate('/user/deployments', deployment, { query: confirmation(confirmAnimalDeletion) });

/** A collar has one deployment a day. One that is to be deleted makes room for the sent one. */
async function findOnDay(sent: NewDeploymentDto): Promise<DeploymentDto | undefined> {
  const found = (await getByCollar(sent.collarId)).find((deployment) => startDay(deployment) === startDay(sent));
  return found && !(await UploadHelp.isLeaving(found, sent)) ? found : undefined;
}

/** One that starts on the same day comes from an earlier attempt to add it, or from a colleague. */
async function findMade(sent: NewDeploymentDto): Promise<DeploymentDto | undefined> {
  const found = await findOnDay(sent);
  if (!found || found.animalId !== sent.animalId) return undefined;
  return complete(deploymentTitle(found.animalName), found, sent, update);
}

export const DeploymentApi = {
  getAll: () => sendForList<DeploymentDto>('getAll', '/user/deployments'),
  get,
  getByAnimal: (animalId: number) => sendForList<DeploymentDto>('getByAnimal', `/user/animals/${animalId}/deployments`),
  getByCollar,
  findOnDay,
  findMade,
  add: (deployment: NewDeploymentDto) =>
    sendAddition(`/user/animals/${deployment.animalId}/deployments`, deployment, {
      findMade: () => findMade(deployment),
    }),
  update,
  delete: (id: number, confirmAnimalDeletion?: boolean) =>
    send<{ id: number }>('delete', `/user/deployments/${id}`, {
      query: confirmation(confirmAnimalDeletion),
      findMade: async () =>
        (await DeploymentApi.getAll()).some((deployment) => deployment.id === id) ? undefined : { id },
    }),
};
