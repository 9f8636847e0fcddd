import { defer } from 'rxjs';
import { onTestFinished } from 'vitest';
import type { ChannelArguments, ChannelHandlers, ChannelKey, ChannelName, EventSender } from '#common/channel/api';
import { tarvolaApi } from '#common/channel/schema';
import { desktopInterceptor } from '#web/core/bridge/desktop-interceptor';
import { memberOf } from '#web/shared/objects/member-of';

export type FakeHandlers = { [Key in ChannelKey]?: Partial<ChannelHandlers<Key>> };

type Listener = (...args: unknown[]) => void;

/** A shell below the real bridge wrapper. It has every channel; one that no handler serves fails. */
export class FakeShell {
  /** Every request so far, as `['item.get', 'collar', 12]`. */
  readonly calls: [name: string, ...args: unknown[]][] = [];
  /** Every notice that the wrapper gave, as `['success', 'Deleted collar 12 successfully.']`. */
  readonly notices: [kind: string, content: unknown][] = [];
  private readonly handlers: FakeHandlers[] = [];
  private readonly listeners = new Map<string, Listener[]>();

  /** Adds handlers; the newest for a channel holds. */
  serve(handlers: FakeHandlers): void {
    this.handlers.unshift(handlers);
  }

  /** The arguments of each request to one channel. */
  callsTo<Key extends ChannelKey, Channel extends ChannelName<Key>>(key: Key, channel: Channel) {
    const calls = this.calls.filter(([name]) => name === `${key}.${channel}`);
    return calls.map(([, ...args]) => args as ChannelArguments<Key, Channel>);
  }

  readonly emit: EventSender = (key, event, ...args) => {
    for (const listener of this.listeners.get(`${key}.${event}`) ?? []) listener(...args);
  };

  /** The object that a shell publishes; `deliver` gives an answer the shell's own form. */
  rawBridge(deliver: (name: string, answer: Promise<unknown>) => unknown): object {
    const member = (key: string, channel: string) => {
      const name = `${key}.${channel}`;
      return channel.startsWith('on')
        ? (listener: Listener) => void this.listeners.set(name, [...(this.listeners.get(name) ?? []), listener])
        : (...args: unknown[]) => deliver(name, this.answer(key, channel, args));
    };
    return Object.fromEntries(
      Object.entries(tarvolaApi.It.schema()).map(([key, table]) => [
        key,
        Object.fromEntries(Object.keys(table).map((channel) => [channel, member(key, channel)])),
      ]),
    );
  }

  private async answer(key: string, channel: string, args: unknown[]): Promise<unknown> {
    this.calls.push([`${key}.${channel}`, ...args]);
    const handler = this.handlers.map((table) => memberOf(memberOf(table, key), channel)).find(Boolean);
    if (typeof handler !== 'function') throw new Error(`No handler registered for '${key}.${channel}'`);
    return handler(...args);
  }
}

/** Puts the current test inside a desktop shell. As there, a failure arrives with the request channel's prefix. */
export function fakeDesktopBridge(handlers: FakeHandlers = {}): FakeShell {
  return install('_desktop', handlers, (name, answer) =>
    answer.catch((failure: unknown) => {
      throw new Error(`Error invoking remote method '${name}': ${String(failure)}`);
    }),
  );
}

/** Puts the current test inside a phone shell, whose channels answer with observables. */
export function fakePhoneBridge(handlers: FakeHandlers = {}): FakeShell {
  return install('mobile', handlers, (_name, answer) => defer(() => answer));
}

function install(
  globalName: string,
  handlers: FakeHandlers,
  deliver: Parameters<FakeShell['rawBridge']>[0],
): FakeShell {
  const shell = new FakeShell();
  shell.serve(handlers);
  Reflect.set(globalThis, globalName, shell.rawBridge(deliver));
  desktopInterceptor.init();

  const kinds = ['success', 'error', 'info', 'permissionRequest', 'onlineOnly'];
  const record = (kind: string) => (content: unknown) => shell.notices.push([kind, content]);
  desktopInterceptor.setHandles(Object.fromEntries(kinds.map((kind) => [kind, record(kind)])));

  onTestFinished(() => {
    for (const name of [globalName, 'desktop']) Reflect.deleteProperty(globalThis, name);
    desktopInterceptor.setHandles({});
  });
  return shell;
}
