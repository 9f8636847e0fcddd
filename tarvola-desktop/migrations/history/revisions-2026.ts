/*
 * Lists the schema changes of 2026 in the order in which they are replayed, after the initial
 * schema and the revisions of 2025. The registry walks the list once for each dialect with one
 * description of the schema, so a change sees the tables as the entries before it left them. An
 * entry without a name for a dialect is passed over there, and its changes do not reach that
 * dialect's description. The runner sorts by the last thirteen characters of a name, so list order
 * and timestamps have to agree. Within an entry order counts too: a column is added before it is
 * filled, and renamed before it is retyped under its new name.
 */
import { byKind, type Change, inOrder, statement } from '../schema/change';
import { bigint, boolean, type Column, double, integer, required, serial, text, varchar } from '../schema/column';
import { foreignKey, primaryKey } from '../schema/table';
import {
  addColumns,
  createIndex,
  createTables,
  dropColumns,
  renameColumn,
  retypeColumns,
  widenColumns,
} from '../schema/table-changes';
import { fillFixTimes, fillSessionDurations, swapLocalActivityChannels } from './data-changes';
import { calibrationResults, refineStepTable, segmentTable } from './dead-reckoning-tables';
import { initialTables } from './initial-schema';
import type { Revision } from './revision';

/** The cloud's numbers have 64 bits, which only SQLite's integers hold. */
const isTooNarrow = ([column, { type, autoNumbered }]: [string, Column]): boolean =>
  type === 'integer' && !autoNumbered && /^id([A-Z]|$)|Id$/.test(column);

/**
 * Widens the number columns of the tables that `isMeant` accepts, or of all tables when it is left
 * out. Which columns those are is decided during the replay and not when the list is built. The
 * per-table steps at the end of the list take their timestamp from the table's position: the first
 * match gets 1798531200000, the fourth 1798531200003. A table added to or moved within the initial
 * ones would therefore shift released names, and the positions have to stay below 100 to sort
 * before the closing step.
 */
const widenNumbers =
  (isMeant = (_table: string) => true): Change =>
  (schema, dialect) => {
    // The builders are only collected here, and none of them runs before the whole description has
    // been read. A table that the initial schema had but a later revision took away is not found
    // in the description, so its step contributes no change instead of naming a missing table.
    const changes = [...schema.values()].flatMap(({ name, columns }) => {
      // Both the type and the name have to fit. Of the seven columns of `stored_filter_entity`
      // only `id` passes: it is an integer and its name is exactly `id`. `pcbTypeId` has a fitting
      // name but is a varchar, and `refineCount` is an integer whose name does not fit. A column
      // that an earlier step widened is no longer an integer, so the closing step, which accepts
      // every table, picks up just what the steps for single tables left, such as
      // `stored_filter_entity`, which came after the initial schema.
      const numbers = Object.entries(columns).filter(isTooNarrow);
      // Only the type is replaced. The rest of the definition is copied, so a required column
      // stays required and keeps its default: `{ type: 'integer', notNull: true }` turns into the
      // same object with the type of `bigint`. Using `bigint` itself in its place would lose
      // `notNull`. The copy also matters because the original object still belongs to the
      // description, which has to show the old shape until the change is applied.
      const widened = numbers.map(([column, definition]) => [column, { ...definition, type: bigint.type }]);
      // A table that is not meant, or has nothing to widen, yields an empty array, which `flatMap`
      // drops, so no change without columns is built. For the others the pairs become an object
      // again, the form in which `widenColumns` is called elsewhere in this list, for instance `{
      // factor: double }`. All columns of one table go into a single call, so a table with three
      // such numbers gives one change and not three.
      return isMeant(name) && numbers.length > 0 ? [widenColumns(name, Object.fromEntries(widened))] : [];
    });
    // The combined change is applied at once, since the caller already expects its result: the
    // registry reads `up` and `down` from it. Passing on the same `schema` keeps the description
    // in step with the statements, which later entries rely on. In the closing step all remaining
    // tables share one transaction, so if one of them has to wait for another account, the whole
    // step is rolled back and tried again at a later start.
    return inOrder(...changes)(schema, dialect);
  };

