/*
 * Converts circuit board type records to rows and back. Most values keep their names and are
 * copied through one shared list, while the possible device types are joined into one text and
 * split again on reading.
 */
import type { PcbTypeDto } from '#common/records/catalogue/device-type';
import { Column, Table } from '../../schema/decorators';
import { pick, present, rowOf } from '../row-fields';

const FIELDS = ['deviceClassIdentifier', 'deviceTypeIdentifier', 'major', 'minor', 'rfId', 'comment'] as const;

@Table('pcb_type_entity')
export class PcbTypeEntity {
  @Column('text') id!: string;
  @Column('integer') deviceClassIdentifier!: number;
  @Column('integer') deviceTypeIdentifier!: number;
  @Column('integer') major!: number;
  @Column('integer') minor!: number;
  @Column('text') rfId?: string;
  @Column('text') comment?: string;
  @Column('text') possibleDeviceTypeIds?: string;
  @Column('boolean') isDeleted?: boolean;

  static syncColumns() {
    return [...FIELDS, 'possibleDeviceTypeIds', 'isDeleted'];
  }

  static fromDto(dto: PcbTypeDto): PcbTypeEntity {
    // `isDeleted` becomes false whatever the record says. As it is also a sync column, a board
    // type that was marked as deleted is restored when it is downloaded again.
    return rowOf(PcbTypeEntity, {
      ...pick(dto, ['id', ...FIELDS]),
      possibleDeviceTypeIds: dto.possibleDeviceTypeIds?.join(),
      isDeleted: false,
    });
  }

  static fromDtos(dtos: readonly PcbTypeDto[]): PcbTypeEntity[] {
    return dtos.map(PcbTypeEntity.fromDto);
  }

  static fromId(id: string): PcbTypeEntity {
    return rowOf(PcbTypeEntity, { id });
  }

  static fromIds(ids: readonly string[]): PcbTypeEntity[] {
    return ids.map(PcbTypeEntity.fromId);
  }

  toDto(): PcbTypeDto {
    // The stored text 'a,b' becomes ['a', 'b'] again, and a missing text stays undefined.
    return present({
      ...pick(this, ['id', ...FIELDS, 'isDeleted']),
      possibleDeviceTypeIds: this.possibleDeviceTypeIds?.split(','),
    });
  }
}
