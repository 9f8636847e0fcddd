/*
 * Stores mortality events; cloud and imported records keep their own status, while a device read
 * is given a fixed one.
 */
import type { MortalityEventStatus } from '#common/records/enumerations/event';
import type { MortalityDto } from '#common/records/events/event';
import { Column, Table } from '../../schema/decorators';
import { AbstractEventEntity } from './abstract-event.entity';

@Table('mortality_entity')
export class MortalityEntity extends AbstractEventEntity {
  @Column('text') status?: MortalityEventStatus;

  constructor(dto: MortalityDto, isCsv = false) {
    super(dto, isCsv);
    // A device stores nothing but deaths.
    this.status = this.isLocal && !isCsv ? 'MORTALITY' : dto.status;
  }

  /**
   * Listed so that the cloud's status can take the place of the fixed 'MORTALITY'.
   */
  static override syncColumns() {
    return [...super.syncColumns(), 'status'];
  }
}
