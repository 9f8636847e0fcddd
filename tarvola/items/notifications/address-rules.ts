import type { NotificationRuleDto } from '#common/records/account/notification';
import { CustomValidators } from '#web/shared/forms/custom-validators';

export const NOTIFICATION_EMAIL_LIMIT = 20;
export const NOTIFICATION_PHONE_LIMIT = 10;

export const addressValidator = CustomValidators.address;

/** Whether a device with these rules has no room for another address of the type. */
export function hasReachedLimit(rules: readonly NotificationRuleDto[], type: 'EMAIL' | 'SMS'): boolean {
  const used = rules.filter((rule) => rule.notificationAddressType === type).length;
  return used >= (type === 'EMAIL' ? NOTIFICATION_EMAIL_LIMIT : NOTIFICATION_PHONE_LIMIT);
}
