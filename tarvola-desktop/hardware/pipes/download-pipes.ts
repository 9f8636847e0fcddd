import { ErrorEnum } from '#common/error.enum';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { AvailableDataEntry } from '#common/records/devices/device-data';
import type { DeviceDataType } from '#common/records/enumerations/connection';
import type { OriginCode } from '#common/records/enumerations/event';
import type { MotionDataType } from '#common/records/enumerations/motion';
import { ReadDataLocalEntity } from '#desktop/database/entities/desktop/read-data-local.entity';
import { EventHelp } from '#desktop/database/help/event.help';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import type { DeviceRecord } from '#desktop/hardwareInterop/contract/records';
import { MotionFileUtil } from '#desktop/motion/store/files/motion-file.util';
import { MotionHardware } from '#desktop/motion/store/motion.hardware';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { TimeUtil } from '#desktop/support/time.util';
import type { DownloadOutcome } from '../interface/download';
import { DatabasePipeHardware } from './database-pipe.hardware';
import { createEventFilter } from './event-filters';
import { UploadPipeHardware } from './upload-pipe.hardware';

/** Whose data is downloaded: a connected device, or a collar that a terminal stores. */
export type DataSource = Pick<DeviceConnection, 'deviceId' | 'upload' | 'device' | 'availableData'>;

const BLOCK_SIZE = 32_768;

const entryOf = (availableData: AvailableDataEntry[] | undefined, dataType: DeviceDataType) =>
  availableData?.find(({ type }) => type === dataType);

async function uploadEvents(dataType: DeviceDataType, source: DataSource, forceUpload: boolean): Promise<void> {
  const kind = EventHelp.fromDeviceData(dataType);
  if (!kind || !(EventHelp.isUpload(kind) || Lib.isAdmin)) return;
  const isAlwaysSent = !Lib.isAdmin && dataType === 'COLLAR_LOGS';
  if (source.upload && (!source.device?.disableSync || forceUpload || isAlwaysSent)) {
    await UploadPipeHardware.data(kind, source.deviceId);
  }
}

/** Each download has two pipes: one for every chunk, and one for its end. */
export const downloadPipes = {
  async data(dataType: DeviceDataType, { deviceId }: DataSource, originCode: OriginCode = 'COLLAR') {
    const kind = EventHelp.fromDeviceData(dataType);
    // Such a download would keep nothing, and its success would invite the user to erase the device.
    if (!kind) throw `${ErrorEnum.INVALID_INPUT}: ${dataType} data cannot be downloaded`;
    const filter = await createEventFilter(kind);
    return async (chunk: DeviceRecord[]) => {
      // At once, because chunks are stored side by side, and a log can vouch for the first one of the next chunk.
      const { kept, ahead } = filter(chunk);
      await DatabasePipeHardware.data(kind, deviceId, kept, chunk.length, originCode);
      return ahead;
    };
  },

  dataDone(dataType: DeviceDataType, source: DataSource, forceUpload = false) {
    const startTime = TimeUtil.now();
    return async (outcome: DownloadOutcome): Promise<AvailableDataEntry | undefined> => {
      try {
        await downloadPipes.updateLastRead(dataType, source.deviceId, startTime, source.availableData);
        await uploadEvents(dataType, source, forceUpload);
      } finally {
        // The pages take a failed upload for a good download, so missing records have to outrank it.
        downloadPipes.checkHandleError(outcome);
      }
      return entryOf(source.availableData, dataType);
    };
  },

  motionBin(binName: string) {
    return async (blocks: Uint8Array): Promise<void> => {
      MotionFileUtil.append(binName, blocks);
      LogUtil.do(`Appended ${blocks.length / BLOCK_SIZE} blocks`);
    };
  },

  motionBinDone(motionType: MotionDataType, { deviceId, availableData }: DataSource) {
    const startTime = TimeUtil.now();
    const dataType = MotionHardware.toType(motionType);
    return async (outcome: DownloadOutcome): Promise<AvailableDataEntry | undefined> => {
      try {
        await MotionHardware.afterRead(motionType, deviceId);
        await downloadPipes.updateLastRead(dataType, deviceId, startTime, availableData);
      } finally {
        downloadPipes.checkHandleError(outcome);
      }
      return entryOf(availableData, dataType);
    };
  },

  async updateLastRead(
    dataType: DeviceDataType,
    deviceId: number,
    startTime: number,
    availableData?: AvailableDataEntry[],
  ): Promise<void> {
    const latestRead = TimeUtil.nowString();
    const duration = TimeUtil.now() - startTime;
    const read = new ReadDataLocalEntity({ deviceId, type: dataType, latestRead, duration });
    await InsertQuery.orUpdate(read, 'latestRead', 'duration');
    const entry = entryOf(availableData, dataType);
    if (entry) Object.assign(entry, { latestRead, latestReadDuration: duration });
  },

  checkHandleError({ handleError }: DownloadOutcome): void {
    if (handleError) throw handleError;
  },
};