/** Released revisions never change. A new one goes last, with timestamps above all the others. */
export const revisions2026: Revision[] = [
  {
    sqlite: 'PcbTypeIdSqlite1768296260736',
    postgres: 'PcbTypeIdPostgres1768296278498',
    changes: [addColumns('device_entity', { pcbTypeId: varchar })],
  },
  {
    sqlite: 'ScanTimestampSqlite1771932146718',
    postgres: 'ScanTimestampPostgres1771932033306',
    changes: [
      renameColumn('motion_bin_entity', 'scanned', 'scanTimestamp'),
      retypeColumns('motion_bin_entity', { scanTimestamp: bigint }),
    ],
  },
  {
    sqlite: 'AddedUploadFlagSqlite1775032379557',
    postgres: 'AddedUploadFlagPostgres1775032414005',
    changes: [addColumns('collar_download_entity', { doUpload: boolean })],
  },
  {
    sqlite: 'ParameterUserAccessPropertySqlite1776079651264',
    postgres: 'ParameterUserAccessProprtyPostgres1776079820526',
    changes: [
      dropColumns('parameter_entity', 'userAccess'),
      addColumns('parameter_config_entity', { userAccess: text }),
    ],
  },
  {
    sqlite: 'StoredFiltersSqlite1776686485714',
    postgres: 'StoredFiltersPostgres1776686514668',
    changes: [
      createTables({
        name: 'stored_filter_entity',
        primaryKey: primaryKey('PK_05f9818ea914887a91c86aa04f4', 'id', 'userEmail'),
        columns: {
          id: required(integer),
          userEmail: required(varchar),
          name: required(varchar),
          filter: required(varchar),
          defaultFilter: required(boolean),
          showOnDashboard: required(boolean),
          filterPage: required(varchar),
        },
        foreignKeys: { FK_128db77c9035ad9b550e8c82bb7: foreignKey('userEmail', 'user_entity', 'userEmail') },
      }),
    ],
  },
  {
    sqlite: 'DeadReckoningUpdateSqlite1779353508726',
    postgres: 'DeadReckoningUpdatePostgres1779353564480',
    changes: [
      byKind({
        sqlite: inOrder(
          createTables(segmentTable('dr_data_entity', 'PK_4d83d69394c45b35e377ba9629f')),
          // The old calibrations lose their result here and have no dates for the new required columns.
          statement('DELETE FROM "dr_calibration_entity"'),
          dropColumns('dr_calibration_entity', 'resultJson'),
          addColumns('dr_calibration_entity', {
            startDate: required(varchar),
            endDate: required(varchar),
            ...calibrationResults,
          }),
        ),
        postgres: inOrder(
          createTables(segmentTable('dr_data_postgres_entity', 'PK_bba48c51f4a4ae48cf0faa49595')),
          statement(
            'ALTER TABLE "dr_calibration_entity" DROP COLUMN IF EXISTS "refineCount"',
            'ALTER TABLE "dr_calibration_entity" ADD "refineCount" integer',
          ),
          dropColumns('dr_calibration_entity', 'resultJson'),
          addColumns('dr_calibration_entity', calibrationResults),
        ),
      }),
    ],
  },
  {
    sqlite: 'CalibrationCostSqlite1779374431460',
    changes: [addColumns('dr_calibration_entity', { cost: double, cost2: double })],
  },
  {
    sqlite: 'AddedRefineStepSqlite1779755840208',
    changes: [createTables(refineStepTable(integer, { multiplier: required(integer) }))],
  },
  {
    sqlite: 'DeadReckoningUpdateSqlite1779960355084',
    changes: [dropColumns('dr_refine_step_entity', 'multiplier')],
  },
  {
    sqlite: 'CorrectionConfigSqlite1779979215929',
    changes: [addColumns('dr_calibration_entity', { correctionConfigJson: varchar })],
  },
  {
    sqlite: 'ColumnTypeFixSqlite1779982300448',
    changes: [retypeColumns('dr_refine_step_entity', { step: required(double), set: double, value: required(double) })],
  },
  {
    sqlite: 'AddedReleaseForCustomerFlagSqlite1780495613259',
    postgres: 'AddedReleaseForCustomerFlagPostgres1780495643028',
    changes: [
      // PostgreSQL catches up with the five steps before this one.
      byKind({
        postgres: inOrder(
          createTables(refineStepTable(double)),
          addColumns('dr_calibration_entity', { cost: double, cost2: double, correctionConfigJson: varchar }),
        ),
      }),
      addColumns('firmware_version_entity', { releaseForCustomer: boolean }),
    ],
  },
  {
    sqlite: 'AddedCostPropertyToDrDataSqlite1781006820771',
    postgres: 'AddedCostPropertyToDrDataPostgres1781006847628',
    changes: [
      byKind({
        sqlite: addColumns('dr_data_entity', { cost: double }),
        postgres: addColumns('dr_data_postgres_entity', { cost: double }),
      }),
    ],
  },
  {
    sqlite: 'AddedRequestedSahresSqlite1781017124443',
    postgres: 'AddedRequestedSharesPostgres1781016554190',
    changes: [addColumns('item_entity', { requestedShares: text })],
  },
  {
    sqlite: 'AddedsecondKeySqlite1781088824754',
    postgres: 'AddedSecondKeyPostgres1781088847213',
    changes: [addColumns('dr_refine_step_entity', { secondKey: varchar, secondValue: double })],
  },
  {
    sqlite: 'AddedPositionCountToMetaDownloadSqlite1783598568861',
    postgres: 'AddedPositionCountToMetaDownloadPostgres1783598591051',
    changes: [addColumns('collar_download_entity', { positionCount: integer })],
  },
  {
    sqlite: 'AddedSoftDeleteSqlite1784038728304',
    postgres: 'AddedSoftDeletePostgres1784038749412',
    changes: [
      'animal_species_entity',
      'bootloader_version_entity',
      'device_class_entity',
      'device_type_entity',
      'firmware_class_entity',
      'parameter_category_entity',
      'parameter_config_entity',
      'parameter_entity',
      'pcb_type_entity',
      'subsystem_entity',
    ].map((table) => addColumns(table, { isDeleted: boolean })),
  },
  {
    sqlite: 'AddedBinUploadTimestampSqlite1785237941002',
    postgres: 'AddedBinUploadTimestampPostgres1785237948945',
    changes: [addColumns('motion_bin_entity', { uploadTimestamp: bigint })],
  },
  {
    sqlite: 'AddedBinCompressedSizeSqlite1785242101787',
    postgres: 'AddedBinCompressedSizePostgres1785242110119',
    changes: [addColumns('motion_bin_entity', { compressedSize: bigint })],
  },
  {
    sqlite: 'AddedBinHeaderAndFirstTimestampSqlite1787060934105',
    postgres: 'AddedBinHeaderAndFirstTimestampPostgres1787060999789',
    changes: [addColumns('motion_bin_entity', { firstTimestamp: bigint, hasHeader: boolean })],
  },
  {
    sqlite: 'AddedDurationColumnToSessionSqlite1791217513391',
    postgres: 'AddedSessionDurationColumnPostgres1791217597776',
    changes: [
      dropColumns('animal_last_data_entity', 'mortalityStatusId'),
      addColumns('motion_session_entity', { duration: bigint }),
      fillSessionDurations,
      createIndex('ix_motion_session_duration', 'motion_session_entity', ['duration'], { mayBeGone: true }),
    ],
  },
  {
    sqlite: 'AddedSessionBinNameIndexSqlite1791970767290',
    postgres: 'AddedSessionBinNameIndexPostgres1791970783326',
    changes: [createIndex('ix_motion_session_bin_name', 'motion_session_entity', ['binName'])],
  },
  {
    sqlite: 'SwapOrbethAlderLocalActivityChannelsSqlite1791970900000',
    postgres: 'SwapOrbethAlderLocalActivityChannelsPostgres1791970900001',
    changes: [swapLocalActivityChannels],
  },
  {
    sqlite: 'CalibrationFixesSqlite1798364400000',
    postgres: 'CalibrationFixesPostgres1798364400001',
    changes: [addColumns('dr_calibration_entity', { fixTimesJson: varchar }), fillFixTimes],
  },
  {
    sqlite: 'WidenedColumnsSqlite1798364900000',
    postgres: 'WidenedColumnsPostgres1798364900001',
    changes: [
      // Weights, coordinates and factors have decimals, and log values are unsigned. Only SQLite's integers hold them.
      widenColumns('deployment_entity', {
        weight: double,
        startLatitude: double,
        startLongitude: double,
        endLatitude: double,
        endLongitude: double,
      }),
      widenColumns('parameter_entity', { factor: double }),
      widenColumns('collar_log_entity', { value: bigint }),
    ],
  },
  {
    sqlite: 'WorkNoticesSqlite1798416300000',
    postgres: 'WorkNoticesPostgres1798416300001',
    changes: [
      createTables({
        name: 'work_notice_entity',
        primaryKey: primaryKey('PK_cd75616102f0d22f7f578b913fa', 'id'),
        columns: { id: serial, userEmail: required(varchar), title: required(varchar), text: required(varchar) },
      }),
    ],
  },
  {
    sqlite: 'CommandTimesSqlite1798427400000',
    postgres: 'CommandTimesPostgres1798427400001',
    changes: ['read_command_upload_entity', 'write_command_upload_entity'].flatMap((table) => [
      addColumns(table, { commandTime: bigint }),
      statement(`UPDATE "${table}" SET "commandTime" = "time"`),
    ]),
  },
  {
    sqlite: 'SentChangesSqlite1798502400000',
    postgres: 'SentChangesPostgres1798502400001',
    changes: ['item', 'share', 'deployment', 'read_command', 'write_command'].map((kind) =>
      addColumns(`${kind}_upload_entity`, { isSent: boolean }),
    ),
  },
  // PostgreSQL rewrites a table for this. Each gets a step of its own, so that neither an interruption nor a table that
  // has to wait concerns the others.
  ...initialTables('postgres')
    .filter(({ columns }) => Object.entries(columns).some(isTooNarrow))
    .map(({ name }, index) => ({
      postgres: `LongNumbersPostgres${1798531200000 + index}`,
      changes: [widenNumbers((table) => table === name)],
    })),
  { postgres: 'LongNumbersPostgres1798531200100', changes: [widenNumbers()] },
];
