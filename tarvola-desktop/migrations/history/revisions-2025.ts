/*
 * Lists the schema changes that follow the first release, in the order in which they build on each
 * other. Each revision carries a step name for both SQLite and PostgreSQL and one or more changes
 * that apply in sequence. Later entries depend on earlier ones: the column
 * `shareAnimalWithDeployedCollarUsers` is added to `item_upload_entity` first and only then
 * renamed to `queryFlag`, so moving the rename forward would leave it without a column. Within a
 * revision the order counts too, as `animal_species_entity` and the column `animalSpeciesId` must
 * exist before the foreign key that joins them.
 */
import { byKind } from '../schema/change';
import { boolean, type Column, integer, required, text, varchar } from '../schema/column';
import { foreignKey, primaryKey } from '../schema/table';
import {
  addColumns,
  addForeignKeys,
  createTables,
  dropColumns,
  dropForeignKeys,
  dropTable,
  renameColumn,
  retypeColumns,
} from '../schema/table-changes';
import type { Revision } from './revision';

/**
 * Meant for tables that hold one row for the whole program, here the database settings and the
 * window. An insert that leaves out `id` gets 1, and because `id` is the primary key, a second
 * such insert fails instead of adding a row. The default alone does not forbid other keys: an
 * insert that gives `id` as 2 would be accepted, so code that writes to these tables should leave
 * the key out or use 1. The spread copies the required integer column, so the default stays with
 * this one description.
 */
const singleRowKey: Column = { ...required(integer), defaultValue: 1 };

