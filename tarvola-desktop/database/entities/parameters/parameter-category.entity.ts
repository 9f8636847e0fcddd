/*
 * Maps a parameter category between its dto and its row. The subcategories are kept as JSON text
 * in one column, and the other fields are copied as they are.
 */
import type { ParameterCategoryDto } from '#common/records/catalogue/parameter';
import { Column, Table } from '../../schema/decorators';
import { fromJson, toJson } from '../json-column';
import { pick, present, rowOf } from '../row-fields';

@Table('parameter_category_entity')
export class ParameterCategoryEntity {
  @Column('text') id!: string;
  @Column('text') name!: string;
  @Column('integer') order?: number;
  @Column('text') subcategories?: string;
  @Column('boolean') isDeleted?: boolean;

  static syncColumns() {
    return ['name', 'order', 'subcategories', 'isDeleted'];
  }

  static fromDto({ id, name, order, subcategories }: ParameterCategoryDto): ParameterCategoryEntity {
    // The deletion flag is not taken from the dto: a category that is delivered counts as present.
    // In the other direction, toDto does pass on the stored flag.
    return rowOf(ParameterCategoryEntity, { id, name, order, subcategories: toJson(subcategories), isDeleted: false });
  }

  static fromDtos(dtos: readonly ParameterCategoryDto[]): ParameterCategoryEntity[] {
    return dtos.map(ParameterCategoryEntity.fromDto);
  }

  static fromId(id: string): ParameterCategoryEntity {
    // Fills the id alone and leaves the name unset, although its type promises one.
    return rowOf(ParameterCategoryEntity, { id });
  }

  static fromIds(ids: readonly string[]): ParameterCategoryEntity[] {
    return ids.map(ParameterCategoryEntity.fromId);
  }

  toDto(): ParameterCategoryDto {
    return present({
      ...pick(this, ['id', 'name', 'order', 'isDeleted']),
      subcategories: fromJson<string[]>(this.subcategories),
    });
  }
}
