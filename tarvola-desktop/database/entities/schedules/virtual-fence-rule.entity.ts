/*
 * Stores a collar's virtual fences and rebuilds their records. A fence row holds just its id and
 * its collar; the geometry lies in coordinate rows, which point to the fence through one column
 * for the inside point and another for the corners.
 */
import type { CoordinateDto } from '#common/records/geometry';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { SelectRowsQuery } from '../../queries/select-rows.query';
import { Column, Table } from '../../schema/decorators';
import { present, rowOf } from '../row-fields';
import { inInsertOrder, inRankOrder, rankedId } from './rank';
import { VirtualFenceCoordinateEntity } from './virtual-fence-coordinate.entity';

@Table('virtual_fence_rule_entity')
export class VirtualFenceRuleEntity {
  @Column('text') id!: string;
  @Column('integer') collarId!: number;

  static fromDto(rank: number, collarId: number): VirtualFenceRuleEntity {
    // The second fence of collar 7 has rank 1 and gets the id "7_1".
    return rowOf(VirtualFenceRuleEntity, { id: rankedId(collarId, rank), collarId });
  }

  static fromDtos(dtos: readonly VirtualFenceConstructionRuleDto[], collarId: number): VirtualFenceRuleEntity[] {
    // Only the position of each record counts here; its points need
    // VirtualFenceCoordinateEntity.fromRuleDto with the same ranked id.
    return dtos.map((_dto, rank) => VirtualFenceRuleEntity.fromDto(rank, collarId));
  }

  static fromId(id: string): VirtualFenceRuleEntity {
    return rowOf(VirtualFenceRuleEntity, { id });
  }

  /** A collar's fences in the order in which they were written. */
  static async dtosOfCollar(collarId: number): Promise<VirtualFenceConstructionRuleDto[]> {
    const rules = await SelectRowsQuery.byKey(VirtualFenceRuleEntity, ['collarId', collarId]);
    return Promise.all(inRankOrder(rules).map((rule) => rule.toDto()));
  }

  /** Reads the points that are not given. */
  async toDto(insidePoint?: CoordinateDto, fencePoints?: CoordinateDto[]): Promise<VirtualFenceConstructionRuleDto> {
    // Without a stored inside point the first element is undefined, and present drops the field.
    return present({
      insidePoint: insidePoint ?? (await this.readPoints('insideRuleId'))[0],
      fencePoints: fencePoints ?? (await this.readPoints('fenceRuleId')),
    });
  }

  private async readPoints(column: 'insideRuleId' | 'fenceRuleId'): Promise<CoordinateDto[]> {
    const points = await SelectRowsQuery.byKey(VirtualFenceCoordinateEntity, [column, this.id]);
    // The order of the corners gives the fence its shape, so they must come back as they were
    // inserted.
    return inInsertOrder(points).map((point) => point.toDto());
  }
}
