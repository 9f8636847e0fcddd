import type { ChannelHandler, ChannelHandlers, ChannelKey, ChannelName } from '#common/channel/api';
import { keyChannel } from '#common/channel/define-schema';
import { sharedApi } from '#common/channel/schema';
import { ErrorEnum } from '#common/error.enum';
import { SyncDao } from '#desktop/database/dao/sync.dao';
import { ConnectionService } from '#desktop/hardware/connections/connection.service';
import { TerminalConnectionService } from '#desktop/hardware/connections/terminal-connection.service';
import { DeadReckoningDao } from '#desktop/motion/dead-reckoning/dead-reckoning.dao';
import { MotionDao } from '#desktop/motion/store/motion.dao';
import type { Handler } from '#desktop/platform/interfaces/channel';
import { Platform } from '#desktop/platform/platform';
import { CatchUtil } from '#desktop/support/catch.util';
import { isFailedRenewal, isGatewayAnswer } from '#desktop/support/failures/online-test';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { DatabaseSwitch } from '../data/database-switch';
import { argumentCheck } from './arguments/check-arguments';

/** A class that serves these channels of some key. */
type Serving<Channel extends string> = {
  [Key in ChannelKey]: [Channel] extends [ChannelName<Key>] ? Pick<ChannelHandlers<Key>, Channel> : never;
}[ChannelKey];

/** How SQLite and PostgreSQL say that a record lacks a value or refers to something unknown. Their words go to the log only. */
const REFUSED_VALUE =
  /^(FOREIGN KEY|NOT NULL|CHECK) constraint failed|violates (foreign key|not-null|check) constraint/;

function isFailureResult(result: unknown): result is { success: false; error?: unknown } {
  return typeof result === 'object' && result !== null && 'success' in result && result.success === false;
}

/** Registers request handlers. One whose arguments or result differ from its channel's declaration does not compile. */
export class HandleHelp {
  static do<Key extends ChannelKey, Channel extends ChannelName<Key>>(
    key: Key,
    channel: Channel,
    handle: NoInfer<ChannelHandler<Key, Channel>>,
  ): void {
    HandleHelp._do(key, channel, handle);
  }

  /** The administration tool's name for `do`. */
  static readonly doAdmin = HandleHelp.do;

  /** Serves a channel with the target's operation of the same name. The key defaults to `directKey(target)`. */
  static direct<Key extends ChannelKey, Channel extends ChannelName<Key>>(
    channel: Channel,
    target: NoInfer<Pick<ChannelHandlers<Key>, Channel>>,
    key: Key,
  ): void;
  static direct<Channel extends string>(channel: Channel, target: NoInfer<Serving<Channel>>): void;
  static direct(channel: string, target: object, key?: string): void {
    HandleHelp.forward(key ?? HandleHelp.directKey(target), channel, target);
  }

  /** Serves each channel from the first target that has an operation of its name, and skips those that none has. */
  static directFirst<Key extends ChannelKey>(
    key: Key,
    channels: ChannelName<Key>[],
    targets: NoInfer<Partial<ChannelHandlers<Key>>>[],
  ): void {
    for (const channel of channels) {
      const target = targets.find((candidate) => HandleHelp.isChannel(channel, candidate));
      if (target) HandleHelp.forward(key, channel, target);
    }
  }

  /** Registers the channels that the administration tool has too. */
  static handleShared(): void {
    const { connection, connectionCall, terminalConnection } = sharedApi.Invoke;
    connection().forEach((channel) => HandleHelp.direct(channel, ConnectionService, 'connection'));
    connectionCall().forEach((channel) => HandleHelp.direct(channel, ConnectionService, 'connectionCall'));
    terminalConnection().forEach((channel) =>
      HandleHelp.direct(channel, TerminalConnectionService, 'terminalConnection'),
    );
    sharedApi.Invoke.motion().forEach((channel) => HandleHelp.direct(channel, MotionDao, 'motion'));
    sharedApi.Invoke.deadReckoning().forEach((channel) =>
      HandleHelp.direct(channel, DeadReckoningDao, 'deadReckoning'),
    );
    sharedApi.Invoke.item().forEach((channel) => HandleHelp.direct(channel, SyncDao, 'item'));
  }

  static directKey(target: object): string {
    const name = String(Reflect.get(target, 'name'));
    return name.replace(/^./, (first) => first.toLowerCase()).replace(/(Service)?(Dao)?$/, '');
  }

  static isChannel(channel: string, target: object): boolean {
    return typeof Reflect.get(target, channel) === 'function';
  }

  /**
   * Runs a cloud call that has no offline form, and fails with `lost` when the cloud does not answer. An answer counts, even
   * if another request went offline meanwhile.
   */
  static async onlineOnly<Result>(apiCall: () => Promise<Result>, lost?: string): Promise<Result> {
    if (Lib.offline) throw ErrorEnum.NEED_TO_BE_ONLINE;
    return Promise.try(apiCall).catch((failure: unknown) => {
      if (lost && isGatewayAnswer(failure)) throw lost;
      CatchUtil.offline()(failure);
      throw (!isFailedRenewal(failure) && lost) || ErrorEnum.NEED_TO_BE_ONLINE;
    });
  }

  /** The handler that passes its arguments to a cloud call under the online-only rule. */
  static toOnlineOnly<Args extends unknown[], Result>(apiCall: (...args: Args) => Promise<Result>) {
    return (...args: Args) => HandleHelp.onlineOnly(() => apiCall(...args));
  }

  /** Serves the channels with the cloud client's operations of the same names, under the online-only rule. */
  static cloudOnly<Key extends ChannelKey, Channel extends ChannelName<Key>>(
    key: Key,
    channels: Channel[],
    client: NoInfer<Pick<ChannelHandlers<Key>, Channel>>,
  ): void {
    for (const channel of channels) {
      HandleHelp._do(
        key,
        channel,
        HandleHelp.toOnlineOnly(async (...args) => Reflect.apply(client[channel], client, args)),
      );
    }
  }

  private static forward(key: string, channel: string, target: object): void {
    HandleHelp._do(key, channel, (...args) => Reflect.apply(Reflect.get(target, channel), target, args));
  }

  private static _do(key: string, channel: string, handle: Handler): void {
    const name = keyChannel(key, channel);
    const checked = argumentCheck(name);
    Platform.channel.handle(name, async (...args) => {
      const start = Date.now();
      try {
        DatabaseSwitch.checkChannel(name);
        const result: unknown = await Reflect.apply(handle, undefined, checked(args));
        if (isFailureResult(result)) throw result.error;
        return result;
      } catch (failure) {
        if (args.length === 0 || !REFUSED_VALUE.test(CatchUtil.errorMessage(failure)))
          return CatchUtil.throwIpc(name)(failure);
        LogUtil.throwIpc(failure, name);
        throw ErrorEnum.INVALID_INPUT;
      } finally {
        LogUtil.invoke(name, start, args);
      }
    });
  }
}
