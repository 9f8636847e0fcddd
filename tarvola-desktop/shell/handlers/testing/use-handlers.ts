import { beforeEach } from 'vitest';
import type { ChannelArguments, ChannelKey, ChannelName, ChannelResult } from '#common/channel/api';
import { RequestRouter } from '#desktop/platform/channel/request-router';
import { Platform } from '#desktop/platform/platform';
import { HandleService } from '../handle.service';

/** Registers all request handlers anew before each test. */
export function useHandlers(): void {
  beforeEach(() => {
    Platform.channel = new RequestRouter();
    HandleService.set();
  });
}

/** A request as a page would make it. */
export function call<Key extends ChannelKey, Channel extends ChannelName<Key>>(
  key: Key,
  channel: Channel,
  ...args: ChannelArguments<Key, Channel>
) {
  return Platform.channel.dispatch(`${key}.${channel}`, args) as Promise<ChannelResult<Key, Channel>>;
}
