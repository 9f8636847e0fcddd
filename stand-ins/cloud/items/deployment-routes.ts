import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import type { ShareRole } from '#common/records/enumerations/item';
import type { DeploymentDto } from '#common/records/items/deployment';
import { refuse } from '../refusal';
import { type Call, ID, type Route } from '../route';
import { deploymentsOf, isAtLeast, requireItem, roleOf } from './access';
import { checkDeployment, storeDeployment } from './deployments';
import { destroyItem } from './item-changes';
import { pathWords } from './item-kinds';
import { viewDeployment } from './item-view';

function mayReach(call: Call, { animalId, collarId }: DeploymentDto, least: ShareRole): boolean {
  return isAtLeast(roleOf(call, 'collar', collarId), least) || isAtLeast(roleOf(call, 'animal', animalId), least);
}

function requireDeployment(call: Call, least: ShareRole): DeploymentDto {
  const deployment = call.state.deployments.find(({ id }) => id === call.id);
  if (!deployment) refuse(404, `Deployment ${call.id} was not found.`);
  return mayReach(call, deployment, least)
    ? deployment
    : refuse(403, `You need the role ${least} for this deployment.`);
}

/** An animal exists through its deployments: it goes with its last one, once the user has agreed. */
function takeFromAnimal(call: Call, { animalId }: DeploymentDto): void {
  if (deploymentsOf(call.store, 'animal', animalId).length > 1) return;
  const { name } = requireItem(call, 'animal', animalId).record;
  if (!call.flag('confirmAnimalDeletion')) {
    refuse(400, `This is its only deployment, so please confirm the deletion of animal ${name}.`);
  }
  destroyItem(call.store, 'animal', animalId);
}

function add(call: Call): DeploymentDto {
  requireItem(call, 'animal', call.id, 'DATA_MANAGER');
  const deployment = { ...call.body<DeploymentDto>(), animalId: call.id };
  checkDeployment(call, deployment);
  return viewDeployment(call.store, storeDeployment(call.store, { ...deployment, id: call.store.nextId() }));
}

function update(call: Call): DeploymentDto {
  const before = requireDeployment(call, 'DATA_MANAGER');
  const deployment = { ...call.body<DeploymentDto>(), id: before.id };
  checkDeployment(call, deployment, before);
  if (deployment.animalId !== before.animalId) {
    requireItem(call, 'animal', deployment.animalId, 'DATA_MANAGER');
    takeFromAnimal(call, before);
  }
  return viewDeployment(call.store, storeDeployment(call.store, deployment));
}

function remove(call: Call) {
  takeFromAnimal(call, requireDeployment(call, 'DATA_MANAGER'));
  call.state.deployments = call.state.deployments.filter(({ id }) => id !== call.id);
  return { id: call.id };
}

function visible(call: Call, deployments: DeploymentDto[]): DeploymentDto[] {
  return deployments
    .filter((deployment) => mayReach(call, deployment, 'READER'))
    .map((deployment) => viewDeployment(call.store, deployment));
}

export const deploymentRoutes: Route[] = [
  ['GET', '/user/deployments', (call) => visible(call, call.state.deployments)],
  ['GET', `/user/deployments/${ID}`, (call) => viewDeployment(call.store, requireDeployment(call, 'READER'))],
  ['PUT', `/user/deployments/${ID}`, update],
  ['DELETE', `/user/deployments/${ID}`, remove],
  ['POST', `/user/animals/${ID}/deployments`, add],
  ...ItemHelpGeneric.deploy().map((kind): Route => [
    'GET',
    `/user/${pathWords[kind]}/${ID}/deployments`,
    (call) => visible(call, deploymentsOf(call.store, kind, requireItem(call, kind, call.id).record.id)),
  ]),
];
