/*
 * Describes ten event tables that share one set of leading columns and add their own readings
 * after it. Each is keyed by `composite`, and all but `collar_log_entity` take three indexes whose
 * names are built from a short abbreviation. No table here declares a foreign key, so an event can
 * be stored for a device that has no row of its own.
 */
import { bigint, boolean, type Columns, double, integer, real, required, text, varchar } from '../../schema/column';
import { primaryKey, type Table } from '../../schema/table';

/**
 * Spread first into every event table, so a change here reaches all ten. Only `composite`,
 * `idDevice` and `originCode` are required. The later channel swap on `activity_entity` relies on
 * the others being nullable: it skips a row without `downloadTs`, and accepts one without
 * `idData`. Otherwise it compares units, so a `downloadTs` of 5000 counts as 5000000 against
 * `insertTs`.
 */
const eventColumns: Columns = {
  composite: required(varchar),
  idData: bigint,
  idDevice: required(integer),
  idSensor: integer,
  rawMessageId: integer,
  acquisitionTime: bigint,
  scts: bigint,
  insertTs: bigint,
  originCode: required(text),
  dataUploadSource: text,
  extendedMessageType: text,
  isLocal: boolean,
  isUploaded: boolean,
  downloadTs: bigint,
};

/**
 * Index names share one namespace across the tables of a schema in both SQLite and PostgreSQL, so
 * each table needs an abbreviation of its own. `eventIndexes('act')` yields
 * `ix_act_acquisitionTime`, `ix_act_idDevice` and `ix_act_idData`, each on a single column. The
 * letter case is kept, as in `ix_vF_idDevice`.
 */
const eventIndexes = (abbreviation: string): Table['indexes'] => ({
  [`ix_${abbreviation}_acquisitionTime`]: ['acquisitionTime'],
  [`ix_${abbreviation}_idDevice`]: ['idDevice'],
  [`ix_${abbreviation}_idData`]: ['idData'],
});

/**
 * `activity1` and `activity2` have the same type, which the channel swap needs to exchange them in
 * place. `position_entity` has one more index, on device and then time, which suits a search for
 * one device over a span of time; its name differs from the three spread in after it, so none is
 * overwritten. The `activity` column there is a separate reading, and the swap uses its presence
 * to pick out devices.
 */
export const eventTables: Table[] = [
  {
    name: 'activity_entity',
    primaryKey: primaryKey('PK_b598f0d08c1179a828359f69db8', 'composite'),
    columns: {
      ...eventColumns,
      activity1: integer,
      activity2: integer,
      activity3: integer,
      activityModeCode: text,
      activityModeDt: integer,
      temperature: real,
    },
    indexes: eventIndexes('act'),
  },
  {
    name: 'collar_log_entity',
    primaryKey: primaryKey('PK_f2ab6930f5be11f7af741831602', 'composite'),
    columns: {
      ...eventColumns,
      logType: text,
      value: integer,
    },
  },
  {
    name: 'mortality_entity',
    primaryKey: primaryKey('PK_274abd17d497620122ce194d56e', 'composite'),
    columns: { ...eventColumns, status: text },
    indexes: eventIndexes('mor'),
  },
  {
    name: 'mortality_implant_entity',
    primaryKey: primaryKey('PK_82fc9a9daeb1e72949f0e57ab51', 'composite'),
    columns: { ...eventColumns, heartRate: integer, temperature: real, reserved: integer },
    indexes: eventIndexes('mit'),
  },
  {
    name: 'position_entity',
    primaryKey: primaryKey('PK_4250cc244367652fc38756912ee', 'composite'),
    columns: {
      ...eventColumns,
      ecefX: integer,
      ecefY: integer,
      ecefZ: integer,
      latitude: double,
      longitude: double,
      altitude: real,
      dop: real,
      fixType: text,
      positionError: real,
      mortalityStatus: text,
      activity: real,
      mainVoltage: real,
      backupVoltage: real,
      temperature: real,
      lightCondition: text,
      utmEasting: integer,
      utmNorthing: integer,
      utmZone: integer,
      utmLetter: varchar,
      isValid: required(boolean),
      satCount: integer,
      satChannels: required(varchar),
    },
    indexes: { ix_pos_idDevice_acquisitionTime: ['idDevice', 'acquisitionTime'], ...eventIndexes('pos') },
  },
  {
    name: 'proximity_entity',
    primaryKey: primaryKey('PK_04c19c129817810d98ef862f2f0', 'composite'),
    columns: { ...eventColumns, rssi: integer, alive: boolean },
    indexes: eventIndexes('prx'),
  },
  {
    name: 'separation_entity',
    primaryKey: primaryKey('PK_2dd295c6cd8db6ff8554ad31b80', 'composite'),
    columns: { ...eventColumns, received: boolean, alive: boolean },
    indexes: eventIndexes('sep'),
  },
  {
    name: 'trap_event_entity',
    primaryKey: primaryKey('PK_1ddcef6a0c3fba9ac7e005f0c10', 'composite'),
    columns: {
      ...eventColumns,
      sequenceNumber: integer,
      triggered: boolean,
      timeSinceTrigger: bigint,
      remainingLifetime: bigint,
    },
    indexes: eventIndexes('trap'),
  },
  {
    name: 'vaginal_implant_entity',
    primaryKey: primaryKey('PK_0135b9e7d09dab4ee086bd974b9', 'composite'),
    columns: { ...eventColumns, activityLevel: integer, temperature: real, expelled: boolean },
    indexes: eventIndexes('vit'),
  },
  {
    name: 'virtual_fence_entity',
    primaryKey: primaryKey('PK_75d78ef29b8c107351b20478f17', 'composite'),
    columns: { ...eventColumns, vfEntered: boolean, latitude: double, longitude: double },
    indexes: eventIndexes('vF'),
  },
];
