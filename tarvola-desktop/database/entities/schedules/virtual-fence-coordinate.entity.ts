import type { CoordinateDto } from '#common/records/geometry';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { Column, Table } from '../../schema/decorators';
import { pick, present, rowOf } from '../row-fields';

const FIELDS = ['latitude', 'longitude'] as const;

/** Either the inside point of a fence or one of its corners. */
@Table('virtual_fence_coordinate_entity')
export class VirtualFenceCoordinateEntity {
  @Column('integer', { generated: true }) id!: number;
  @Column('real') latitude!: number;
  @Column('real') longitude!: number;
  @Column('text') insideRuleId?: string;
  @Column('text') fenceRuleId?: string;

  /** The inside point, then the corners. A record that lacks either is stored with the points that it has. */
  static fromRuleDto(
    { insidePoint, fencePoints }: Partial<VirtualFenceConstructionRuleDto>,
    ruleId: string,
  ): VirtualFenceCoordinateEntity[] {
    const inside = insidePoint ? [{ ...pick(insidePoint, FIELDS), insideRuleId: ruleId }] : [];
    const corners = (fencePoints ?? []).map((point) => ({ ...pick(point, FIELDS), fenceRuleId: ruleId }));
    return [...inside, ...corners].map((columns) => rowOf(VirtualFenceCoordinateEntity, columns));
  }

  toDto(): CoordinateDto {
    return present(pick(this, FIELDS));
  }
}
