import { ErrorEnum } from './error.enum';
import type { CoordinateDto } from './records/geometry';
import type { VirtualFenceConstructionRuleDto } from './records/schedules/virtual-fence';

/** What a collar can hold, the inside points included. */
const MAX_POINTS = 660;

/** The corners of an outline that crosses the date line go on beyond 180°. */
export function isCorner({ latitude, longitude }: CoordinateDto): boolean {
  return Math.abs(latitude) <= 90 && Math.abs(longitude) <= 360;
}

/** Why a collar cannot keep to these virtual fences, if it cannot. */
export function findFenceFault(fences: readonly Partial<VirtualFenceConstructionRuleDto>[]): string | undefined {
  let points = 0;
  for (const { insidePoint, fencePoints } of fences) {
    if (!insidePoint) return ErrorEnum.FENCE_NO_INSIDE_POINT;
    if (!fencePoints || fencePoints.length < 3) return ErrorEnum.FENCE_NO_FENCE_POINTS;
    const isOnGlobe = isCorner(insidePoint) && Math.abs(insidePoint.longitude) <= 180 && fencePoints.every(isCorner);
    if (!isOnGlobe) return ErrorEnum.FENCE_OFF_GLOBE;
    points += 1 + fencePoints.length;
  }
  return points > MAX_POINTS ? ErrorEnum.FENCE_TOO_MANY_POINTS : undefined;
}
