import type { CatalogueEntryDto } from '#common/records/catalogue/catalogue-entry';
import { Column } from '../../schema/decorators';

/** The class and type of a device about which nothing is known. They are stored, but never handed out. */
export const UNKNOWN_ID = 'UNKNOWN';

/** A catalogue row that the cloud knows by `id` and that devices report by `identifier`. */
export abstract class AbstractBaseIdEntity {
  @Column('text') id!: string;
  @Column('text') name!: string;
  @Column('integer') identifier!: number;
  @Column('boolean') isDeleted?: boolean;

  static baseIdSyncColumns(): string[] {
    return ['identifier', 'name', 'isDeleted'];
  }

  protected static baseIdColumnsOf({ id, name, identifier }: CatalogueEntryDto) {
    return { id, name, identifier, isDeleted: false };
  }

  baseIdToDto(): CatalogueEntryDto {
    return { id: this.id, name: this.name, identifier: this.identifier };
  }
}
