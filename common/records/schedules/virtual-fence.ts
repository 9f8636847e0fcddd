import type { CoordinateDto } from '../geometry';

export interface VirtualFenceConstructionRuleDto {
  /** Marks which side of the fence is inside. */
  insidePoint: CoordinateDto;
  fencePoints: CoordinateDto[];
}
