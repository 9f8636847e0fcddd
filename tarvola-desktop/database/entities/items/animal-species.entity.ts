import type { AnimalSpeciesDto } from '#common/records/items/animal';
import { Column, Table } from '../../schema/decorators';
import { pick, present, rowOf } from '../row-fields';

const FIELDS = ['english', 'latin', 'german', 'tag', 'comment', 'isDeprecated', 'oldDenotations', 'icon'] as const;

@Table('animal_species_entity')
export class AnimalSpeciesEntity {
  @Column('text') id!: string;
  @Column('text') english?: string;
  @Column('text') latin?: string;
  @Column('text') german?: string;
  @Column('text') tag?: string;
  @Column('text') comment?: string;
  @Column('boolean') isDeprecated?: boolean;
  @Column('text') oldDenotations?: string;
  @Column('text') animalFeatureTypes?: string;
  @Column('text') icon?: string;
  @Column('boolean') isDeleted?: boolean;

  static syncColumns() {
    return [...FIELDS, 'animalFeatureTypes', 'isDeleted'];
  }

  static fromDto(dto: AnimalSpeciesDto): AnimalSpeciesEntity {
    return rowOf(AnimalSpeciesEntity, {
      ...pick(dto, ['id', ...FIELDS]),
      animalFeatureTypes: dto.animalFeatureTypes?.join() || undefined,
      isDeleted: false,
    });
  }

  static fromDtos(dtos: readonly AnimalSpeciesDto[]): AnimalSpeciesEntity[] {
    return dtos.map(AnimalSpeciesEntity.fromDto);
  }

  static fromId(id: string): AnimalSpeciesEntity {
    return rowOf(AnimalSpeciesEntity, { id });
  }

  toDto(): AnimalSpeciesDto {
    return present({
      ...pick(this, ['id', ...FIELDS, 'isDeleted']),
      animalFeatureTypes: this.animalFeatureTypes?.split(','),
    });
  }
}
