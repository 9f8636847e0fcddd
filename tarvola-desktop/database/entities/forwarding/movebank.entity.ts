import type { MovebankAccountDto } from '#common/records/account/forwarding';
import { Lib } from '#desktop/support/lib';
import { SelectRowsQuery } from '../../queries/select-rows.query';
import { SelectShareQuery } from '../../queries/select/select-share.query';
import { Column, Table } from '../../schema/decorators';
import { present, rowOf } from '../row-fields';
import { MovebankDeviceEntity } from './movebank-device.entity';

/** A user's Movebank account. A user without one may still have a row, without a name. */
@Table('movebank_entity')
export class MovebankEntity {
  @Column('text') userEmail!: string;
  @Column('text') username?: string;

  static fromDto(dto?: MovebankAccountDto): MovebankEntity {
    return rowOf(MovebankEntity, { userEmail: Lib.userEmail, username: dto?.movebankUsername });
  }

  static own(): MovebankEntity {
    return MovebankEntity.fromDto();
  }

  static updateFromDto({ movebankUsername }: MovebankAccountDto) {
    return { username: movebankUsername ?? null };
  }

  /** Lists the collars that are forwarded and that the signed-in user manages. */
  async toDto(): Promise<MovebankAccountDto & Required<Pick<MovebankAccountDto, 'deviceList'>>> {
    const devices = await SelectRowsQuery.byKey(
      MovebankDeviceEntity,
      ['userEmail', this.userEmail],
      ['forwardData', true],
    );
    const managed = new Set(await SelectShareQuery.ownIds('collar', 'DATA_MANAGER', 'DEVICE_MANAGER', 'OWNER'));
    return present({
      movebankUsername: this.username,
      deviceList: devices.filter(({ id }) => managed.has(id)).map((device) => device.toDto()),
    });
  }
}
