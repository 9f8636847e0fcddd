import { ErrorEnum } from '#common/error.enum';
import type { AnimalDto } from '#common/records/items/animal';
import type { DeploymentDto } from '#common/records/items/deployment';
import type { RoleEnum } from '#common/records/role';
import { TimeUtil } from '#desktop/support/time.util';
import { DeploymentEntity } from '../entities/items/deployment.entity';
import { SelectQuery } from '../queries/select.query';
import { BasicCheck } from './basic-check';
import { RoleCheck } from './role.check';

/** How long before midnight in UTC a day begins somewhere on earth, in milliseconds. */
const EARLIEST_ZONE = 14 * 3_600_000;

type Pairing = Pick<DeploymentDto, 'animalId' | 'collarId'>;

/** Deployments count in whole UTC days; an open one has no end. */
function spanOf({ startDate, endDate }: DeploymentDto) {
  const span = { start: TimeUtil.dayStart(startDate), end: endDate ? TimeUtil.dayEnd(endDate) : Infinity };
  BasicCheck.do(startDate && !Number.isNaN(span.start + span.end), ErrorEnum.INVALID_INPUT);
  return span;
}

export class DeploymentCheck {
  static async eitherRole({ animalId, collarId }: Pairing, requiredRole: RoleEnum): Promise<void> {
    BasicCheck.authorized(
      (await RoleCheck.isOwn('animal', animalId, requiredRole)) ||
        (await RoleCheck.isOwn('collar', collarId, requiredRole)),
    );
  }

  static async bothRole({ animalId, collarId }: Pairing, requiredRole: RoleEnum): Promise<void> {
    await RoleCheck.own('animal', animalId, requiredRole);
    await RoleCheck.own('collar', collarId, requiredRole);
  }

  /** Fails when the animal would be left without a deployment if this one went. */
  static async animalStillDeployed({ animalId }: Pairing): Promise<void> {
    const count = await SelectQuery.count.byKey(DeploymentEntity, ['animalId', [animalId]]);
    BasicCheck.do(count >= 2, ErrorEnum.LAST_DEPLOYMENT);
  }

  /** Two deployments of one animal, or of one collar, may not share a day. */
  static async overlapping(deployment: DeploymentDto): Promise<void> {
    const { id, animalId, collarId } = deployment;
    const { start, end } = spanOf(deployment);
    const neighbours = await SelectQuery.dto.eitherKey(
      DeploymentEntity,
      ['animalId', animalId ?? []],
      ['collarId', collarId ?? []],
    );
    const others = neighbours.filter((neighbour) => neighbour.id !== id).map(spanOf);
    BasicCheck.do(
      others.every((other) => end <= other.start || start >= other.end),
      ErrorEnum.DEPLOYMENT_OVERLAPPING,
    );
  }

  static active(deployment: DeploymentDto): void {
    const because = (reason: string) => `${ErrorEnum.NEED_ACTIVE_DEPLOYMENT}: ${reason}`;
    BasicCheck.do(deployment.startDate, because('start date missing.'));
    const { start, end } = spanOf(deployment);
    const now = TimeUtil.now();
    BasicCheck.do(start - EARLIEST_ZONE <= now, because('start date is in the future.'));
    BasicCheck.do(end >= start, because('end date is before start date.'));
    BasicCheck.do(end >= now, because('end date is in the past.'));
  }

  /** A new animal comes with exactly one deployment, active now, on a collar that the user manages. */
  static async addAnimal({ deployments }: AnimalDto): Promise<void> {
    BasicCheck.do(deployments?.length === 1, ErrorEnum.NEED_ACTIVE_DEPLOYMENT);
    const [deployment] = deployments;
    await RoleCheck.own('collar', deployment.collarId, 'DATA_MANAGER');
    DeploymentCheck.active(deployment);
    await DeploymentCheck.overlapping(deployment);
  }
}
