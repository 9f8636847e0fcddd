/*
 * Stores mortality implant events and brings a device's alive flag into the heart rate column that
 * the other sources fill directly. The key includes `scts`.
 */
import type { MortalityImplantDto } from '#common/records/events/event';
import { Column, Table } from '../../schema/decorators';
import { AbstractEventEntity } from './abstract-event.entity';

/** A device reports only whether the animal lives; any heart rate but 0 says that it does. */
const LIVING_HEART_RATE = 128;

@Table('mortality_implant_entity')
export class MortalityImplantEntity extends AbstractEventEntity {
  @Column('integer') heartRate?: number;
  @Column('real') temperature?: number;
  @Column('integer') reserved?: number;

  constructor(dto: MortalityImplantDto, isCsv = false) {
    super(dto, isCsv, { primaryScts: true });
    this.temperature = dto.temperature;
    // A device read gives 128 for alive, 0 for dead and undefined when the flag is missing; its
    // activity goes into `reserved`.
    if (this.isLocal && !isCsv) {
      this.heartRate = dto.alive == null ? undefined : dto.alive ? LIVING_HEART_RATE : 0;
      this.reserved = dto.activity;
    } else {
      this.heartRate = dto.heartRate;
      this.reserved = dto.reserved;
    }
  }
}
