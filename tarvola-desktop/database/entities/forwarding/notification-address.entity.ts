import type { NotificationAddressDto, NotificationRuleDto } from '#common/records/account/notification';
import type { NotificationAddressType } from '#common/records/enumerations/item';
import { ConvertUtil } from '#desktop/support/convert.util';
import { Column, Table } from '../../schema/decorators';
import { pick, present, rowOf } from '../row-fields';

const FIELDS = ['description', 'value', 'type'] as const;

@Table('notification_address_entity')
export class NotificationAddressEntity {
  @Column('integer') id!: number;
  @Column('text') description?: string;
  @Column('text') value!: string;
  @Column('text') type!: NotificationAddressType;

  static syncColumns() {
    return [...FIELDS];
  }

  static fromDto(dto: NotificationAddressDto): NotificationAddressEntity {
    return rowOf(NotificationAddressEntity, { id: dto.addressId, ...pick(dto, FIELDS) });
  }

  static fromDtos(dtos: readonly NotificationAddressDto[]): NotificationAddressEntity[] {
    return dtos.map(NotificationAddressEntity.fromDto);
  }

  static fromRuleDto(rule: NotificationRuleDto): NotificationAddressEntity {
    return rowOf(NotificationAddressEntity, {
      id: rule.notificationAddressId,
      value: rule.notificationAddressValue,
      type: rule.notificationAddressType,
    });
  }

  /** One row for each address, from the first rule that names it. */
  static fromRuleDtos(rules: readonly NotificationRuleDto[]): NotificationAddressEntity[] {
    return ConvertUtil.toUniqueByKey(rules, 'notificationAddressId').map(NotificationAddressEntity.fromRuleDto);
  }

  static fromId(id: number): NotificationAddressEntity {
    return rowOf(NotificationAddressEntity, { id });
  }

  toDto(): NotificationAddressDto {
    return present({ addressId: this.id, ...pick(this, FIELDS) });
  }
}
