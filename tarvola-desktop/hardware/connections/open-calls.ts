import { ErrorEnum } from '#common/error.enum';
import type { DeviceConnection, DeviceReference } from '#common/records/devices/connection';
import type { ActiveDownload } from '#common/records/devices/device-data';
import type { DeviceDataType } from '#common/records/enumerations/connection';
import { CatchUtil } from '#desktop/support/catch.util';
import { isSameReference } from '../live-records';

export interface OpenCall {
  /** The record of the link that the call goes over. */
  _connection: DeviceConnection;
  cancel(): unknown;
  /** Only data downloads have one. */
  dataType?: DeviceDataType;
}

/** The long device calls that are under way, by which a device's call can be cancelled. */
export class OpenCalls {
  private static calls: OpenCall[] = [];

  static add(call: OpenCall): void {
    OpenCalls.calls.push(call);
  }

  static downloads(): ActiveDownload[] {
    return OpenCalls.calls.flatMap(({ _connection: { deviceId }, dataType }) =>
      dataType ? [{ dataType, deviceId }] : [],
    );
  }

  /** A device can have a call over each link. The one that began last is the one that its page still shows. */
  static cancel(device: DeviceReference, noThrow = false): void {
    const call = OpenCalls.calls.findLast(({ _connection }) => isSameReference(_connection, device));
    if (call) OpenCalls.end(call);
    else if (!noThrow) throw ErrorEnum.NOT_FOUND;
  }

  /** Ends what runs over a link that has lost its device. */
  static cancelOver(lost: DeviceConnection): void {
    const isOver = ({ _connection }: OpenCall) => _connection.type === lost.type && isSameReference(_connection, lost);
    OpenCalls.calls.filter(isOver).forEach(OpenCalls.end);
  }

  static cancelAll(): void {
    OpenCalls.calls.forEach(OpenCalls.end);
  }

  static closeCall(closed: OpenCall): void {
    OpenCalls.calls = OpenCalls.calls.filter((call) => call !== closed);
  }

  private static end(call: OpenCall): void {
    OpenCalls.closeCall(call);
    abandon(call);
  }
}

/** The call's own result tells its caller how it ended. */
export function abandon(call: OpenCall): void {
  Promise.try(() => call.cancel()).catch(CatchUtil.ignore());
}
