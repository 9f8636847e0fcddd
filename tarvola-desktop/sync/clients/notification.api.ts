/*
 * Stores notification addresses and rules, and reads or deletes the rules of devices. Adding a
 * rule and deleting several at once each pass a search for what an earlier attempt has done. Both
 * searches read the cloud's rules through getDevicesRules.
 */
import type {
  NewNotificationAddressDto,
  NewNotificationRuleDto,
  NotificationAddressDto,
  NotificationRuleDto,
} from '#common/records/account/notification';
import { NotificationRuleEntity } from '#desktop/database/entities/forwarding/notification-rule.entity';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { sendDeletion, sendForList, sendForMade } from '../rest/send';

const rules = '/web/rest/notifications/rules';

const getDevicesRules = (collarIds: number[]) =>
  sendForList<NotificationRuleDto>('post', `${rules}/get-by-devices`, { body: collarIds, isRead: true });

/** A device has one rule for an address. */
async function findRule({ collarId, notificationAddressId }: NewNotificationRuleDto) {
  const ofDevice = await getDevicesRules([collarId]);
  // The device may have rules for other addresses, so the address decides which one is meant.
  return ofDevice.find((rule) => rule.notificationAddressId === notificationAddressId);
}

/** The local rules, when an earlier attempt has deleted all of them in the cloud. */
async function findDeleted(ruleIds: number[]): Promise<NotificationRuleDto[] | undefined> {
  // The local copies tell which collars to ask about and also become the result. They must
  // therefore stay in the database until deleteRules has finished.
  const deleted = await SelectQuery.dto.byId(NotificationRuleEntity, ruleIds);
  // Each collar is asked for once: rules on the collars 10, 10 and 11 lead to a request for [10,
  // 11].
  const left = await getDevicesRules([...new Set(deleted.map(({ collarId }) => collarId))]);
  // One rule that is left is enough for the deletion to count as not done.
  return left.some(({ id }) => ruleIds.includes(id)) ? undefined : deleted;
}

export const NotificationApi = {
  getDevicesRules,
  // The cloud stores an address once for each user, however often it arrives.
  addAddress: (address: NewNotificationAddressDto) =>
    sendForMade<NotificationAddressDto>('/web/rest/notifications/addresses', { body: address }),
  addRule: (rule: NewNotificationRuleDto) =>
    sendForMade<NotificationRuleDto>(rules, { body: rule, findMade: () => findRule(rule) }),
  deleteRule: (ruleId: number) => sendDeletion(`${rules}/${ruleId}`),
  deleteRules: (ruleIds: number[]) =>
    sendForList<NotificationRuleDto>('post', `${rules}/delete-multiple`, {
      body: ruleIds,
      findMade: () => findDeleted(ruleIds),
    }),
};