/** Databases have recorded these names, typing errors and all; a corrected name would run its step again. */
export const revisions2025: Revision[] = [
  {
    sqlite: 'AddColumnParsedListSqlite1745495784082',
    postgres: 'AddColumnParsedListPostgres1745495798547',
    changes: [addColumns('parameter_config_entity', { parsedList: text })],
  },
  {
    sqlite: 'DesktopWindowSqlite1747051565907',
    postgres: 'DesktopWindowPostgres1747051717584',
    changes: [
      createTables({
        name: 'desktop_database_entity',
        primaryKey: primaryKey('PK_7494d9c1b8c1a19e398231ff896', 'id'),
        columns: {
          id: singleRowKey,
          databaseType: varchar,
          pgPort: integer,
          pgDatabase: varchar,
          pgUsername: varchar,
          pgPassword: varchar,
          pgHost: varchar,
          motionBinPath: required(varchar),
        },
      }),
      createTables({
        name: 'desktop_window_entity',
        primaryKey: primaryKey('PK_69b3e8cae3d273d57ce3718a9e6', 'id'),
        columns: { id: singleRowKey, width: integer, height: integer, x: integer, y: integer, isMaximized: boolean },
      }),
      byKind({ postgres: dropForeignKeys('desktop_preferences_entity') }),
      dropTable('desktop_preferences_entity'),
    ],
  },
  {
    sqlite: 'AddParameterAdvancedSqlite1747129633352',
    postgres: 'AddParameterAdvancedPostgres1747129712549',
    changes: [addColumns('parameter_entity', { advanced: boolean })],
  },
  {
    sqlite: 'AddedEsriUrlSqlite1748435695736',
    postgres: 'AddedEsriUrlPostgres1748435986587',
    changes: [
      createTables({
        name: 'esri_entity',
        primaryKey: primaryKey('PK_a427442787ed4e753e84f5bf49b', 'userEmail'),
        columns: { userEmail: required(varchar), url: varchar, deviceIds: varchar },
        foreignKeys: { FK_a427442787ed4e753e84f5bf49b: foreignKey('userEmail', 'user_entity', 'userEmail') },
      }),
    ],
  },
  {
    sqlite: 'FirmwareAddedIsDeletedSqlite1749567311645',
    postgres: 'FirmwareAddedisDeletedPostgres1749567383951',
    changes: [addColumns('firmware_version_entity', { isDeleted: boolean })],
  },
  {
    sqlite: 'NewDeploymentAnimalFieldsSqlite1750767329185',
    postgres: 'NewDeploymentAnimalFieldsPostgres1750767373127',
    changes: [
      dropColumns('deployment_entity', 'endReason'),
      addColumns('animal_entity', { dateOfBirth: varchar, dateOfDeath: varchar, deathComment: varchar }),
      addColumns('deployment_entity', {
        wildlifeAccess: boolean,
        age: text,
        weight: integer,
        startLatitude: integer,
        startLongitude: integer,
        startPerson: varchar,
        endLatitude: integer,
        endLongitude: integer,
        endPerson: varchar,
        endType: text,
      }),
    ],
  },
  {
    sqlite: 'AddedFieldShareAnimalWithDeployedCollarUsersSqlite1751354861505',
    postgres: 'AddedFieldShareAnimalWithDeployedCollarUsersPostgres1751354895331',
    changes: [addColumns('item_upload_entity', { shareAnimalWithDeployedCollarUsers: boolean })],
  },
  {
    sqlite: 'AddedNetworkStatusToAnimalSqlite1751551387730',
    postgres: 'AddedNetworkStatusToAnimalPostgres1751551408113',
    changes: [addColumns('animal_entity', { networkStatus: text })],
  },
  {
    sqlite: 'AddedConfirmDeleteionFieldSqlite1751557775318',
    postgres: 'AddedConfirmDeletionFieldPostgres1751557804611',
    changes: [addColumns('deployment_upload_entity', { confirmAnimalDeletion: boolean })],
  },
  {
    sqlite: 'AddedAnimalSpeciesSqlite1751889797643',
    postgres: 'AddedAnimalSpeciesPostgres1751889818302',
    changes: [
      createTables({
        name: 'animal_species_entity',
        primaryKey: primaryKey('PK_69d729d7dbcb6ed6dee47c8304b', 'id'),
        columns: {
          id: required(varchar),
          english: varchar,
          latin: varchar,
          german: varchar,
          tag: varchar,
          comment: varchar,
          isDeprecated: boolean,
          oldDenotations: varchar,
          animalFeatureTypes: varchar,
        },
      }),
      addColumns('animal_entity', { animalSpeciesId: varchar }),
      addForeignKeys('animal_entity', {
        FK_b6595535cb60622c3af1807e008: foreignKey('animalSpeciesId', 'animal_species_entity'),
      }),
    ],
  },
  {
    sqlite: 'AddedCollarIdToDropOffTableSqlite1753800534176',
    postgres: 'AddedCollarIdToDropOffTablePostgres1753800763015',
    changes: [addColumns('drop_off_entity', { collarId: integer })],
  },
  {
    sqlite: 'UpdatedfirmwareVersionSqlite1753951871514',
    postgres: 'UpdatedFirmwareVersionPostgres1753951898104',
    changes: [
      dropColumns('bootloader_version_entity', 'creationDate', 'releaseDescription', 'otherChanges'),
      dropColumns(
        'firmware_version_entity',
        'creationDate',
        'releaseDescription',
        'otherChanges',
        'binaryUploadDate',
        'releaseForCustomer',
      ),
      addColumns('firmware_version_entity', { availableDeviceFeatures: varchar }),
    ],
  },
  {
    sqlite: 'RemovedUiConfigFromParameterSqlite1754579845764',
    postgres: 'RemovedUiConfigFromParameterPostgres1754579873763',
    changes: [dropColumns('parameter_entity', 'remoteCommandUiConfig')],
  },
  {
    sqlite: 'AddedNetworkStatusRequestedSqlite1756737636185',
    postgres: 'AddedNetworkStatusRequestedPostgres1756737670382',
    changes: [
      addColumns('collar_entity', { airtimeNetworkStatusChangeRequested: text }),
      addColumns('trap_entity', { airtimeNetworkStatusChangeRequested: text }),
    ],
  },
  {
    sqlite: 'AddedIsMagXShiftToSessionSqlite1759833881762',
    postgres: 'AddedIsMagXShiftToSessionPostgres1759833919135',
    changes: [addColumns('motion_session_entity', { isMagXShift: boolean })],
  },
  {
    sqlite: 'AddedSpieciesIconSqlite1760449365958',
    postgres: 'AddedSpieciesIconPostgres1760449407820',
    changes: [addColumns('animal_species_entity', { icon: text })],
  },
  {
    sqlite: 'AddedSpieciesToggleSqlite1760455890221',
    postgres: 'AddedSpeciesTogglePostgres1760455926966',
    changes: [addColumns('user_preferences_entity', { mapSpeciesIconToggle: boolean })],
  },
  {
    sqlite: 'RenamedFlagSqlite1760964491820',
    postgres: 'RenamedFlagPostgres1760964514179',
    changes: [renameColumn('item_upload_entity', 'shareAnimalWithDeployedCollarUsers', 'queryFlag')],
  },
  {
    sqlite: 'DefaultValueSqlite1761060794030',
    postgres: 'DefaultValuePostgres1761060814097',
    changes: [
      dropColumns('parameter_config_entity', 'parsedDefaultValue'),
      dropColumns('parameter_entity', 'defaultValue'),
      retypeColumns('parameter_config_entity', { defaultValue: text }),
    ],
  },
  {
    sqlite: 'PreferencesFieldsSqlite1761581108305',
    postgres: 'PreferencesFieldsPostgres1761581130908',
    changes: [
      addColumns('user_preferences_entity', {
        mapAcquisitionTimeFrom: varchar,
        mapAcquisitionTimeTo: varchar,
        mapMostRecentAmount: integer,
        mapMostRecentUnit: varchar,
        lastReceptionSmallerXDays: integer,
        lastReceptionBiggerXDays: integer,
      }),
    ],
  },
  {
    sqlite: 'DrConfigSqlite1761830504984',
    postgres: 'DrConfigPostgres1761830520453',
    changes: [
      createTables({
        name: 'dr_calibrate_configuration_entity',
        primaryKey: primaryKey('PK_798675ad18c026b16bbb02338e2', 'name'),
        columns: { name: required(varchar), json: required(varchar) },
      }),
      addColumns('dr_calibration_entity', { creationDate: varchar }),
    ],
  },
  {
    sqlite: 'AddedLightConditionTogglePreferencesSqlite1762967924005',
    postgres: 'AddedLightConditionPreferencesTogglePostgres1762967949810',
    changes: [addColumns('user_preferences_entity', { mapLightConditionToggle: boolean })],
  },
  {
    sqlite: 'AddedSubsystemIdentifierToParameterSqlite1765469714850',
    postgres: 'AddedSubsystemIdentifierPostgres1765469743328',
    changes: [addColumns('parameter_entity', { subsystemIdentifier: integer })],
  },
];
