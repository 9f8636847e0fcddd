import type { GroupTarget } from '#common/channel/item-help-generic';
import type { GroupDto } from '#common/records/items/item';
import { BelongsTo, Column, ManyToMany, Table } from '../../schema/decorators';
import { CollarEntity } from '../devices/collar.entity';
import { TrapEntity } from '../devices/trap.entity';
import { rowOf } from '../row-fields';
import { AnimalEntity } from './animal.entity';
import { idOfItem } from './item-kind';
import { ItemEntity } from './item.entity';

const memberTable = (member: string) => ({
  table: `${member}_group_entity_members_${member}_entity`,
  ownColumn: `${member}GroupEntityId`,
  targetColumn: `${member}EntityId`,
});

/** Inserting a group row does not write its `members`; the relation statements do. */
export abstract class AbstractGroupEntity {
  declare static readonly target: GroupTarget;

  @Column('integer') id!: number;
  @Column('text') itemId!: string;
  @BelongsTo(() => ItemEntity, 'itemId') item!: ItemEntity;
  abstract members?: { id: number }[];

  static syncColumns(): string[] {
    return [];
  }

  static joinColumns() {
    return ['members', 'item'];
  }

  static relationColumn() {
    return 'members';
  }

  static fromDto({ id, membersIds }: GroupDto): AbstractGroupEntity {
    const members = membersIds?.map((memberId) => ({ id: memberId }));
    return rowOf<AbstractGroupEntity>(this, { id, itemId: idOfItem(this, id), members });
  }

  static fromDtos(dtos: readonly GroupDto[]): AbstractGroupEntity[] {
    return dtos.map((dto) => this.fromDto(dto));
  }

  static fromId(id: number): AbstractGroupEntity {
    return this.fromDto({ id });
  }

  static fromIds(ids: readonly number[]): AbstractGroupEntity[] {
    return ids.map((id) => this.fromId(id));
  }

  async toDto(): Promise<GroupDto> {
    return { id: this.id, ...(await this.item.toDto()), membersIds: this.members?.map(({ id }) => id) ?? [] };
  }
}

@Table('animal_group_entity')
export class AnimalGroupEntity extends AbstractGroupEntity {
  static override readonly target = 'animalGroup';

  @ManyToMany(() => AnimalEntity, memberTable('animal')) members?: AnimalEntity[];

  static toMember(): typeof AnimalEntity {
    return AnimalEntity;
  }
}

@Table('collar_group_entity')
export class CollarGroupEntity extends AbstractGroupEntity {
  static override readonly target = 'collarGroup';

  @ManyToMany(() => CollarEntity, memberTable('collar')) members?: CollarEntity[];

  static toMember(): typeof CollarEntity {
    return CollarEntity;
  }
}

@Table('trap_group_entity')
export class TrapGroupEntity extends AbstractGroupEntity {
  static override readonly target = 'trapGroup';

  @ManyToMany(() => TrapEntity, memberTable('trap')) members?: TrapEntity[];

  static toMember(): typeof TrapEntity {
    return TrapEntity;
  }
}
