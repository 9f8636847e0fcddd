import type {
  NewNotificationAddressDto,
  NewNotificationRuleDto,
  NotificationAddressDto,
  NotificationRuleDto,
} from '#common/records/account/notification';
import { send } from './send';

const rules = '/web/rest/notifications/rules';

const getDevicesRules = (collarIds: number[]) =>
  send<NotificationRuleDto[]>('post', `${rules}/get-by-devices`, { body: collarIds, isRead: true });

/** A device has one rule for an address. */
async function findRule({ collarId, notificationAddressId }: NewNotificationRuleDto) {
  const ofDevice = await getDevicesRules([collarId]);
  return ofDevice.find((rule) => rule.notificationAddressId === notificationAddressId);
}

export const NotificationApi = {
  getDevicesRules,
  // The cloud stores an address once for each user, however often it arrives.
  addAddress: (address: NewNotificationAddressDto) =>
    send<NotificationAddressDto>('post', '/web/rest/notifications/addresses', { body: address }),
  addRule: (rule: NewNotificationRuleDto) =>
    send<NotificationRuleDto>('post', rules, { body: rule, findMade: () => findRule(rule) }),
  deleteRule: (ruleId: number) => send<NotificationRuleDto>('delete', `${rules}/${ruleId}`),
  deleteRules: (ruleIds: number[]) =>
    send<NotificationRuleDto[]>('post', `${rules}/delete-multiple`, { body: ruleIds }),
};
