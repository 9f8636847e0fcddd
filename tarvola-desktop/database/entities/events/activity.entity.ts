/*
 * Stores activity events: the three activity values and the temperature come from any source, the
 * mode and its `activityModeDt` from cloud records alone.
 */
import type { ActivityModeCode } from '#common/records/enumerations/event';
import type { ActivityDto } from '#common/records/events/event';
import { Column, Table } from '../../schema/decorators';
import { AbstractEventEntity } from './abstract-event.entity';

@Table('activity_entity')
export class ActivityEntity extends AbstractEventEntity {
  @Column('integer') activity1?: number;
  @Column('integer') activity2?: number;
  @Column('integer') activity3?: number;
  @Column('text') activityModeCode?: ActivityModeCode;
  @Column('integer') activityModeDt?: number;
  @Column('real') temperature?: number;

  constructor(dto: ActivityDto, isCsv = false) {
    super(dto, isCsv);
    this.activity1 = dto.activity1;
    this.activity2 = dto.activity2;
    this.activity3 = dto.activity3;
    this.temperature = dto.temperature;
    // A mode in a local record is dropped: 'TEST_MODE_A' without an `idData` field leaves the
    // column undefined.
    if (!this.isLocal) {
      this.activityModeCode = dto.activityModeCode;
      this.activityModeDt = dto.activityModeDt;
    }
  }

  /**
   * Local rows lack both mode columns, so they are listed with those the cloud supplies.
   */
  static override syncColumns() {
    return [...super.syncColumns(), 'activityModeDt', 'activityModeCode'];
  }
}
