/*
 * Maps a subsystem between its dto and its row, adding a list of parameter ids to the identity
 * columns of the base class.
 */
import type { SubsystemDto } from '#common/records/catalogue/parameter';
import { Column, Table } from '../../schema/decorators';
import { AbstractBaseIdEntity } from '../catalogue/abstract-base-id.entity';
import { present, rowOf } from '../row-fields';

@Table('subsystem_entity')
export class SubsystemEntity extends AbstractBaseIdEntity {
  @Column('text') parameterIds?: string;

  static syncColumns() {
    return [...SubsystemEntity.baseIdSyncColumns(), 'parameterIds'];
  }

  static fromDto(dto: SubsystemDto): SubsystemEntity {
    // A join without an argument puts commas between the ids, and the split in toDto relies on
    // them: p1 and p2 are stored as p1,p2. A missing list stays undefined.
    return rowOf(SubsystemEntity, { ...SubsystemEntity.baseIdColumnsOf(dto), parameterIds: dto.parameterIds?.join() });
  }

  static fromDtos(dtos: readonly SubsystemDto[]): SubsystemEntity[] {
    return dtos.map(SubsystemEntity.fromDto);
  }

  static fromId(id: string): SubsystemEntity {
    return rowOf(SubsystemEntity, { id });
  }

  static fromIds(ids: readonly string[]): SubsystemEntity[] {
    return ids.map(SubsystemEntity.fromId);
  }

  toDto(): SubsystemDto {
    return present({ ...this.baseIdToDto(), parameterIds: this.parameterIds?.split(',') });
  }
}
