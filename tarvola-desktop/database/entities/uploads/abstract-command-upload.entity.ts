/*
 * Queues the content of a device command as JSON texts and later rebuilds the command from them.
 * The constructor is given the content and its device, and the base class adds the queue time and
 * the user. Subclasses call toCommand with what the row does not hold: the id pool, the direction
 * and the origin.
 */
import type { DeviceTarget } from '#common/channel/item-help-generic';
import type { DeviceClassWithOwnIdPool } from '#common/records/enumerations/catalogue';
import type { OriginCode } from '#common/records/enumerations/event';
import type { OfflineCommandDto } from '#common/records/schedules/command';
import { ConvertUtil } from '#desktop/support/convert.util';
import { TimeUtil } from '#desktop/support/time.util';
import { Column } from '../../schema/decorators';
import { fromJson, toJson } from '../json-column';
import { AbstractUploadEntity } from './abstract-upload.entity';

export type CommandContent = Pick<
  OfflineCommandDto,
  'parameterDataList' | 'schedules' | 'virtualFenceConstructionRules'
>;

/** What was read from or written to a device at the desk, which the cloud records as an acknowledged command. */
export abstract class AbstractCommandUploadEntity extends AbstractUploadEntity {
  /** When the device was read or written, by whichever clock. It says nothing about the place in the queue. */
  @Column('integer') commandTime: number;
  @Column('text') parameterDataListString?: string;
  @Column('text') schedulesString?: string;
  @Column('text') virtualFenceRulesString?: string;
  @Column('text') targetString: DeviceTarget;

  /**
   * A device read at 1000 and queued at 5000 keeps 1000 as commandTime, while the inherited time
   * is at least 5000. Without a given time, the moment of this call is used.
   */
  protected constructor(target: DeviceTarget, id: number, content: CommandContent, commandTime = TimeUtil.now()) {
    super(id);
    this.commandTime = commandTime;
    this.targetString = target;
    this.parameterDataListString = toJson(content.parameterDataList);
    this.schedulesString = toJson(content.schedules);
    this.virtualFenceRulesString = toJson(content.virtualFenceConstructionRules);
  }

  protected toCommand(
    idPool: DeviceClassWithOwnIdPool,
    readoutCommand: boolean,
    originCode: OriginCode,
  ): OfflineCommandDto {
    // One time serves as both sending and response time, because the exchange was already complete
    // when it was queued.
    const time = ConvertUtil.timeToString(this.commandTime);
    // Parts that the command did not contain are left out.
    return ConvertUtil.deleteEmpty<OfflineCommandDto>({
      idDevice: this.id,
      deviceClassWithOwnIdPool: idPool,
      parameterDataList: fromJson(this.parameterDataListString),
      schedules: fromJson(this.schedulesString),
      virtualFenceConstructionRules: fromJson(this.virtualFenceRulesString),
      readoutCommand,
      sendToDeviceTime: time,
      receivedResponseTime: time,
      commandState: 'ACKNOWLEDGED',
      originCode,
    });
  }
}
