/*
 * Builds the link tables that put animals, collars and traps into groups. One function derives the
 * table and column names from the item kind, and the list supplies the constraint and index names,
 * which cannot be derived.
 */
import { integer, required } from '../../schema/column';
import { foreignKey, primaryKey, type Table } from '../../schema/table';

type ColumnNames = Record<'group' | 'member', { foreignKey: string; index: string }>;

/**
 * For `collar` this gives the table `collar_group_entity_members_collar_entity` with the columns
 * `collarGroupEntityId` and `collarEntityId`. The kind must therefore be the exact prefix of both
 * tables it refers to.
 */
function memberTable(itemKind: string, keyName: string, { group, member }: ColumnNames): Table {
  const groupColumn = `${itemKind}GroupEntityId`;
  const memberColumn = `${itemKind}EntityId`;
  // The key covers both columns, so a member can be in many groups but only once in each. As the
  // key starts with the group, the member column needs its own index for a quick search by member.
  return {
    name: `${itemKind}_group_entity_members_${itemKind}_entity`,
    primaryKey: primaryKey(keyName, groupColumn, memberColumn),
    columns: { [groupColumn]: required(integer), [memberColumn]: required(integer) },
    foreignKeys: {
      [group.foreignKey]: { ...foreignKey(groupColumn, `${itemKind}_group_entity`), cascade: true },
      [member.foreignKey]: { ...foreignKey(memberColumn, `${itemKind}_entity`), cascade: true },
    },
    indexes: { [group.index]: [groupColumn], [member.index]: [memberColumn] },
  };
}

export const memberTables: Table[] = [
  memberTable('animal', 'PK_734e6d0e423521a5a6a1f142dc7', {
    group: { foreignKey: 'FK_5b4eea6dcc348d4eb94489a3632', index: 'IDX_5b4eea6dcc348d4eb94489a363' },
    member: { foreignKey: 'FK_7b4b125c659e37f4c9694960def', index: 'IDX_7b4b125c659e37f4c9694960de' },
  }),
  memberTable('collar', 'PK_b927ac2e37887239413c38801d9', {
    group: { foreignKey: 'FK_008db491f18c4a797790a89c242', index: 'IDX_008db491f18c4a797790a89c24' },
    member: { foreignKey: 'FK_10c2a5a2e4ef0bb52575dc74807', index: 'IDX_10c2a5a2e4ef0bb52575dc7480' },
  }),
  memberTable('trap', 'PK_58a1b01a83ff5ac2249979bdedc', {
    group: { foreignKey: 'FK_c023a1983d30e5c653d6572a092', index: 'IDX_c023a1983d30e5c653d6572a09' },
    member: { foreignKey: 'FK_1a538f4a58b9f1c962b19f3b7d2', index: 'IDX_1a538f4a58b9f1c962b19f3b7d' },
  }),
];
