/*
 * Queues what was read out of a device as a command entry for the replay. The constructor settles
 * the device kind and picks the content that goes with it, and the base class takes both; `toDto`
 * later builds the entry from the row's fields.
 */
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { OriginCode } from '#common/records/enumerations/event';
import { DeviceHelp } from '../../help/device.help';
import { Table } from '../../schema/decorators';
import { AbstractCommandUploadEntity } from './abstract-command-upload.entity';
import type { CommandQueueEntry } from './upload-queue-entry';

@Table('read_command_upload_entity')
export class ReadCommandUploadEntity extends AbstractCommandUploadEntity {
  /** Not stored. */
  private readonly originCode?: OriginCode;

  /** `time` is when a terminal took the read-out, if one did. */
  constructor(
    { deviceId, device, deviceType }: Pick<DeviceConnection, 'deviceId' | 'device' | 'deviceType'>,
    fullParameterList?: ParameterDataEntry[],
    originCode: OriginCode = 'COLLAR',
    time?: number,
  ) {
    // Without a device type this gives 'collar', so a device known by its number alone is queued
    // as one.
    const target = DeviceHelp.idPoolToDeviceItem(deviceType?.deviceClassWithOwnIdPool);
    const collar = target === 'collar' ? device : undefined;
    const content = {
      parameterDataList: fullParameterList ?? device?.parameterDataList,
      schedules: collar?.schedules,
      virtualFenceConstructionRules: collar?.virtualFenceConstructionRules,
    };
    super(target, device?.id ?? deviceId, content, time);
    this.originCode = originCode;
  }

  toDto(): CommandQueueEntry {
    // A collar's parameters come without schedules only through a handheld terminal.
    const storedOrigin = this.targetString === 'collar' && !this.schedulesString ? 'TERMINAL' : 'COLLAR';
    // `originCode` is lost on storage, so a reloaded row falls back to what its content implies: a
    // collar queued as 'COLLAR' without schedules comes back as 'TERMINAL'.
    const dto = this.toCommand(DeviceHelp.toIdPool(this.targetString), true, this.originCode ?? storedOrigin);
    return { time: this.time, class: 'ReadCommandUpload', dto };
  }
}
