import { firstValueFrom, from, isObservable, noop } from 'rxjs';
import { memberOf } from '#web/shared/objects/member-of';
import { failureText } from '../requests/failure-message';
import type {} from './bridge.types';
import { noSnackBar } from './error-texts';
import { noticeFor } from './notices/custom-messages';

export interface NoticeHandles {
  success?: (text: string) => void;
  error?: (text: string) => void;
  info?: (text: string) => void;
  permissionRequest?: (collarIds: number[]) => void;
  /** Gets what failed, without the reason, when the reason is that the shell is offline. */
  onlineOnly?: (text?: string) => void;
}

type RawChannel = (...args: unknown[]) => unknown;

/** Stands between the pages and a shell's bridge: unwraps the answers and gives each call at most one notice. */
export class desktopInterceptor {
  private static handles: NoticeHandles = {};
  private static readonly wrappedPhoneBridges = new WeakSet<object>();

  /** Publishes the desktop shell's bridge as `desktop`, or else wraps the phone shell's in place, once. */
  static init(): void {
    const { _desktop: shell, mobile: phone } = globalThis;
    if (shell) {
      const groups = Object.entries(shell).map(([key, group]) => [key, this.wrapGroup(key, group)]);
      globalThis.desktop = Object.fromEntries(groups);
    } else if (phone && !this.wrappedPhoneBridges.has(phone)) {
      this.wrappedPhoneBridges.add(phone);
      for (const [key, group] of Object.entries(phone)) Object.assign(group, this.wrapGroup(key, group));
    }
  }

  /** Until this has run, calls work but show nothing. */
  static setHandles(handles: NoticeHandles): void {
    this.handles = handles;
  }

  static interceptor(key: string, channel: string, raw: RawChannel) {
    return async (...args: unknown[]): Promise<unknown> => {
      try {
        const pending = raw(...args);
        const answer = await (isObservable(pending) ? firstValueFrom(pending, { defaultValue: undefined }) : pending);
        if (memberOf(answer, 'success') === false) throw memberOf(answer, 'error');
        const { success } = noticeFor(key, channel, undefined, args);
        if (success) this.handles.success?.(success);
        return answer;
      } catch (failure) {
        if (failure != null) this.handleError(key, channel, failure, args);
        throw failure;
      }
    };
  }

  static handleError(key: string, channel: string, failure: unknown, args: unknown[]): void {
    const message = failureText(failure);
    const { permissionRequest, info, error } = noticeFor(key, channel, message, args);
    if (permissionRequest) return this.handles.permissionRequest?.(permissionRequest);
    if (info) return this.handles.info?.(info);
    if (error === noSnackBar()) return;
    if (message.includes('need to be online') && this.handles.onlineOnly) {
      return this.handles.onlineOnly(error?.split('Error:')[0].trim());
    }
    this.handles.error?.(error || message);
  }

  private static wrapGroup(key: string, group: object): Record<string, RawChannel> {
    const functions = Object.entries(group).filter(([, member]) => typeof member === 'function');
    const channels = functions.map(([channel, raw]) => {
      const call = this.interceptor(key, channel, raw.bind(group));
      return [channel, channel.startsWith('on') ? call : (...args: unknown[]) => observe(call(...args))];
    });
    return Object.fromEntries(channels);
  }
}

function observe(outcome: Promise<unknown>) {
  // The user has had the notice, so a call that nobody subscribes to is no unhandled rejection.
  outcome.catch(noop);
  return from(outcome);
}
