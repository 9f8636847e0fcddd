import type { DeploymentDto } from '#common/records/items/deployment';
import { lifeStatus } from '#web/shared/format/life-status';

type Deployments = readonly DeploymentDto[] | null | undefined;

/** The one that started last; of equal start dates the first in the list. */
export function recentDeployment(deployments: Deployments): DeploymentDto | undefined {
  return lifeStatus.getLatestDeployment(deployments);
}

export function currentDeployment(deployments: Deployments): DeploymentDto | undefined {
  const now = new Date().toISOString();
  return deployments?.find(({ startDate, endDate }) => startDate <= now && (!endDate || endDate > now));
}
