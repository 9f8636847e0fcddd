import type { DeploymentDto } from '#common/records/items/deployment';
import { refuse } from '../refusal';
import type { Call } from '../route';
import type { CloudStore } from '../store/cloud-store';
import { duringDeployment } from '../store/event-query';
import { requireItem } from './access';

/** Neither a collar nor an animal has two deployments at once. `before` is the deployment as it is stored. */
export function checkDeployment(call: Call, deployment: DeploymentDto, before?: DeploymentDto): void {
  if (deployment.collarId !== before?.collarId) requireItem(call, 'collar', deployment.collarId, 'DATA_MANAGER');
  const { from, to } = duringDeployment(deployment);
  if (!(from <= to)) refuse(400, 'A deployment needs a start date that is not after its end date.');
  const clash = call.state.deployments.find((other) => {
    if (other === before || (other.collarId !== deployment.collarId && other.animalId !== deployment.animalId))
      return false;
    const span = duringDeployment(other);
    return span.from <= to && from <= span.to;
  });
  if (clash) refuse(400, `The deployment overlaps with deployment ${clash.id} of collar ${clash.collarId}.`);
}

export function storeDeployment({ state }: CloudStore, { animalName, ...deployment }: DeploymentDto): DeploymentDto {
  const index = state.deployments.findIndex(({ id }) => id === deployment.id);
  state.deployments[index < 0 ? state.deployments.length : index] = deployment;
  return deployment;
}
