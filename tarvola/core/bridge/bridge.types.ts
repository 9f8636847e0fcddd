import type { Observable } from 'rxjs';
import type {
  ChannelArguments,
  ChannelKey,
  ChannelName,
  ChannelResult,
  DesktopBridge,
  EventRegistrations,
} from '#common/channel/api';

/** A shell's channels as the pages call them. A call is sent at once; its observable only reports the outcome. */
export type Bridge = {
  [Key in ChannelKey]: {
    [Channel in ChannelName<Key>]: (...args: ChannelArguments<Key, Channel>) => Observable<ChannelResult<Key, Channel>>;
  } & EventRegistrations<Key>;
};

declare global {
  /** Published by the desktop shell. Pages use `desktop`, through `RoadService`. */
  var _desktop: DesktopBridge | undefined;
  var desktop: Bridge | undefined;
  /**
   * Published by the phone shell, with the desktop's keys and channels; it need not offer every event. Its channels
   * may answer with a promise, an observable or a plain value until the entry has wrapped them in place.
   */
  var mobile: Bridge | undefined;
}
