import type { ItemTarget } from '#common/records/enumerations/item';
import type { DeploymentDto } from '#common/records/items/deployment';
import type { ShareDto } from '#common/records/items/share';
import { itemIdOf } from '../../help/item-id';
import type { RowClass } from '../../schema/row-class';
import type { ShareEntity } from './share.entity';

/** A kind of item, named by its word or by its row class. */
export type ItemKind = ItemTarget | (RowClass & { readonly target?: ItemTarget });

/** What a list has read for all its items at once, so that converting one of them reads nothing. */
export interface ItemRelatedData {
  share?: ShareEntity;
  shareDtos?: ShareDto[];
  deployments?: DeploymentDto[];
}

/** A class that is no item kind counts as an animal. */
export function targetOf(kind: ItemKind): ItemTarget {
  return typeof kind === 'string' ? kind : (kind.target ?? 'animal');
}

export function idOfItem(kind: ItemKind, id: number): string {
  return itemIdOf(targetOf(kind), id);
}
