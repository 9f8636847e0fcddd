import type {
  NewNotificationAddressDto,
  NewNotificationRuleDto,
  NotificationAddressDto,
  NotificationRuleDto,
} from '#common/records/account/notification';
import { send } from './send';

const rules = '/web/rest/notifications/rules';

export const NotificationApi = {
  getDevicesRules: (collarIds: number[]) =>
    send<NotificationRuleDto[]>('post', `${rules}/get-by-devices`, { body: collarIds }),
  addAddress: (address: NewNotificationAddressDto) =>
    send<NotificationAddressDto>('post', '/web/rest/notifications/addresses', { body: address }),
  addRule: (rule: NewNotificationRuleDto) => send<NotificationRuleDto>('post', rules, { body: rule }),
  deleteRule: (ruleId: number) => send<NotificationRuleDto>('delete', `${rules}/${ruleId}`),
  deleteRules: (ruleIds: number[]) =>
    send<NotificationRuleDto[]>('post', `${rules}/delete-multiple`, { body: ruleIds }),
};
