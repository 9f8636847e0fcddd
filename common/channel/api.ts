import type { tarvolaApi } from './schema';

type Signatures<Tables> = {
  [Key in keyof Tables]: { [Channel in keyof Tables[Key]]: NonNullable<Tables[Key][Channel]> };
};

/** The signature of every request channel, by key and channel, with its plain result. */
export type InvokeApi = Signatures<ReturnType<typeof tarvolaApi.It.invoke>>;

/** The signature of every event's listener, by key and event. */
export type EventApi = Signatures<ReturnType<typeof tarvolaApi.It.on>>;

type ArgumentsOf<Signature> = Signature extends (...args: infer Arguments) => unknown ? Arguments : never;
type ResultOf<Signature> = Signature extends (...args: never[]) => infer Result ? Result : never;

export type ChannelKey = keyof InvokeApi;
export type ChannelName<Key extends ChannelKey> = keyof InvokeApi[Key] & string;
export type ChannelArguments<Key extends ChannelKey, Channel extends ChannelName<Key>> = ArgumentsOf<
  InvokeApi[Key][Channel]
>;
export type ChannelResult<Key extends ChannelKey, Channel extends ChannelName<Key>> = ResultOf<InvokeApi[Key][Channel]>;

export type EventKey = keyof EventApi;
export type EventName<Key extends EventKey> = keyof EventApi[Key] & string;
export type EventArguments<Key extends EventKey, Event extends EventName<Key>> = ArgumentsOf<EventApi[Key][Event]>;

/** What serves one channel in the shell. */
export type ChannelHandler<Key extends ChannelKey, Channel extends ChannelName<Key>> = (
  ...args: ChannelArguments<Key, Channel>
) => ChannelResult<Key, Channel> | Promise<ChannelResult<Key, Channel>>;

/** What serves all channels of a key. A class with static operations of those names fits. */
export type ChannelHandlers<Key extends ChannelKey> = { [Channel in ChannelName<Key>]: ChannelHandler<Key, Channel> };

/** Sends an event to the pages. */
export type EventSender = <Key extends EventKey, Event extends EventName<Key>>(
  key: Key,
  event: Event,
  ...args: EventArguments<Key, Event>
) => void;

/** The members of a key that register a listener; none for a key without events. */
export type EventRegistrations<Key extends ChannelKey> = Key extends EventKey
  ? { [Event in EventName<Key>]: (listener: EventApi[Key][Event]) => void }
  : unknown;

/** The object that the bridge script publishes as `_desktop`. */
export type DesktopBridge = {
  [Key in ChannelKey]: {
    [Channel in ChannelName<Key>]: (...args: ChannelArguments<Key, Channel>) => Promise<ChannelResult<Key, Channel>>;
  } & EventRegistrations<Key>;
};
