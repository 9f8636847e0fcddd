import { ErrorEnum } from '#common/error.enum';
import type { VirtualFenceEventDto } from '#common/records/events/event';
import { Column, Table } from '../../schema/decorators';
import { AbstractEventEntity } from './abstract-event.entity';

/** These events come from the cloud only. */
@Table('virtual_fence_entity')
export class VirtualFenceEntity extends AbstractEventEntity {
  @Column('boolean') vfEntered?: boolean;
  @Column('real') latitude?: number;
  @Column('real') longitude?: number;

  constructor(dto: VirtualFenceEventDto, isCsv = false) {
    super(dto, isCsv);
    if (this.isLocal) {
      throw ErrorEnum.FENCE_EVENT_IMPORT;
    }
    this.vfEntered = dto.vfEntered;
    this.latitude = dto.latitude;
    this.longitude = dto.longitude;
  }
}
