import type { DeploymentDto } from '#common/records/items/deployment';
import { lifeStatus } from '#web/shared/format/life-status';

type Deployments = readonly DeploymentDto[] | null | undefined;

/** The one that started last; of equal start dates the first in the list. */
export function recentDeployment(deployments: Deployments): DeploymentDto | undefined {
  return lifeStatus.getLatestDeployment(deployments);
}

/** The days of a deployment are written in UTC, but begin and end at midnight where the user is. */
export function currentDeployment(deployments: Deployments): DeploymentDto | undefined {
  const now = new Date(Date.now() - new Date().getTimezoneOffset() * 60_000).toISOString();
  return deployments?.find(({ startDate, endDate }) => startDate <= now && (!endDate || endDate > now));
}
