/*
 * Describes two groups of tables for the exchange with the cloud: markers that record what has
 * been downloaded, and queues of changes that wait to be uploaded. The queues share their leading
 * columns and are tied to a user, while the markers have no foreign keys.
 */
import { bigint, boolean, type Columns, integer, required, text, varchar } from '../../schema/column';
import { foreignKey, primaryKey, type Table } from '../../schema/table';

/**
 * Three markers hold a required `gtId` beside the row's identity. `parameter_download_entity` has
 * only its key, so the presence of a version is all it can record. Deployments are keyed by
 * `composite` rather than `id`, which lets several rows carry the same `id`.
 */
export const downloadMarkerTables: Table[] = [
  {
    name: 'collar_download_entity',
    primaryKey: primaryKey('PK_0499d274321749e16e7c838c349', 'id'),
    columns: { id: required(integer), gtId: required(bigint) },
  },
  {
    name: 'deployment_download_entity',
    primaryKey: primaryKey('PK_120096b45a0182c6da0141c2049', 'composite'),
    columns: {
      composite: required(varchar),
      id: required(integer),
      startDate: required(bigint),
      endDate: bigint,
      gtId: required(bigint),
    },
  },
  {
    name: 'parameter_download_entity',
    primaryKey: primaryKey('PK_693617bbb3224ce9252aef7ce1b', 'version'),
    columns: { version: required(varchar) },
  },
  {
    name: 'trap_download_entity',
    primaryKey: primaryKey('PK_35c828adc0e19aa76f04c97ce75', 'id'),
    columns: { id: required(integer), gtId: required(bigint) },
  },
];

/**
 * `time` is the primary key in each queue table, so two entries in one table cannot have the same
 * time. `id` is not unique, so several changes to one object can wait side by side.
 */
const queueColumns: Columns = { time: required(bigint), id: required(integer), userEmail: required(varchar) };

/**
 * Shared as one object by the read and write command tables, so the two always have the same
 * columns. Only the target is required among those added here.
 */
const commandColumns: Columns = {
  ...queueColumns,
  parameterDataListString: varchar,
  schedulesString: varchar,
  virtualFenceRulesString: varchar,
  targetString: required(text),
};

/**
 * Each table needs its own name for the same foreign key to `user_entity`, because constraint
 * names are fixed per table. That key means an entry can be queued only for a stored user.
 */
export const uploadQueueTables: Table[] = [
  {
    name: 'deployment_upload_entity',
    primaryKey: primaryKey('PK_618f4eb2f25e1f47b42bba10a0e', 'time'),
    columns: {
      ...queueColumns,
      action: required(text),
      dtoString: varchar,
    },
    foreignKeys: {
      FK_79faec3790e94ba902c134efde4: foreignKey('userEmail', 'user_entity', 'userEmail'),
    },
  },
  {
    name: 'item_upload_entity',
    primaryKey: primaryKey('PK_605ff960fabfcd4e70285e9d0d8', 'time'),
    columns: {
      ...queueColumns,
      action: required(text),
      targetString: required(text),
      dtoString: varchar,
    },
    foreignKeys: {
      FK_e448a6e7c460e2be186d26bbbaa: foreignKey('userEmail', 'user_entity', 'userEmail'),
    },
  },
  {
    name: 'read_command_upload_entity',
    primaryKey: primaryKey('PK_f76e7c69b7980d1636f424b5525', 'time'),
    columns: commandColumns,
    foreignKeys: {
      FK_f8d8f74d9fc253314b71089e9c6: foreignKey('userEmail', 'user_entity', 'userEmail'),
    },
  },
  {
    name: 'share_upload_entity',
    primaryKey: primaryKey('PK_217a5b9121b1d75ac15e559fe74', 'time'),
    columns: {
      ...queueColumns,
      action: required(text),
      targetString: required(text),
      keepAccess: boolean,
      dtosString: varchar,
    },
    foreignKeys: {
      FK_aaf1bc8793654e59615b4e6d20c: foreignKey('userEmail', 'user_entity', 'userEmail'),
    },
  },
  {
    name: 'write_command_upload_entity',
    primaryKey: primaryKey('PK_77fa16a822e4dcf4fc64a17254d', 'time'),
    columns: commandColumns,
    foreignKeys: {
      FK_959583677f9ac6a89890f1ca623: foreignKey('userEmail', 'user_entity', 'userEmail'),
    },
  },
];
