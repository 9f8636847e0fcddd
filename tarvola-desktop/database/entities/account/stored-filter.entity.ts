/*
 * Maps a stored table filter between its record and its row. The filter itself is kept as JSON
 * text, and the other fields are copied unchanged. Rows belong to the user signed in at the time
 * of conversion.
 */
import type { FilterPage, StoredFilterDto } from '#common/records/account/stored-filter';
import { Lib } from '#desktop/support/lib';
import { Column, Table } from '../../schema/decorators';
import { toJson } from '../json-column';
import { pick, rowOf } from '../row-fields';

/**
 * Fields that are the same in record and row. `filter` is missing because it needs converting, and
 * `id` because it is part of the key and so not a column to synchronise.
 */
const FIELDS = ['name', 'defaultFilter', 'showOnDashboard', 'filterPage'] as const;

@Table('stored_filter_entity')
export class StoredFilterEntity {
  @Column('integer') id!: number;
  @Column('text') userEmail!: string;
  @Column('text') name!: string;
  @Column('text') filter!: string;
  @Column('boolean', { default: false }) defaultFilter!: boolean;
  @Column('boolean', { default: false }) showOnDashboard!: boolean;
  @Column('text') filterPage!: FilterPage;

  /**
   * Filter numbers may repeat between users, so the address has to be part of the key.
   */
  static primaryKeys() {
    return ['id', 'userEmail'];
  }

  static syncColumns() {
    return [...FIELDS, 'filter'];
  }

  static fromDto(dto: StoredFilterDto): StoredFilterEntity {
    return rowOf(StoredFilterEntity, {
      ...pick(dto, ['id', ...FIELDS]),
      userEmail: Lib.userEmail,
      filter: toJson(dto.filter),
    });
  }

  static fromDtos(dtos: readonly StoredFilterDto[]): StoredFilterEntity[] {
    // The method can be passed on its own because it names its class and does not use `this`.
    return dtos.map(StoredFilterEntity.fromDto);
  }

  toDto(): StoredFilterDto {
    // Text that is not valid JSON makes this throw, and with it the reading of the record.
    return { ...pick(this, ['id', ...FIELDS]), filter: JSON.parse(this.filter) };
  }
}
