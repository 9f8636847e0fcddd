import type { ProximityDto } from '#common/records/events/event';
import { Column, Table } from '../../schema/decorators';
import { AbstractEventEntity } from './abstract-event.entity';

@Table('proximity_entity')
export class ProximityEntity extends AbstractEventEntity {
  @Column('integer') rssi?: number;
  @Column('boolean') alive?: boolean;

  constructor(dto: ProximityDto, isCsv = false) {
    super(dto, isCsv);
    this.rssi = dto.rssi;
    this.alive = dto.alive;
  }
}
