import { NOTIFICATION_SWITCHES, type NotificationRuleDto } from '#common/records/account/notification';
import { BelongsTo, Column, Table } from '../../schema/decorators';
import { present, rowOf } from '../row-fields';
import { NotificationAddressEntity } from './notification-address.entity';

const ALL_SWITCHED_ON = Object.fromEntries(NOTIFICATION_SWITCHES.map((name) => [name, true]));

/** Ties a device to an address. The switches for single kinds of event are not stored: every rule watches all. */
@Table('notification_rule_entity')
export class NotificationRuleEntity {
  @Column('integer') id!: number;
  /** The number of a collar or of a trap. */
  @Column('integer') deviceId!: number;
  @Column('integer') addressId!: number;
  @BelongsTo(() => NotificationAddressEntity, 'addressId') address?: NotificationAddressEntity;

  static syncColumns() {
    return ['deviceId', 'addressId'];
  }

  static joinColumns() {
    return ['address'];
  }

  static fromDto({ id, collarId, notificationAddressId }: NotificationRuleDto): NotificationRuleEntity {
    return rowOf(NotificationRuleEntity, { id, deviceId: collarId, addressId: notificationAddressId });
  }

  static fromDtos(dtos: readonly NotificationRuleDto[]): NotificationRuleEntity[] {
    return dtos.map(NotificationRuleEntity.fromDto);
  }

  toDto(): NotificationRuleDto {
    return present({
      id: this.id,
      collarId: this.deviceId,
      notificationAddressId: this.addressId,
      notificationAddressValue: this.address?.value,
      notificationAddressType: this.address?.type,
      ...ALL_SWITCHED_ON,
    });
  }
}
