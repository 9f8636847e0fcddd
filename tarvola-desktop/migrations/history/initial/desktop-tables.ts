/*
 * Describes three tables: devices with a flag that turns off their sync, settings stored per user,
 * and the latest read for a device and data type. The result is a plain list that the initial
 * schema spreads into its own.
 */
import { bigint, boolean, integer, required, text, varchar } from '../../schema/column';
import { foreignKey, primaryKey, type Table } from '../../schema/table';

/**
 * In `desktop_preferences_entity` the email is both primary key and foreign key, so a user has at
 * most one row and must exist in `user_entity`. A 2025 revision drops this table after creating
 * single-row ones, yet it has to stay here, because that step needs a table to drop.
 */
export const desktopTables: Table[] = [
  {
    name: 'desktop_device_entity',
    primaryKey: primaryKey('PK_2c7a6698e8d5f2e4073f8f836d3', 'composite'),
    columns: {
      composite: required(varchar),
      id: required(integer),
      deviceTypeId: varchar,
      disableSync: required(boolean),
    },
  },
  {
    name: 'desktop_preferences_entity',
    primaryKey: primaryKey('PK_5a2c38ecea99f0edc71f963dc1c', 'userEmail'),
    columns: {
      userEmail: required(varchar),
      hideFirmwareUpdateDialog: boolean,
      databaseType: varchar,
      pgPort: integer,
      pgDatabase: varchar,
      pgUsername: varchar,
      pgPassword: varchar,
      pgHost: varchar,
      motionBinPath: required(varchar),
    },
    foreignKeys: {
      FK_5a2c38ecea99f0edc71f963dc1c: foreignKey('userEmail', 'user_entity', 'userEmail'),
    },
  },
  {
    name: 'read_data_local_entity',
    primaryKey: primaryKey('PK_38c97587b466daf511b99c5144f', 'composite'),
    columns: {
      composite: required(varchar),
      deviceId: required(bigint),
      type: required(text),
      duration: integer,
      latestRead: varchar,
    },
  },
];
