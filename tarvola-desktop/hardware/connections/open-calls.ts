import { ErrorEnum } from '#common/error.enum';
import type { DeviceReference } from '#common/records/devices/connection';
import type { ActiveDownload } from '#common/records/devices/device-data';
import type { DeviceDataType } from '#common/records/enumerations/connection';
import { CatchUtil } from '#desktop/support/catch.util';
import { isSameReference } from '../live-records';

export interface OpenCall {
  _connection: DeviceReference;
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

  static cancel(device: DeviceReference, noThrow = false): void {
    const call = OpenCalls.calls.find(({ _connection }) => isSameReference(_connection, device));
    if (!call && !noThrow) throw ErrorEnum.NOT_FOUND;
    if (call) abandon(call);
    OpenCalls.closeCall(device);
  }

  static cancelAll(): void {
    OpenCalls.calls.splice(0).forEach(abandon);
  }

  static closeCall(device: DeviceReference): void {
    OpenCalls.calls = OpenCalls.calls.filter(({ _connection }) => !isSameReference(_connection, device));
  }
}

/** The call's own result tells its caller how it ended. */
export function abandon(call: OpenCall): void {
  Promise.try(() => call.cancel()).catch(CatchUtil.ignore());
}
