import { areaOf, contains, crossesItself, hasArea, nearestCopy, overlaps, type Ring, touches } from './fence-geometry';
import type { FencePolygon } from './fence-polygon';

/** How a candidate outline lies among the other fences. */
export interface FenceRelation {
  /** The first fence that the candidate contains. */
  enclosed?: FencePolygon;
  /** The smallest fence that contains the candidate. */
  enclosing?: FencePolygon;
  isPartialFence: boolean;
  isAdjacentFence: boolean;
  isFenceSelfIntersecting: boolean;
  hasFenceWithOutSidePoint: boolean;
}

/** `others` must not hold the fence under edit. */
export function getFenceRules(ring: Ring, others: readonly FencePolygon[]): FenceRelation {
  const isFenceSelfIntersecting = !hasArea(ring) || crossesItself(ring);
  const fences = (isFenceSelfIntersecting ? [] : others)
    .filter((fence) => hasArea(fence.fencePoints))
    .map((fence) => ({ ...fence, fencePoints: nearestCopy(fence.fencePoints, ring) }));
  const around = fences.filter((fence) => contains(fence.fencePoints, ring));
  return {
    enclosed: fences.find((fence) => contains(ring, fence.fencePoints)),
    enclosing: around.toSorted((first, second) => areaOf(first.fencePoints) - areaOf(second.fencePoints))[0],
    isPartialFence: fences.some((fence) => !around.includes(fence) && overlaps(fence.fencePoints, ring)),
    isAdjacentFence: fences.some((fence) => touches(fence.fencePoints, ring)),
    isFenceSelfIntersecting,
    hasFenceWithOutSidePoint: others.some((fence) => !fence.isPointInside),
  };
}

/** Whether a new outline may become a fence at all. */
export function checkConditionsNewPolygon(relation: FenceRelation): boolean {
  const { enclosed, enclosing, hasFenceWithOutSidePoint: hasOutsideArea } = relation;
  if (relation.isFenceSelfIntersecting || enclosing?.isPointInside) return false;
  // Around another fence there can only be the one outside-area fence.
  if (enclosed) return !hasOutsideArea;
  return !hasOutsideArea || enclosing !== undefined || relation.isPartialFence;
}

/** The reason why a fence of this point type cannot be stored, if there is one. */
export function checkConditions(relation: FenceRelation, isPointInside: boolean, isEdit: boolean): string | undefined {
  const { enclosed, enclosing, isAdjacentFence, hasFenceWithOutSidePoint: hasOutsideArea } = relation;
  if (relation.isFenceSelfIntersecting) {
    return 'Self-intersecting fences are not allowed.';
  }
  if (hasOutsideArea && (!isPointInside || (isAdjacentFence && enclosing?.isPointInside))) {
    return "A fence defining an 'outside area' already exists. Only one such fence is permitted.";
  }
  if (!isPointInside && isAdjacentFence) {
    return 'Point is invalid, only possible within the fence.1.';
  }
  if (isEdit && isPointInside && enclosed?.isPointInside) {
    return 'Point is invalid, only possible outside the fence.2.';
  }
  if (isEdit && hasOutsideArea && !enclosed && !enclosing && !relation.isPartialFence) {
    return "Disjointed fences are not allowed when a fence with an 'outside area' definition exists. Ensure new/edited fences overlap.";
  }
  return undefined;
}
