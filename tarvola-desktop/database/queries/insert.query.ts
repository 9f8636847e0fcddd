import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { DeploymentDto } from '#common/records/items/deployment';
import type { ItemClass } from '../help/item.help';
import { InsertRowsQuery } from './insert-rows.query';
import { InsertCustomQuery } from './write/insert-custom.query';

/** The entry for storing rows and records. */
export class InsertQuery extends InsertRowsQuery {
  static readonly itemDtos = InsertCustomQuery.itemDtos;
  static readonly scheduleDto = InsertCustomQuery.scheduleDto;
  static readonly virtualFenceDtos = InsertCustomQuery.virtualFenceDtos;
  static readonly deploymentDtos = InsertCustomQuery.deploymentDtos;
  static readonly localEvents = InsertCustomQuery.localEvents;

  static itemDto(kind: ItemClass | ItemTarget, dto: AnyItemDto): Promise<void> {
    return InsertCustomQuery.itemDtos(kind, [dto]);
  }

  static deploymentDto(dto: DeploymentDto): Promise<void> {
    return InsertCustomQuery.deploymentDtos([dto]);
  }
}
