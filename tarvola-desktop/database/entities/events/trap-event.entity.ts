import type { TrapEventDto } from '#common/records/events/event';
import { Column, Table } from '../../schema/decorators';
import { AbstractEventEntity } from './abstract-event.entity';

@Table('trap_event_entity')
export class TrapEventEntity extends AbstractEventEntity {
  @Column('integer') sequenceNumber?: number;
  @Column('boolean') triggered?: boolean;
  @Column('integer') timeSinceTrigger?: number;
  @Column('integer') remainingLifetime?: number;

  constructor(dto: TrapEventDto, isCsv = false) {
    super(dto, isCsv, { primaryScts: true });
    this.sequenceNumber = dto.sequenceNumber;
    this.triggered = dto.triggered;
    this.timeSinceTrigger = dto.timeSinceTrigger;
    this.remainingLifetime = dto.remainingLifetime;
  }
}
