import type { SeparationDto } from '#common/records/events/event';
import { Column, Table } from '../../schema/decorators';
import { AbstractEventEntity } from './abstract-event.entity';

@Table('separation_entity')
export class SeparationEntity extends AbstractEventEntity {
  @Column('boolean') received?: boolean;
  @Column('boolean') alive?: boolean;

  constructor(dto: SeparationDto, isCsv = false) {
    super(dto, isCsv, { primaryScts: true });
    this.received = dto.received;
    this.alive = dto.alive;
  }

  static override syncColumns() {
    return [...super.syncColumns(), 'received', 'alive'];
  }
}
