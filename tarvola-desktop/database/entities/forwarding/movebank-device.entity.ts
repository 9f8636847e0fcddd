import type { MovebankDeviceDto } from '#common/records/account/forwarding';
import { ConvertUtil } from '#desktop/support/convert.util';
import { Lib } from '#desktop/support/lib';
import { Column, Table } from '../../schema/decorators';
import { pick, present, rowOf } from '../row-fields';

const FIELDS = ['highestUploadId', 'forwardData', 'uploadedDataCount'] as const;

/** The forwarding of one collar to one user's Movebank account. */
@Table('movebank_device_entity')
export class MovebankDeviceEntity {
  @Column('text') composite!: string;
  @Column('text') userEmail!: string;
  /** The collar. */
  @Column('integer') id!: number;
  @Column('integer') creationTimestamp?: number;
  @Column('integer') highestUploadId?: number;
  @Column('boolean') forwardData?: boolean;
  @Column('integer') uploadedDataCount?: number;

  /** Switching the forwarding keeps the counters. */
  static syncColumns() {
    return ['forwardData'];
  }

  static fromDto(dto: MovebankDeviceDto): MovebankDeviceEntity {
    return rowOf(MovebankDeviceEntity, {
      composite: `${dto.idDevice}${Lib.userEmail}`,
      userEmail: Lib.userEmail,
      id: dto.idDevice,
      creationTimestamp: ConvertUtil.stringToTime(dto.creationTimestamp),
      ...pick(dto, FIELDS),
    });
  }

  static fromDtos(dtos: readonly MovebankDeviceDto[]): MovebankDeviceEntity[] {
    return dtos.map(MovebankDeviceEntity.fromDto);
  }

  static fromId(idDevice: number, forwardData: boolean): MovebankDeviceEntity {
    return MovebankDeviceEntity.fromDto({ idDevice, forwardData });
  }

  static fromIds(ids: readonly number[], forwardData: boolean): MovebankDeviceEntity[] {
    return ids.map((id) => MovebankDeviceEntity.fromId(id, forwardData));
  }

  toDto(): MovebankDeviceDto {
    return present({
      idDevice: this.id,
      creationTimestamp: ConvertUtil.timeToString(this.creationTimestamp),
      ...pick(this, FIELDS),
    });
  }
}
