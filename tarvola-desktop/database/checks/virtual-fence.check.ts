import { ErrorEnum } from '#common/error.enum';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { Check } from './check';

/** What a collar can hold, the inside points included. */
const MAX_POINTS = 660;

export class VirtualFenceCheck {
  static write(rules: readonly Partial<VirtualFenceConstructionRuleDto>[] | null | undefined): void {
    Check.do(rules?.length, ErrorEnum.FENCE_NO_RULES);
    let points = 0;
    for (const { insidePoint, fencePoints } of rules) {
      Check.do(insidePoint, ErrorEnum.FENCE_NO_INSIDE_POINT);
      Check.do(fencePoints && fencePoints.length >= 3, ErrorEnum.FENCE_NO_FENCE_POINTS);
      points += 1 + fencePoints.length;
    }
    Check.do(points <= MAX_POINTS, ErrorEnum.FENCE_TOO_MANY_POINTS);
  }
}
