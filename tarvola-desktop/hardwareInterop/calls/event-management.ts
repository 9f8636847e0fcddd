import type { DriverEvent, Topic } from '../contract/driver-result';
import { type Conversion, JSONConvert } from './json-convert';

export type Unsubscribe = () => void;

interface Subscription {
  callID: number;
  deliver(message: unknown): void;
}

/** Routes the module's events by topic and call. */
export class EventManagement {
  private static readonly topics = new Map<Topic, Map<number, Subscription>>();
  private static nextId = 1;

  static subscribeEvent<Message>(
    topic: Topic,
    callID: number,
    convert: Conversion<Message>,
    handler: (message: Message) => void,
  ): Unsubscribe {
    const id = EventManagement.nextId++;
    const subscriptions = EventManagement.topics.get(topic) ?? new Map<number, Subscription>();
    EventManagement.topics.set(topic, subscriptions);
    subscriptions.set(id, { callID, deliver: (message) => handler(convert(message)) });
    return () => void subscriptions.delete(id);
  }

  static subscribeEventDefault<Message>(
    topic: Topic,
    callID: number,
    handler: (message: Message) => void,
  ): Unsubscribe {
    return EventManagement.subscribeEvent(topic, callID, JSONConvert.identity<Message>, handler);
  }

  /** An event that names no call reaches every subscriber of its topic. */
  static notify(event: DriverEvent | string): void {
    const { topic, callID, message } = JSONConvert.identity<DriverEvent>(event);
    const subscriptions = [...(EventManagement.topics.get(topic)?.values() ?? [])];
    for (const subscription of subscriptions) {
      if (!callID || subscription.callID === callID) subscription.deliver(message);
    }
  }
}
