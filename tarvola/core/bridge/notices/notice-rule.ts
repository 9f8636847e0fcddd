import type { ChannelArguments, ChannelKey, ChannelName } from '#common/channel/api';
import { hideCancel, noSnackBar, parsedError } from '../error-texts';

export interface Notice {
  success?: string;
  error?: string;
  /** Shown in place of an error. */
  info?: string;
  /** Collars to ask permission for, in place of any notice. */
  permissionRequest?: number[];
}

/** The text of the failure; nothing after a success. */
type Message = string | undefined;

/** One rule serves both outcomes of a call, and gets the call's arguments. */
export type NoticeRules = {
  [Key in ChannelKey]?: {
    [Channel in ChannelName<Key>]?: (message: Message, ...args: ChannelArguments<Key, Channel>) => Notice;
  };
};

export function notice(message: Message, success: string | undefined, failure: string): Notice {
  return { success, error: `${failure} ${parsedError(message) ?? ''}`.trimEnd() };
}

/** The rule of a channel whose texts do not depend on its arguments. */
export function texts(success: string | undefined, failure: string) {
  return (message: Message) => notice(message, success, failure);
}

/** Like `texts`, for a call that the user can cancel, which is no failure to tell of. */
export function cancellable(success: string | undefined, failure: string) {
  return (message: Message): Notice => ({
    success,
    error: hideCancel(message, notice(message, success, failure).error ?? failure),
  });
}

export const silent = (): Notice => ({ error: noSnackBar() });

/** Leaves the failures that hold one of the phrases to the caller. */
export function silentOn(phrases: string[], message: Message, otherwise: Notice): Notice {
  return phrases.some((phrase) => message?.includes(phrase)) ? silent() : otherwise;
}
