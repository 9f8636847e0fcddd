/*
 * Queues what was written to a device, so that the cloud can be told of it. The static methods
 * each fill one part of the content and leave the others out, which keeps an entry from reporting
 * parts that were not written. `toDto` turns the row into a command entry.
 */
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { DeviceHelp } from '../../help/device.help';
import type { ItemKind } from '../../help/item.help';
import { Table } from '../../schema/decorators';
import { AbstractCommandUploadEntity, type CommandContent } from './abstract-command-upload.entity';
import type { CommandQueueEntry } from './upload-queue-entry';

@Table('write_command_upload_entity')
export class WriteCommandUploadEntity extends AbstractCommandUploadEntity {
  constructor(target: ItemKind, id: number, content: CommandContent) {
    // `toType` makes a collar of a kind that is no device, so the target has an id pool when
    // `toDto` looks it up.
    super(DeviceHelp.toType(target), id, content);
  }

  static fromParameterDataList(target: ItemKind, id: number, parameterDataList: ParameterDataEntry[]) {
    return new WriteCommandUploadEntity(target, id, { parameterDataList });
  }

  static fromSchedules(collarId: number, schedules: ScheduleDto[]) {
    return new WriteCommandUploadEntity('collar', collarId, { schedules });
  }

  /** Absent rules become an empty list, which tells the cloud that the fence was cleared. */
  static fromVirtualFence(collarId: number, rules?: VirtualFenceConstructionRuleDto[] | null) {
    return new WriteCommandUploadEntity('collar', collarId, { virtualFenceConstructionRules: rules ?? [] });
  }

  toDto(): CommandQueueEntry {
    // The `false` marks a write, where the read entity passes `true`; it arrives as
    // `readoutCommand`.
    const dto = this.toCommand(DeviceHelp.toIdPool(this.targetString), false, 'COLLAR');
    return { time: this.time, class: 'WriteCommandUpload', dto };
  }
}
