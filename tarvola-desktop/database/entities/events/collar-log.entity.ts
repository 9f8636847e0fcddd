/*
 * Stores collar log entries; type and value are part of the key, so entries of one device at the
 * same moment stay apart if either differs.
 */
import type { LogType } from '#common/records/enumerations/event';
import type { CollarLogDto } from '#common/records/events/event';
import { Column, Table } from '../../schema/decorators';
import { AbstractEventEntity } from './abstract-event.entity';

@Table('collar_log_entity')
export class CollarLogEntity extends AbstractEventEntity {
  @Column('text') logType?: LogType;
  @Column('integer') value?: number;

  constructor(dto: CollarLogDto, isCsv = false) {
    super(dto, isCsv, { isCollarLog: true });
    this.logType = dto.logType;
    this.value = dto.value;
  }
}
