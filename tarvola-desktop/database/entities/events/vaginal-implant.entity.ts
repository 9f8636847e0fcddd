import type { VaginalImplantDto } from '#common/records/events/event';
import { Column, Table } from '../../schema/decorators';
import { AbstractEventEntity } from './abstract-event.entity';

@Table('vaginal_implant_entity')
export class VaginalImplantEntity extends AbstractEventEntity {
  @Column('integer') activityLevel?: number;
  @Column('real') temperature?: number;
  @Column('boolean') expelled?: boolean;

  constructor(dto: VaginalImplantDto, isCsv = false) {
    super(dto, isCsv, { primaryScts: true });
    this.activityLevel = dto.activityLevel ?? dto.activity;
    this.temperature = dto.temperature;
    this.expelled = dto.expelled;
  }
}
