/*
 * Describes the binary files read from collars, the recording sessions found in them and the
 * calibrations worked out from sessions. References run from calibration to session to file, so
 * rows have to be inserted in the opposite direction, file first.
 */
import { bigint, boolean, integer, required, serial, text, varchar } from '../../schema/column';
import { foreignKey, primaryKey, type Table } from '../../schema/table';

/**
 * A calibration has two foreign keys to the same session table, one for `accSessionId` and one for
 * `magSessionId`, and both are required. A session points to its file by `name`, the key of
 * `motion_bin_entity`. Its dates are text, so the later step that fills durations has to parse
 * them: an end 90 seconds after the start becomes 90 * 1000 = 90000.
 */
export const motionTables: Table[] = [
  {
    name: 'motion_bin_entity',
    primaryKey: primaryKey('PK_0bde24ebc62808bd81a07a27c1a', 'name'),
    columns: {
      name: required(varchar),
      dataType: required(text),
      format: required(text),
      collarId: required(integer),
      readTime: required(bigint),
      numberOfSectors: required(integer),
      numberOfBlocks: required(integer),
      latestSectorTime: required(bigint),
      scanned: required(boolean),
      isV2: required(boolean),
      exported: boolean,
    },
  },
  {
    name: 'dr_calibration_entity',
    primaryKey: primaryKey('PK_667806011b9cb9ff4387f4d8ef8', 'id'),
    columns: {
      id: serial,
      collarId: required(integer),
      resultJson: required(varchar),
      accSessionId: required(integer),
      magSessionId: required(integer),
    },
    foreignKeys: {
      FK_1afa4a5c6c67fbf815b223f07e3: foreignKey('accSessionId', 'motion_session_entity'),
      FK_6780b9864378ca76b5431f461c3: foreignKey('magSessionId', 'motion_session_entity'),
    },
  },
  {
    name: 'motion_session_entity',
    primaryKey: primaryKey('PK_aca3eca0fbb61b59836856729be', 'id'),
    columns: {
      id: serial,
      startDate: required(varchar),
      endDate: required(varchar),
      startSector: required(integer),
      endSector: required(integer),
      sampleRate: required(integer),
      sensorRange: integer,
      isFullResolution: boolean,
      binName: required(varchar),
    },
    foreignKeys: {
      FK_c1431d4b4f43b0ed3744897f4ba: foreignKey('binName', 'motion_bin_entity', 'name'),
    },
  },
];
