import type { EventArguments, EventName } from '#common/channel/api';
import { ErrorEnum } from '#common/error.enum';
import type { DeviceConnection } from '#common/records/devices/connection';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { ConvertHardware } from '../../conversion/convert.hardware';
import type { DeviceIdentity } from '../../device-identity';
import { DeviceOrder } from '../../device-order';
import { isSameReference } from '../../live-records';
import { OpenCalls } from '../open-calls';

/** How a call fails whose link has broken off, or was given up, before the device could answer. */
const unanswered: readonly unknown[] = [ErrorEnum.DEVICE_LOST, ErrorEnum.STICK_MISSING, ErrorEnum.CANCEL];

/** A stick also misses a device that goes out of range half-way. One that was so before has not heard of the change. */
const isUnanswered = (failure: unknown, { isBluetoothLost }: DeviceConnection): boolean =>
  unanswered.includes(failure) || (failure === ErrorEnum.BLE_DEVICE_MISSING && !isBluetoothLost);

export type AnyDevice = DeviceIdentity | DeviceConnection;

export function notify<Event extends EventName<'connection'>>(
  event: Event,
  ...args: EventArguments<'connection', Event>
): void {
  Lib.provider.send('connection', event, ...args);
}

/**
 * The list of the devices on one link. Managers are never instantiated: each declares the three state fields again, so
 * that the operations here, which go through `this`, work on that manager's own.
 */
export abstract class AbstractConnection {
  /** In the order of the last read. */
  static connections: DeviceConnection[];
  static isBlocked: boolean;
  /** Counts the times that the manager was stopped. */
  protected static stops: number;

  static isSame(connection: DeviceConnection, other: AnyDevice): boolean {
    const { deviceId, deviceType, deviceClass } = connection;
    if (!('id' in other)) {
      return deviceType && other.deviceType ? isSameReference(connection, other) : deviceId === other.deviceId;
    }
    return (
      other.id === deviceId &&
      (!deviceType || other.deviceTypeIdentifier === deviceType.identifier) &&
      (!deviceClass || other.deviceClassIdentifier === deviceClass.identifier)
    );
  }

  static isIn(device: AnyDevice): boolean {
    return this.connections.some((connection) => this.isSame(connection, device));
  }

  static isOut(connection: DeviceConnection, devices: readonly AnyDevice[]): boolean {
    return !devices.some((device) => this.isSame(connection, device));
  }

  static remove(connection: DeviceConnection): void {
    this.connections = this.connections.filter((listed) => !this.isSame(listed, connection));
  }

  static disconnectDevice(connection: DeviceConnection): void {
    this.remove(connection);
    OpenCalls.cancelOver(connection);
    notify('onDeviceDisconnect', connection);
  }

  /**
   * The failure handler behind a device read: a device that cannot be read again leaves the list. One that was unplugged
   * meanwhile has done so already, and may even be back under a new record.
   */
  static catchDisconnect(connection: DeviceConnection, disconnectOnCancel = true): (failure: unknown) => never {
    return (failure) => {
      const isReason = disconnectOnCancel || !CatchUtil.errorMessage(failure).includes(ErrorEnum.CANCEL);
      if (isReason && this.connections.includes(connection)) this.disconnectDevice(connection);
      throw failure;
    };
  }

  /**
   * The failure handler behind a change. A device that was asked for it may have taken some of it, whatever has gone
   * wrong then, so it has to be read again. The user hears of a doubt only if there was no answer.
   */
  static catchChange(connection: DeviceConnection): (failure: unknown) => Promise<never> {
    return async (failure) => {
      if (!ConvertHardware.isFailure(failure)) throw failure;
      const isInDoubt = isUnanswered(failure, connection);
      await DeviceOrder.doubt(connection);
      this.onDoubt(connection, isInDoubt);
      throw isInDoubt ? `${failure} (${ErrorEnum.MAYBE_CHANGED})` : failure;
    };
  }

  /** Has the device read again as soon as its link allows. Nobody waits for that. */
  protected static onDoubt(_connection: DeviceConnection, _isUnanswered: boolean): void {}

  static unset(): void {
    this.stops++;
    this.isBlocked = false;
    this.connections = [];
  }

  /** Work that waits asks the answered function afterwards: what it read before a logout must not be listed after it. */
  protected static watchStop(): () => boolean {
    const { stops } = this;
    return () => this.stops !== stops;
  }

  /** Lists the record in place of any older one of its device, and tells the pages. */
  protected static announce(event: 'onDeviceConnect' | 'onDeviceReload', connection: DeviceConnection): void {
    this.remove(connection);
    this.connections.push(connection);
    notify(event, connection);
  }
}
