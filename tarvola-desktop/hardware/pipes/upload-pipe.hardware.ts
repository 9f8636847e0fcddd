import { ErrorEnum } from '#common/error.enum';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { OriginCode } from '#common/records/enumerations/event';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { EventClass } from '#desktop/database/entities/events/event-kinds';
import { ReadCommandUploadEntity } from '#desktop/database/entities/uploads/read-command-upload.entity';
import { WriteCommandUploadEntity } from '#desktop/database/entities/uploads/write-command-upload.entity';
import { DeviceHelp } from '#desktop/database/help/device.help';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { CommandApi } from '#desktop/sync/clients/command.api';
import { EventUploadSync } from '#desktop/sync/events/event-upload.sync';
import { askCloud, ChangeOrder } from '#desktop/sync/upload/change-order';
import { subjectOf } from '#desktop/sync/upload/entry-subjects';
import { UploadHelp } from '#desktop/sync/upload/upload.help';

/** A device without a type counts as a collar. */
type Subject = Pick<DeviceConnection, 'deviceId' | 'device' | 'deviceType'>;

const targetOf = ({ deviceType }: Subject) => DeviceHelp.idPoolToDeviceItem(deviceType?.deviceClassWithOwnIdPool);

/** Tells the cloud what happened at the desk. Terminals and other configuration devices are none of its business. */
export class UploadPipeHardware {
  /** Offline the events stay marked for the next synchronisation, and the caller hears that they are not sent. */
  static async data(kind: EventClass, deviceId: number): Promise<void> {
    if (!Lib.offline) await EventUploadSync.doSingle(kind, deviceId).catch(CatchUtil.offline());
    if (Lib.offline) throw ErrorEnum.NEED_TO_BE_ONLINE;
  }

  static async parameter(subject: Subject, entries: ParameterDataEntry[]): Promise<void> {
    const target = targetOf(subject);
    if (target === 'configurationDevice') return;
    const command = WriteCommandUploadEntity.fromParameterDataList(target, subject.deviceId, entries);
    await UploadPipeHardware.commandUpload(command);
  }

  static async device(subject: Subject, fullList?: ParameterDataEntry[], originCode?: OriginCode, time?: number) {
    if (targetOf(subject) === 'configurationDevice') return;
    await UploadPipeHardware.commandUpload(new ReadCommandUploadEntity(subject, fullList, originCode, time));
  }

  static schedule({ deviceId }: Subject, schedule: ScheduleDto): Promise<void> {
    return UploadPipeHardware.commandUpload(WriteCommandUploadEntity.fromSchedules(deviceId, [schedule]));
  }

  static virtualFence({ deviceId, device }: Subject): Promise<void> {
    const command = WriteCommandUploadEntity.fromVirtualFence(deviceId, device?.virtualFenceConstructionRules);
    return UploadPipeHardware.commandUpload(command);
  }

  /**
   * Sends the command or queues it, never both. Only a refusal fails; a fault of the cloud counts as being offline. Somebody
   * waits at the device, so behind an older command, which may be slow, it joins the queue.
   */
  static commandUpload(command: ReadCommandUploadEntity | WriteCommandUploadEntity): Promise<void> {
    const entry = command.toDto();
    return ChangeOrder.makeAtOnce(subjectOf(entry), async (isBehind) => {
      const { outcome } = await askCloud(
        () => CommandApi.upload(entry.dto),
        async () => isBehind || UploadHelp.isWaiting(entry),
        CatchUtil.offline(undefined, false, false),
      );
      if (outcome === 'accepted') await UploadHelp.outdate(entry);
      else if (!Lib.isAdmin) await UploadHelp.add(command, outcome === 'unanswered');
    });
  }
}
