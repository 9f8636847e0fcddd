import type { NetworkStatus } from '#common/records/enumerations/airtime';
import type { AnimalSex } from '#common/records/enumerations/item';
import type { AnimalDto } from '#common/records/items/animal';
import { ConvertUtil } from '#desktop/support/convert.util';
import { SelectDtoQuery } from '../../queries/select/select-dto.query';
import { BelongsTo, Column, Table } from '../../schema/decorators';
import { orNull, pick, present, rowOf } from '../row-fields';
import { AnimalSpeciesEntity } from './animal-species.entity';
import { DeploymentEntity } from './deployment.entity';
import { AnimalGroupEntity } from './group.entity';
import { idOfItem, type ItemRelatedData } from './item-kind';
import { ItemEntity } from './item.entity';
import { AnimalLastDataEntity } from './last-data.entity';

const EDITABLE_FIELDS = ['animalSex', 'dateOfBirth', 'dateOfDeath', 'deathComment', 'animalSpeciesId'] as const;

@Table('animal_entity')
export class AnimalEntity {
  static readonly target = 'animal';

  @Column('integer') id!: number;
  @Column('text') animalSex?: AnimalSex;
  @Column('integer') creationTimestamp?: number;
  @Column('integer') updateTimestamp?: number;
  @Column('text') dateOfBirth?: string;
  @Column('text') dateOfDeath?: string;
  @Column('text') deathComment?: string;
  @Column('text') networkStatus?: NetworkStatus;
  @Column('text', { listedIn: () => AnimalSpeciesEntity, keepsUnlisted: true }) animalSpeciesId?: string;
  @Column('integer') lastDataId!: number;
  @Column('text') itemId!: string;
  @BelongsTo(() => AnimalLastDataEntity, 'lastDataId') lastData!: AnimalLastDataEntity;
  @BelongsTo(() => ItemEntity, 'itemId') item!: ItemEntity;

  static syncColumns() {
    return [...EDITABLE_FIELDS, 'creationTimestamp', 'updateTimestamp', 'networkStatus'];
  }

  static joinColumns() {
    return ['lastData', 'item'];
  }

  static toGroup(): typeof AnimalGroupEntity {
    return AnimalGroupEntity;
  }

  static fromDto(dto: AnimalDto): AnimalEntity {
    return rowOf(AnimalEntity, {
      ...pick(dto, ['id', ...EDITABLE_FIELDS, 'networkStatus']),
      creationTimestamp: ConvertUtil.stringToTime(dto.creationTimestamp),
      updateTimestamp: ConvertUtil.stringToTime(dto.updateTimestamp),
      lastDataId: dto.id,
      itemId: idOfItem(AnimalEntity, dto.id),
    });
  }

  static fromDtos(dtos: readonly AnimalDto[]): AnimalEntity[] {
    return dtos.map(AnimalEntity.fromDto);
  }

  static fromId(id: number): AnimalEntity {
    return AnimalEntity.fromDto({ id });
  }

  static fromIds(ids: readonly number[]): AnimalEntity[] {
    return ids.map(AnimalEntity.fromId);
  }

  static updateFromDto(dto: AnimalDto) {
    return { ...orNull(pick(dto, EDITABLE_FIELDS)), updateTimestamp: Date.now() };
  }

  async toDto(data?: ItemRelatedData): Promise<AnimalDto> {
    const share = data ? data.share : await this.item.ownShare();
    return present({
      id: this.id,
      ...(await this.item.toDto(share, data?.shareDtos)),
      ...pick(this, EDITABLE_FIELDS),
      networkStatus: this.networkStatus,
      creationTimestamp: ConvertUtil.timeToString(this.creationTimestamp),
      updateTimestamp: ConvertUtil.timeToString(this.updateTimestamp),
      colorRgbCode: share?.colorRgbCode,
      ...this.lastData.toDto(),
      deployments: data?.deployments ?? (await SelectDtoQuery.byKey(DeploymentEntity, ['animalId', this.id])),
    });
  }
}
