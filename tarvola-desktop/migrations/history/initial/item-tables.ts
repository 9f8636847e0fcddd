/*
 * Describes animals, collars, traps, other devices, their groups and the deployments that join an
 * animal to a collar. Shared details such as name and description live in `item_entity`, and each
 * specific row points to its item through a unique `itemId`. Two functions build the tables that
 * differ only in their names, while the tables with more columns are written out. The list is not
 * in order of dependency: `animal_entity` comes before `item_entity` and
 * `animal_last_data_entity`, to which it refers, so code that walks the list cannot assume that a
 * target already exists.
 */
import { bigint, boolean, double, integer, real, required, text, varchar } from '../../schema/column';
import { foreignKey, primaryKey, type Table } from '../../schema/table';

/** The two constraints on a column that holds a one-to-one relation. */
interface RelationNames {
  /**
   * Makes the relation one-to-one: without it, several rows could point to the same target. In
   * SQLite and PostgreSQL nulls do not clash under such a constraint, so any number of rows may
   * have no target yet.
   */
  unique: string;
  /**
   * Makes sure that a value which is not null matches an existing target row. It needs a name of
   * its own beside the unique one, because the two are separate constraints on the same column.
   */
  foreignKey: string;
}

/**
 * The constraint names are passed in because they are fixed strings that cannot be worked out from
 * the table name. They become object keys, so `item.unique` for `animal_group_entity` gives an
 * entry `REL_3157c4a7a0e550d62893eed7df` on `itemId`. The integer `id` has to match the group
 * column of the member tables, which refer to it, and the table names have to keep the pattern
 * `<kind>_group_entity` that those tables build.
 */
const groupTable = (name: string, keyName: string, item: RelationNames): Table => ({
  name,
  primaryKey: primaryKey(keyName, 'id'),
  columns: { id: required(integer), itemId: varchar },
  unique: { [item.unique]: 'itemId' },
  foreignKeys: { [item.foreignKey]: foreignKey('itemId', 'item_entity') },
});

/**
 * Serves devices that hold nothing beyond a link to an item and a link to a device. Both links may
 * be null, and each is unique on its own, so one item or one device belongs to at most one row of
 * the table. The `item` and `device` names have the same type, so the compiler does not notice
 * when they are exchanged; the constraints would then be created under each other's names. Later
 * revisions may add columns to a single one of these tables, as happens to `drop_off_entity`,
 * without touching this shared form.
 */
const plainDeviceTable = (
  name: string,
  keyName: string,
  { item, device }: Record<'item' | 'device', RelationNames>,
): Table => ({
  name,
  primaryKey: primaryKey(keyName, 'id'),
  columns: { id: required(integer), itemId: varchar, deviceId: varchar },
  unique: { [item.unique]: 'itemId', [device.unique]: 'deviceId' },
  foreignKeys: {
    [item.foreignKey]: foreignKey('itemId', 'item_entity'),
    [device.foreignKey]: foreignKey('deviceId', 'device_entity'),
  },
});

/**
 * `collar_entity` and `trap_entity` have a third one-to-one link, to a table with their latest
 * data, so they do not fit the shared form. In `collar_entity`, columns such as `cameraId` and
 * `vitId` are plain integers with no constraint, and may hold a number that no row has.
 * `deployment_entity` is different: `animalId` and `collarId` are required and bound by foreign
 * keys but not unique, so an animal or a collar can appear in many deployments. Its `endDate` may
 * be null while `startDate` may not.
 */
