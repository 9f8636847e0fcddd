import { memberOf } from '#web/shared/objects/member-of';
import { accountNotices } from './account-notices';
import { appNotices } from './app-notices';
import { deviceNotices } from './device-notices';
import { itemNotices } from './item-notices';
import { motionNotices } from './motion-notices';
import type { Notice, NoticeRules } from './notice-rule';

/** A channel without a rule succeeds quietly and shows its failures as the shell worded them. */
export const customMessages: NoticeRules = {
  ...accountNotices,
  ...appNotices,
  ...deviceNotices,
  ...itemNotices,
  ...motionNotices,
};

export function noticeFor(key: string, channel: string, message: string | undefined, args: unknown[]): Notice {
  const rule = memberOf(memberOf(customMessages, key), channel);
  return typeof rule === 'function' ? rule(message, ...args) : {};
}
