/*
 * Turns the fields that animals, devices and groups have in common into one table row and back.
 * The row is keyed by an item id made from the kind and the number, and the factories for full
 * rows all end in `fromDto`. On the way out, `toDto` joins the row with the signed-in user's
 * share, which supplies the label and the role and decides whether a share list is read. A caller
 * that has loaded shares for a whole list can pass them in to save the queries.
 */
import type { AnimalDto } from '#common/records/items/animal';
import type { DeploymentDto } from '#common/records/items/deployment';
import type { ItemDto } from '#common/records/items/item';
import type { RequestedShareDto, ShareDto } from '#common/records/items/share';
import { ConvertUtil } from '#desktop/support/convert.util';
import { SelectRowsQuery } from '../../queries/select-rows.query';
import { SelectShareQuery } from '../../queries/select/select-share.query';
import { Column, Table } from '../../schema/decorators';
import { fromJson, toJson } from '../json-column';
import { orNull, present, rowOf } from '../row-fields';
import { idOfItem, type ItemKind } from './item-kind';
import { ShareEntity } from './share.entity';

type ItemPart = Omit<ItemDto, 'id'> & Pick<AnimalDto, 'accessOnlyFromCollar'>;
type DeployedAnimal = Pick<DeploymentDto, 'animalId' | 'animalName'>;

/**
 * Inserts and updates both build on these columns. The id stays out, since an update must not
 * touch the key.
 */
const columnsOf = ({ name, description, requestedShares }: Omit<ItemDto, 'id'>) => ({
  name,
  description,
  requestedShares: toJson(requestedShares),
});

/** What all animals, devices and groups share. */
@Table('item_entity')
export class ItemEntity {
  /** The item id, such as "collar_12". */
  @Column('text') id!: string;
  @Column('text') name?: string;
  @Column('text') description?: string;
  @Column('text') requestedShares?: string;

  static syncColumns() {
    return ['name', 'description', 'requestedShares'];
  }

  static fromDto(kind: ItemKind, dto: ItemDto): ItemEntity {
    return rowOf(ItemEntity, { id: idOfItem(kind, dto.id), ...columnsOf(dto) });
  }

  static fromDtos(kind: ItemKind, dtos: readonly ItemDto[]): ItemEntity[] {
    return dtos.map((dto) => ItemEntity.fromDto(kind, dto));
  }

  static fromId(kind: ItemKind, id: number): ItemEntity {
    return ItemEntity.fromDto(kind, { id });
  }

  static fromIds(kind: ItemKind, ids: readonly number[]): ItemEntity[] {
    return ids.map((id) => ItemEntity.fromId(kind, id));
  }

  static fromDeploymentAnimalDto({ animalId, animalName }: DeployedAnimal): ItemEntity {
    return ItemEntity.fromDto('animal', { id: animalId, name: animalName });
  }

  /** One row for each animal, named after its first deployment. */
  static fromDeploymentAnimalDtos(dtos: readonly DeployedAnimal[]): ItemEntity[] {
    // The method can be handed over unbound because it names `ItemEntity` instead of using `this`.
    return ConvertUtil.toUniqueByKey(dtos, 'animalId').map(ItemEntity.fromDeploymentAnimalDto);
  }

  static fromCollarIdDto({ collarId }: Pick<DeploymentDto, 'collarId'>): ItemEntity {
    return ItemEntity.fromId('collar', collarId);
  }

  static fromCollarIdDtos(dtos: readonly { collarId?: number }[]): ItemEntity[] {
    // A missing collar number becomes an empty list, which `flatMap` drops, and the set removes
    // repeats: 12, none, 12 and 5 give two rows, for 12 and 5.
    return ItemEntity.fromIds('collar', [...new Set(dtos.flatMap(({ collarId }) => collarId ?? []))]);
  }

  static updateFromDto(dto: Omit<ItemDto, 'id'>) {
    return orNull(columnsOf(dto));
  }

  /** The item's part of its kind's record. Reads the own share and the share list unless they are given. */
  async toDto(share?: ShareEntity, shareDtos?: ShareDto[]): Promise<ItemPart> {
    // Giving `shareDtos` alone does not save this query, because the label and the role come from
    // the own share.
    const own = share ?? (await this.ownShare());
    // The role is taken from the share's own `toDto`, which shows an animal reader as a reader.
    // `accessOnlyFromCollar` compares the raw role instead, so it is where the difference
    // survives; for devices and groups it stays undefined.
    return present({
      name: this.name,
      description: this.description,
      label: own?.label,
      role: own?.toDto().role,
      shares: shareDtos ?? (own ? await this.visibleShares(own) : []),
      requestedShares: fromJson<RequestedShareDto[]>(this.requestedShares),
      accessOnlyFromCollar: this.id.startsWith('animal_') ? own?.role === 'ANIMAL_READER' : undefined,
    });
  }

  /** The signed-in user's share of this item. */
  ownShare(): Promise<ShareEntity | undefined> {
    return SelectRowsQuery.ownById(ShareEntity, this.id);
  }

  private async visibleShares(own: ShareEntity): Promise<ShareDto[]> {
    // The own role goes along because an animal reader may see only the managers and themselves.
    return SelectShareQuery.toDtos(await SelectRowsQuery.lazyById(ShareEntity, this.id), own.role);
  }
}
