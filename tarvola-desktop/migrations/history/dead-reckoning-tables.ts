/*
 * Supplies column descriptions for calibration results, path segments and refinement steps. It
 * only builds plain objects: the two functions return a new table description at each call, and no
 * SQL runs here. Callers choose what varies, such as a table name or the type of an amount, so one
 * layout can serve more than one form of a table.
 */
import { blob, boolean, type Column, type Columns, double, integer, required, serial, varchar } from '../schema/column';
import { primaryKey, type Table } from '../schema/table';

// The dead-reckoning tables as they are first created. Their rows only ever live in the SQLite file.

export const calibrationResults: Columns = {
  numberOfPositions: integer,
  skipPercent: integer,
  configJson: varchar,
  sampleJson: varchar,
  attitudeJson: varchar,
  localsJson: varchar,
  optimizeJson: varchar,
};

/**
 * The table name and key name come in together because a constraint name belongs to one table,
 * while the columns stay the same. The key is on `id` whatever the names. `calibrationId` is a
 * plain required integer with no foreign key here. The averages and deltas may be null, but the
 * time, path, distance and count blobs must be present.
 */
export const segmentTable = (name: string, keyName: string): Table => ({
  name,
  primaryKey: primaryKey(keyName, 'id'),
  columns: {
    id: serial,
    calibrationId: required(integer),
    startDate: required(varchar),
    startLatitude: required(double),
    startLongitude: required(double),
    endDate: required(varchar),
    endLatitude: required(double),
    endLongitude: required(double),
    time: required(blob),
    pathVectorX: required(blob),
    pathVectorY: required(blob),
    distance: required(blob),
    dataCount: required(blob),
    rollAvg: blob,
    rollDelta: blob,
    pitchAvg: blob,
    pitchDelta: blob,
    vedbaAvg: blob,
    vedbaDelta: blob,
    headingXAvg: blob,
    headingXDelta: blob,
    headingYAvg: blob,
    headingYDelta: blob,
  },
});

/**
 * `amount` sets the type of `step`, `set` and `value` together, so the three cannot drift apart;
 * `step` and `value` are made required, while `set` takes the column just as it was passed.
 * `afterStep` is spread between `step` and `set`, which fixes where extra columns stand. With
 * `refineStepTable(integer)` the three are integers and nothing is added.
 */
export const refineStepTable = (amount: Column, afterStep: Columns = {}): Table => ({
  name: 'dr_refine_step_entity',
  primaryKey: primaryKey('PK_8b22fcff2078d5d77fb7b1c9aad', 'id'),
  columns: {
    id: serial,
    calibrationId: required(integer),
    key: required(varchar),
    index: integer,
    step: required(amount),
    ...afterStep,
    set: amount,
    useCost2: boolean,
    value: required(amount),
    cost: required(double),
    deltaCost: required(double),
    timestamp: required(varchar),
    duration: required(integer),
    cost2: double,
    deltaCost2: double,
    timestamp2: varchar,
    duration2: integer,
    isImproved: required(boolean),
  },
});
