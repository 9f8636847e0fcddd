import type { AnyItemDto } from '#common/records/items/any-item';
import type { ItemDto } from '#common/records/items/item';
import type { ShareDto } from '#common/records/items/share';
import { RoleEnum } from '#common/records/role';
import { Lib } from '#desktop/support/lib';
import { BelongsTo, Column, Table } from '../../schema/decorators';
import type { ChangeSet } from '../../schema/row-class';
import { orNull, pick, rowOf } from '../row-fields';
import { idOfItem, type ItemKind, targetOf } from './item-kind';
import { ItemEntity } from './item.entity';

/** The fields of an item record that belong to the signed-in user's share. */
type OwnShareFields = Pick<AnyItemDto, 'role' | 'label' | 'colorRgbCode' | 'accessOnlyFromCollar'>;

const PERSONAL_FIELDS = ['label', 'colorRgbCode'] as const;

/** One user's role on one item. The signed-in user's rows also hold their notes and colour. */
@Table('share_entity')
export class ShareEntity {
  @Column('text') composite!: string;
  /** In lower case, as the user table keys it. */
  @Column('text') userEmail!: string;
  /** The item id. */
  @Column('text') id!: string;
  @Column('text', { default: RoleEnum.READER }) role!: RoleEnum;
  @Column('text') label?: string;
  @Column('text') colorRgbCode?: string;
  @BelongsTo(() => ItemEntity, 'id') item!: ItemEntity;

  static syncColumns() {
    return ['label', 'role', 'colorRgbCode'];
  }

  static joinColumns() {
    return ['item'];
  }

  /** A share record gives that user's row; an item record gives the signed-in user's. */
  static fromDto(kind: ItemKind, dto: ShareDto | OwnShareFields, id: number): ShareEntity {
    if ('email' in dto) {
      return rowOf(ShareEntity, { ...keyOf(dto.email, kind, id), role: dto.role });
    }
    const isAnimalReader = targetOf(kind) === 'animal' && dto.accessOnlyFromCollar;
    return rowOf(ShareEntity, {
      ...keyOf(Lib.userEmail, kind, id),
      ...pick(dto, PERSONAL_FIELDS),
      role: isAnimalReader ? RoleEnum.ANIMAL_READER : dto.role,
    });
  }

  static fromDtos(kind: ItemKind, dtos: readonly (ShareDto | OwnShareFields)[], id: number): ShareEntity[] {
    return dtos.map((dto) => ShareEntity.fromDto(kind, dto, id));
  }

  static fromItemDto(kind: ItemKind, dto: AnyItemDto): ShareEntity {
    return ShareEntity.fromDto(kind, dto, dto.id);
  }

  static fromItemDtos(kind: ItemKind, dtos: readonly AnyItemDto[]): ShareEntity[] {
    return dtos.map((dto) => ShareEntity.fromItemDto(kind, dto));
  }

  /** The rows of everybody else in the item's share list. */
  static otherFromItemDto(kind: ItemKind, { id, shares }: ItemDto): ShareEntity[] {
    const ownEmail = Lib.userEmail.toLowerCase();
    return ShareEntity.fromDtos(kind, shares ?? [], id).filter(({ userEmail }) => userEmail !== ownEmail);
  }

  static otherFromItemDtos(kind: ItemKind, dtos: readonly ItemDto[]): ShareEntity[] {
    return dtos.flatMap((dto) => ShareEntity.otherFromItemDto(kind, dto));
  }

  /** A share record changes the role; an item record the notes and the colour. */
  static updateFromDto(dto: ShareDto | OwnShareFields): ChangeSet<ShareEntity> {
    return 'email' in dto ? { role: dto.role } : orNull(pick(dto, PERSONAL_FIELDS));
  }

  /** Nobody outside the database knows animal readers: they appear as readers. */
  toDto(): Required<ShareDto> {
    return { email: this.userEmail, role: this.role === RoleEnum.ANIMAL_READER ? RoleEnum.READER : this.role };
  }
}

function keyOf(email: string, kind: ItemKind, itemNumber: number) {
  const userEmail = email.toLowerCase();
  const id = idOfItem(kind, itemNumber);
  return { composite: userEmail + id, userEmail, id };
}