export const itemTables: Table[] = [
  {
    name: 'animal_entity',
    primaryKey: primaryKey('PK_a6883bd503742ae3c339488db56', 'id'),
    columns: {
      id: required(integer),
      animalSex: text,
      creationTimestamp: bigint,
      updateTimestamp: bigint,
      lastDataId: integer,
      itemId: varchar,
    },
    unique: {
      REL_a56b533970fc667a51e17eb682: 'lastDataId',
      REL_81e80cbba6de904f4e4e089d51: 'itemId',
    },
    foreignKeys: {
      FK_a56b533970fc667a51e17eb682e: foreignKey('lastDataId', 'animal_last_data_entity'),
      FK_81e80cbba6de904f4e4e089d519: foreignKey('itemId', 'item_entity'),
    },
  },
  {
    name: 'deployment_entity',
    primaryKey: primaryKey('PK_e7f7d087fb056aab7139a501369', 'id'),
    columns: {
      id: required(integer),
      startDate: required(bigint),
      endDate: bigint,
      endReason: varchar,
      comment: varchar,
      animalId: required(integer),
      collarId: required(integer),
    },
    foreignKeys: {
      FK_a9f4a306843c73a3eb406177adc: foreignKey('animalId', 'animal_entity'),
      FK_0146df8d3dcd3cb6eef99d116e1: foreignKey('collarId', 'collar_entity'),
    },
  },
  plainDeviceTable('camera_entity', 'PK_e19819717d806bf8d478f43fc41', {
    item: { unique: 'REL_452b46140d54430c7c7212cf72', foreignKey: 'FK_452b46140d54430c7c7212cf723' },
    device: { unique: 'REL_73f3022303db62ca22c956604c', foreignKey: 'FK_73f3022303db62ca22c956604cf' },
  }),
  {
    name: 'collar_entity',
    primaryKey: primaryKey('PK_1f009f9347ba0949768a4123b30', 'id'),
    columns: {
      id: required(integer),
      comId: varchar,
      comType: text,
      blacklisted: boolean,
      vhfBeaconTransmitterId: integer,
      internalDropOffId: integer,
      externalDropOffId: integer,
      cameraId: integer,
      vitId: integer,
      mitId: integer,
      externalDropOffRadioFiringParameterData: varchar,
      internalDropOffRadioFiringParameterData: varchar,
      availableEventUploadCount: integer,
      airtimeOwnerEmails: varchar,
      airtimeOwnerNames: varchar,
      dataPlan: text,
      networkStatus: text,
      itemId: varchar,
      deviceId: varchar,
      lastDataId: integer,
    },
    unique: {
      REL_0f380d9de691accce4f9a9f38c: 'lastDataId',
      REL_79d04dec7a6f567a8a6a6abd05: 'deviceId',
      REL_f62e44b2c73162495f2a20bd48: 'itemId',
    },
    foreignKeys: {
      FK_0f380d9de691accce4f9a9f38cf: foreignKey('lastDataId', 'collar_last_data_entity'),
      FK_79d04dec7a6f567a8a6a6abd05a: foreignKey('deviceId', 'device_entity'),
      FK_f62e44b2c73162495f2a20bd485: foreignKey('itemId', 'item_entity'),
    },
  },
  plainDeviceTable('configuration_device_entity', 'PK_5a1f4ae78cfff0659f58e4b7023', {
    item: { unique: 'REL_25a032f22a881e65ae68f035a5', foreignKey: 'FK_25a032f22a881e65ae68f035a58' },
    device: { unique: 'REL_4d84cfee68b14495cfdae6b774', foreignKey: 'FK_4d84cfee68b14495cfdae6b774b' },
  }),
  plainDeviceTable('data_logger_entity', 'PK_e31ebca473c8e5477b6eefdaefb', {
    item: { unique: 'REL_9f161762b1f98b3fca04f6b168', foreignKey: 'FK_9f161762b1f98b3fca04f6b168b' },
    device: { unique: 'REL_9b83361b83ca8b5590a20d07a5', foreignKey: 'FK_9b83361b83ca8b5590a20d07a57' },
  }),
  plainDeviceTable('drop_off_entity', 'PK_d73c7d62f64fa4a28093d5935ba', {
    item: { unique: 'REL_60b9321c795f8aaa2288911c95', foreignKey: 'FK_60b9321c795f8aaa2288911c951' },
    device: { unique: 'REL_37bfe662dfcb8d7ca3f61ae761', foreignKey: 'FK_37bfe662dfcb8d7ca3f61ae7610' },
  }),
  plainDeviceTable('external_sensor_entity', 'PK_cb02422bfc85f96dd074d6ad3a9', {
    item: { unique: 'REL_6dd43e5edd5863fa49e4f5f755', foreignKey: 'FK_6dd43e5edd5863fa49e4f5f755b' },
    device: { unique: 'REL_19d2a6cd685c28432e723f1372', foreignKey: 'FK_19d2a6cd685c28432e723f13728' },
  }),
  {
    name: 'trap_entity',
    primaryKey: primaryKey('PK_59b4c37e5fa342fc148ce05cc09', 'id'),
    columns: {
      id: required(integer),
      comId: varchar,
      comType: text,
      blacklisted: boolean,
      airtimeOwnerEmails: varchar,
      airtimeOwnerNames: varchar,
      dataPlan: text,
      networkStatus: text,
      itemId: varchar,
      deviceId: varchar,
      lastDataId: integer,
    },
    unique: {
      REL_227b8486b552b4c36f8b8ab591: 'lastDataId',
      REL_754a8e6c1a0f27d5f5087fcd41: 'deviceId',
      REL_cb9bd09faf68f4a34d6a68dc95: 'itemId',
    },
    foreignKeys: {
      FK_227b8486b552b4c36f8b8ab5912: foreignKey('lastDataId', 'trap_last_data_entity'),
      FK_754a8e6c1a0f27d5f5087fcd418: foreignKey('deviceId', 'device_entity'),
      FK_cb9bd09faf68f4a34d6a68dc953: foreignKey('itemId', 'item_entity'),
    },
  },
  plainDeviceTable('kx9_sensor_entity', 'PK_cb98529b02c8b7c0cd45b62dd40', {
    item: { unique: 'REL_6f3958bab4dfae680d1fd7a9dc', foreignKey: 'FK_6f3958bab4dfae680d1fd7a9dc7' },
    device: { unique: 'REL_c5e514d339647a2435a539a9e5', foreignKey: 'FK_c5e514d339647a2435a539a9e57' },
  }),
  groupTable('animal_group_entity', 'PK_b494610fb1d396dcce565f39faf', {
    unique: 'REL_3157c4a7a0e550d62893eed7df',
    foreignKey: 'FK_3157c4a7a0e550d62893eed7dfe',
  }),
  groupTable('collar_group_entity', 'PK_9bc1cda4327f5c8514735716714', {
    unique: 'REL_4beb5a002a81b66d1ac2afa44e',
    foreignKey: 'FK_4beb5a002a81b66d1ac2afa44e4',
  }),
  groupTable('trap_group_entity', 'PK_01d97f9040d44268cbfb4ddb108', {
    unique: 'REL_aca668301397d74cbcd656a9eb',
    foreignKey: 'FK_aca668301397d74cbcd656a9eb0',
  }),
  {
    name: 'item_entity',
    primaryKey: primaryKey('PK_f8a329b22f66835df041692589d', 'id'),
    columns: { id: required(varchar), name: varchar, description: varchar },
  },
  {
    name: 'animal_last_data_entity',
    primaryKey: primaryKey('PK_babc70cc06b28c83cfd1b63b039', 'id'),
    columns: {
      id: required(integer),
      distance: real,
      mortalityStatusId: integer,
      acquisitionTime: bigint,
      eventType: text,
      positionCount: integer,
      lastPostionString: varchar,
    },
  },
  {
    name: 'collar_last_data_entity',
    primaryKey: primaryKey('PK_0036a408df1f7e7cb47779b2331', 'id'),
    columns: {
      id: required(integer),
      distance: real,
      mortalityStatus: text,
      backupVoltage: real,
      mainVoltage: real,
      temperature: real,
      eventTime: bigint,
      eventType: text,
      positionCount: integer,
      latitude: double,
      longitude: double,
      positionTime: bigint,
    },
  },
  {
    name: 'trap_last_data_entity',
    primaryKey: primaryKey('PK_2209b31b8af60db8f516908af4a', 'id'),
    columns: {
      id: required(integer),
      acquisitionTime: bigint,
      eventType: text,
      lastEventTriggered: boolean,
      trapEventCount: integer,
    },
  },
];
