import { ErrorEnum } from '#common/error.enum';
import type { DeviceConnection, DeviceReference } from '#common/records/devices/connection';
import type { AvailableDataEntry } from '#common/records/devices/device-data';
import type { DeviceDataType } from '#common/records/enumerations/connection';
import { Check } from '#desktop/database/checks/check';
import { Lib } from '#desktop/support/lib';
import { UtilHardware } from '../../util.hardware';
import type { Call, Session } from '../blocker';
import type { DownloadProgressHandler } from '../../driver-call';
import { checkRight } from './device-checks';

type DownloadCall = Call<AvailableDataEntry | undefined>;

export const referenceTo = ({ deviceId, deviceType }: DeviceConnection): DeviceReference => ({ deviceId, deviceType });

export async function startDownload(
  { manager, connection }: Session,
  dataType: DeviceDataType,
  forceUpload?: boolean,
): Promise<DownloadCall> {
  checkRight(connection, 'read');
  // Devices do not count their mortality events.
  Check.do(dataType === 'MORTALITY' || UtilHardware.hasData(connection, dataType), ErrorEnum.NOT_FOUND);
  const onProgress: DownloadProgressHandler = (percent, amount, secondsLeft) =>
    Lib.provider.send('connectionCall', 'onProgress', referenceTo(connection), percent, amount, secondsLeft);
  Check.do(!UtilHardware.isMotionData(dataType), ErrorEnum.INVALID_INPUT);
  return manager.readData({ connection, dataType, onProgress, forceUpload });
}
