/*
 * Starts a download and answers with a call: a promise of the result and, while there is something
 * to stop, a way to cancel it. Most kinds of data go to the manager of the link, while motion data
 * takes its own way over USB and is compared with the local files first. A motion download that
 * has been prepared must be closed with endRead, whichever way it ends.
 */
import { ErrorEnum } from '#common/error.enum';
import type { DeviceConnection, DeviceReference } from '#common/records/devices/connection';
import type { AvailableDataEntry } from '#common/records/devices/device-data';
import type { DeviceDataType } from '#common/records/enumerations/connection';
import { Check } from '#desktop/database/checks/check';
import { UtilHardware } from '#desktop/device-facts/util.hardware';
import { MotionHardware } from '#desktop/motion/store/motion.hardware';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { TimeUtil } from '#desktop/support/time.util';
import type { DownloadProgressHandler } from '../../driver-call';
import { ReadPipeHardware } from '../../pipes/read-pipe.hardware';
import type { Call, Session } from '../blocker';
import { UsbConnection } from '../managers/usb.connection';
import { checkRight } from './device-checks';

type DownloadCall = Call<AvailableDataEntry | undefined>;

export const referenceTo = ({ deviceId, deviceType }: DeviceConnection): DeviceReference => ({ deviceId, deviceType });

export async function startDownload(
  { manager, connection }: Session,
  cancelled: AbortSignal,
  dataType: DeviceDataType,
  forceUpload?: boolean,
): Promise<DownloadCall> {
  checkRight(connection, 'read');
  // Devices do not count their mortality events.
  Check.do(dataType === 'MORTALITY' || UtilHardware.hasData(connection, dataType), ErrorEnum.NOT_FOUND);
  const onProgress: DownloadProgressHandler = (percent, amount, secondsLeft) =>
    Lib.provider.send('connectionCall', 'onProgress', referenceTo(connection), percent, amount, secondsLeft);
  if (!UtilHardware.isMotionData(dataType)) return manager.readData({ connection, dataType, onProgress, forceUpload });
  // Motion data can be read over the cable alone.
  Check.do(manager === UsbConnection, ErrorEnum.INVALID_INPUT);
  return startMotionDownload(connection, cancelled, dataType, onProgress);
}

/** Fetches only the blocks that the newest local file lacks. */
async function startMotionDownload(
  connection: DeviceConnection,
  cancelled: AbortSignal,
  dataType: DeviceDataType,
  onProgress: DownloadProgressHandler,
): Promise<DownloadCall> {
  const { deviceId, availableData } = connection;
  const motionType = MotionHardware.fromType(dataType);
  const afterRead = () => MotionHardware.afterRead(motionType, deviceId);
  const endRead = () => MotionHardware.endRead(motionType, deviceId);
  try {
    const comparison = await MotionHardware.prepareRead(connection, motionType);
    // There is no call to cancel while the comparison runs, so a cancellation made meanwhile shows
    // only in the signal. It is looked at before the long read begins.
    Check.do(!cancelled.aborted, ErrorEnum.CANCEL);
    // Without a comparison there is nothing to go on from, so the device is read as well.
    if (!comparison || comparison.hasNewBlock) {
      const { result, cancel } = await UsbConnection.readMotionBin(connection, motionType, onProgress);
      // The blocks that came before a failure or cancellation are still processed. An error in
      // doing so is dropped, so that the caller learns why the read itself ended.
      const keepWhatArrived = async (failure: unknown) => {
        await afterRead().catch(CatchUtil.ignore());
        throw failure;
      };
      // The order matters: endRead has to wait until keepWhatArrived is through with the file.
      return { result: result.catch(keepWhatArrived).finally(endRead), cancel };
    }

    if (comparison.hasNewData) await afterRead();
    else LogUtil.info(`${motionType} data on device ${deviceId} is already up-to-date in the database.`);
    await ReadPipeHardware.updateLastRead(dataType, deviceId, TimeUtil.now(), availableData);
    // No read runs here to report progress, so the page is told that it is complete.
    onProgress(100, 0, 0);
    endRead();
    return { result: Promise.resolve(availableData?.find(({ type }) => type === dataType)) };
  } catch (failure) {
    // Covers failures before a result is handed out; after that, the finally above does it.
    endRead();
    throw failure;
  }
}
