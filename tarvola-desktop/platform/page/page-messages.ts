import type { Messages } from '../interfaces/channel';

declare const _windowMessages: Messages;

/** For the page of a window made with the option `pageMessages`: the other end of that window's `messages`. */
export const pageMessages = _windowMessages;
