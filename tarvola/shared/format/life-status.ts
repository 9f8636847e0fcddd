/*
 * Judges from dates, deployments and reported statuses whether an animal is alive. For an animal,
 * a date of death counts first, then the end of its latest deployment, and only then the last
 * reported mortality status. Deployments can also be judged on their own.
 */
import { DateTime } from 'luxon';
import type { Maybe } from '#common/maybe';
import { toDateTime } from '../dates/date-time';
import { enumLabels } from './enum-labels';

interface Deployment {
  startDate?: Maybe<string>;
  endDate?: Maybe<string>;
  endType?: Maybe<string>;
}

interface Animal {
  dateOfDeath?: Maybe<string>;
  deployments?: Maybe<readonly Deployment[]>;
  lastPosMortStatus?: Maybe<string>;
  lastPosition?: Maybe<{ mortalityStatus?: Maybe<string> }>;
}

/**
 * A missing start date gives NaN, and every comparison with NaN is false, so such a deployment
 * never counts as active.
 */
const startOf = (deployment: Deployment) => Date.parse(deployment.startDate ?? '');

/** Of equal start dates the first in the list wins. */
function getLatestDeployment<Entry extends Deployment>(deployments: Maybe<readonly Entry[]>): Entry | undefined {
  if (!deployments?.length) return undefined;
  return deployments.reduce((latest, deployment) => (startOf(deployment) > startOf(latest) ? deployment : latest));
}

function isDeploymentActive(deployment: Deployment): boolean {
  const now = Date.now();
  return startOf(deployment) < now && (!deployment.endDate || Date.parse(deployment.endDate) > now);
}

/** Nothing for a running deployment: its positions tell. */
function getDeploymentMortalityStatus(deployment: Maybe<Deployment>): 'Dead' | 'Unknown' | undefined {
  if (!deployment) return 'Unknown';
  if (deployment.endType === 'DEAD' || deployment.endDate) return 'Dead';
  // No end date is set at this point, so "Unknown" means a start that is missing or not yet past.
  return isDeploymentActive(deployment) ? undefined : 'Unknown';
}

function animalMortalityStatus(animal: Maybe<Animal>): string | undefined {
  if (!animal) return undefined;
  // Comparing with the end of today lets a death dated later today count already; one dated two
  // days ahead does not.
  if (animal.dateOfDeath && toDateTime(animal.dateOfDeath) <= DateTime.now().endOf('day')) return 'Dead';
  if (getLatestDeployment(animal.deployments)?.endType === 'DEAD') return 'Dead';
  // The presence of the key decides, not its value: a lastPosMortStatus of null is used as it is
  // and gives the empty text, without a look at lastPosition.
  const status = 'lastPosMortStatus' in animal ? animal.lastPosMortStatus : animal.lastPosition?.mortalityStatus;
  return enumLabels.mortalityStatusShort(status);
}

export const lifeStatus = {
  animalMortalityStatus,
  getLatestDeployment,
  getDeploymentMortalityStatus,
  isDeploymentActive,
};
