import type { DeploymentDto } from '#common/records/items/deployment';
import { ConvertUtil } from '#desktop/support/convert.util';
import { isRefusal } from '#desktop/support/failures/online-test';
import { DeploymentApi } from '../clients/deployment.api';

const startDay = ({ startDate }: DeploymentDto) =>
  ConvertUtil.timeToString(ConvertUtil.stringToTime(startDate))?.slice(0, 'yyyy-mm-dd'.length);

/**
 * When only the answer to a new deployment was lost, the cloud refuses the repetition as overlapping. Answers the
 * deployment that the earlier attempt has made, so that the changes which build on it find it; else raises the failure.
 */
export async function findEarlierAttempt(
  failure: unknown,
  sent: DeploymentDto,
  isOnSameAnimal: (found: DeploymentDto) => boolean,
): Promise<DeploymentDto> {
  if (!isRefusal(failure)) throw failure;
  const onCollar = await DeploymentApi.getByCollar(sent.collarId);
  const found = onCollar.find((deployment) => startDay(deployment) === startDay(sent) && isOnSameAnimal(deployment));
  if (!found) throw failure;
  return found;
}
