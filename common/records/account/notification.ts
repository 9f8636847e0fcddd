import type { NotificationAddressType } from '../enumerations/item';

export interface NewNotificationAddressDto {
  type: NotificationAddressType;
  value: string;
  description?: string;
}

export interface NotificationAddressDto extends NewNotificationAddressDto {
  addressId: number;
}

/** The kinds of event that a rule can watch. The application always switches all of them on. */
export const NOTIFICATION_SWITCHES = [
  'activity',
  'gpsPosition',
  'gsmQuality',
  'mortality',
  'mortalityImplant',
  'proximity',
  'separation',
  'trapEvent',
  'vaginalImplant',
  'virtualFence',
  'command',
] as const;
export type NotificationSwitch = (typeof NOTIFICATION_SWITCHES)[number];

export interface NewNotificationRuleDto extends Partial<Record<NotificationSwitch, boolean>> {
  /** The number of a collar or of a trap. */
  collarId: number;
  notificationAddressId: number;
}

export interface NotificationRuleDto extends NewNotificationRuleDto {
  id: number;
  notificationAddressValue?: string;
  notificationAddressType?: NotificationAddressType;
}
