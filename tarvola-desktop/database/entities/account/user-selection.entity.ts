import type { UserSelectionDto } from '#common/records/account/user';
import { ConvertUtil } from '#desktop/support/convert.util';
import { Lib } from '#desktop/support/lib';
import { Column, Table } from '../../schema/decorators';
import { orNull, rowOf } from '../row-fields';

const columnsOf = (dto: UserSelectionDto) => ({
  ids: ConvertUtil.do(dto.selectedTreeviewNodes, (nodes) => nodes.join()),
  collarGroupId: dto.selectedCollarGroupId,
  animalGroupId: dto.selectedAnimalGroupId,
  tab: dto.selectedTreeviewTab,
});

@Table('user_selection_entity')
export class UserSelectionEntity {
  @Column('text') userEmail!: string;
  @Column('text') ids?: string | null;
  @Column('integer') collarGroupId?: number | null;
  @Column('integer') animalGroupId?: number | null;
  /** No record has a field for it. */
  @Column('integer') trapGroupId?: number;
  @Column('text') tab?: string | null;
  @Column('boolean') doUpload!: boolean;

  static syncColumns() {
    return ['ids', 'collarGroupId', 'animalGroupId', 'trapGroupId', 'tab', 'doUpload'];
  }

  static fromDto(dto: UserSelectionDto): UserSelectionEntity {
    return rowOf(UserSelectionEntity, { ...columnsOf(dto), userEmail: Lib.userEmail, doUpload: false });
  }

  /** The pages change one field at a time: what the record lacks stays, and only null empties a column. */
  static updateFromDto(dto: UserSelectionDto) {
    return columnsOf(dto);
  }

  /** Empty fields stay in this record, as null. */
  toDto(): UserSelectionDto {
    return orNull({
      selectedTreeviewNodes: ConvertUtil.stringToNumberArray(this.ids),
      selectedCollarGroupId: this.collarGroupId,
      selectedAnimalGroupId: this.animalGroupId,
      selectedTreeviewTab: this.tab,
    });
  }
}
