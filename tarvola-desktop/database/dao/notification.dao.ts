/*
 * Keeps notification addresses and rules in the local database and hands rules back by device. Ids
 * are checked before a query runs, so a malformed call fails without touching a table. Adding
 * returns the record it was given, while deleting returns what was stored.
 */
import type { NotificationAddressDto, NotificationRuleDto } from '#common/records/account/notification';
import { Check } from '../checks/check';
import { NotificationAddressEntity } from '../entities/forwarding/notification-address.entity';
import { NotificationRuleEntity } from '../entities/forwarding/notification-rule.entity';
import { DeleteQuery } from '../queries/delete.query';
import { InsertQuery } from '../queries/insert.query';
import { SelectQuery } from '../queries/select.query';

/** The local copy of notification addresses and rules. The cloud has decided who may change them. */
export class NotificationDao {
  static async addAddress(address: NotificationAddressDto): Promise<NotificationAddressDto> {
    // The optional chaining lets a missing address reach the check as an undefined id, instead of
    // failing on the property access.
    Check.id(address?.addressId);
    await InsertQuery.do(NotificationAddressEntity.fromDto(address));
    return address;
  }

  static async addRule(rule: NotificationRuleDto): Promise<NotificationRuleDto> {
    Check.ids([rule.id, rule.notificationAddressId, rule.collarId]);
    await InsertQuery.do(NotificationRuleEntity.fromDto(rule));
    return rule;
  }

  static async deleteRule(id: number): Promise<NotificationRuleDto | undefined> {
    Check.id(id);
    // An empty list gives undefined here, so an id without a rule is no error.
    return (await NotificationDao.deleteRules([id])).at(0);
  }

  static async deleteRules(ids: readonly number[]): Promise<NotificationRuleDto[]> {
    Check.ids(ids);
    // Read before the delete, because afterwards there would be nothing left to return.
    const rules = await SelectQuery.dto.byId(NotificationRuleEntity, ids);
    await DeleteQuery.byId(NotificationRuleEntity, ids);
    return rules;
  }

  static async getDevicesRules(deviceIds: readonly number[]): Promise<NotificationRuleDto[]> {
    Check.ids(deviceIds);
    return SelectQuery.dto.notificationRulesByDeviceIds(deviceIds);
  }
}
