import type { AgeClass, DeploymentEndType } from '#common/records/enumerations/item';
import type { DeploymentDto } from '#common/records/items/deployment';
import { ConvertUtil } from '#desktop/support/convert.util';
import { BelongsTo, Column, Table } from '../../schema/decorators';
import { CollarEntity } from '../devices/collar.entity';
import { orNull, pick, present, rowOf } from '../row-fields';
import { AnimalEntity } from './animal.entity';

const DETAILS = [
  'comment',
  'age',
  'weight',
  'startLatitude',
  'startLongitude',
  'startPerson',
  'endLatitude',
  'endLongitude',
  'endPerson',
  'endType',
] as const;

/** One collar on one animal, from the first millisecond of a UTC day to the last millisecond of another. */
@Table('deployment_entity')
export class DeploymentEntity {
  @Column('integer') id!: number;
  @Column('integer') startDate!: number;
  @Column('integer') endDate?: number;
  @Column('boolean') wildlifeAccess?: boolean;
  @Column('text') age?: AgeClass;
  @Column('real') weight?: number;
  @Column('real') startLatitude?: number;
  @Column('real') startLongitude?: number;
  @Column('text') startPerson?: string;
  @Column('real') endLatitude?: number;
  @Column('real') endLongitude?: number;
  @Column('text') endPerson?: string;
  @Column('text') endType?: DeploymentEndType;
  @Column('text') comment?: string;
  @Column('integer') animalId!: number;
  @Column('integer') collarId!: number;
  @BelongsTo(() => AnimalEntity, 'animalId') animal!: AnimalEntity;
  @BelongsTo(() => CollarEntity, 'collarId') collar!: CollarEntity;

  static syncColumns() {
    return ['startDate', 'endDate', 'wildlifeAccess', ...DETAILS];
  }

  static joinColumns() {
    return ['animal', 'collar', 'animal.item'];
  }

  static fromDto(dto: DeploymentDto): DeploymentEntity {
    return rowOf(DeploymentEntity, {
      ...pick(dto, ['id', 'animalId', 'collarId', 'wildlifeAccess', ...DETAILS]),
      startDate: ConvertUtil.stringToDayStartTime(dto.startDate),
      endDate: ConvertUtil.stringToDayEndTime(dto.endDate),
    });
  }

  static fromDtos(dtos: readonly DeploymentDto[]): DeploymentEntity[] {
    return dtos.map(DeploymentEntity.fromDto);
  }

  /** A record without an end reopens the deployment; one without a start keeps the stored start. */
  static updateFromDto(dto: Partial<DeploymentDto>) {
    return {
      ...pick(dto, ['animalId', 'collarId']),
      ...orNull(pick(dto, DETAILS)),
      startDate: ConvertUtil.stringToDayStartTime(dto.startDate) ?? undefined,
      endDate: ConvertUtil.stringToDayEndTime(dto.endDate) ?? null,
    };
  }

  toDto(): DeploymentDto {
    return present({
      ...pick(this, ['id', 'collarId', 'animalId']),
      animalName: this.animal?.item?.name,
      startDate: ConvertUtil.timeToString(this.startDate),
      endDate: ConvertUtil.timeToString(this.endDate),
      ...pick(this, ['wildlifeAccess', ...DETAILS]),
    });
  }
}
