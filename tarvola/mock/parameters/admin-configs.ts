/*
 * Derives the administrator's parameter tables by laying rows of differences over the customer
 * tables. One chain runs from the Globalstar table through the administrator's to the earlier
 * Globalstar and earlier Iridium ones; the Birch table starts from the customer's Iridium table. A
 * change to a base therefore reaches each table built on it, except where a row replaces the entry
 * or the final pick leaves it out.
 */
import { since } from '../firmware';
import { type ConfigRow, configTable, counted, idsWith, picked, text, withAccess } from './config-table';
import { globalstarConfigs, iridiumConfigs, patternRange } from './customer-configs';
import { idList } from './parameter-ids';

// The device types as an administrator gets them, each as its differences from a related list.

const buildLimits = '-32,0.0.0..100755,255.255.255';
/**
 * The customer tables lack this id, so the Globalstar and Birch tables both add it from here.
 */
const visibilityFlags: ConfigRow = ['c8e', 'NONE', undefined, '4294967295'];

/**
 * New ids are appended after the base's last entry, so this table is not in ascending order.
 */
export const adminGlobalstarConfigs = configTable(
  [visibilityFlags, ['d72', 'WRITE_REMOTE', '0..1', '0'], ['d97', 'NONE', '0..240', '48']],
  globalstarConfigs,
);

/**
 * A row replaces the whole entry and does not merge with it: 'd1b' here loses the list and the
 * default '4' that the customer table gives it. Limits are cut at the double dot, so single dots
 * may stand inside them, as in '0.0.0.0..255.255.255.254'. Rows with a bytewise range leave the
 * limits undefined, as the mock connection test demands.
 */
const earlierLimits = configTable(
  [
    ['c82', 'NONE', '0.0.0.0..255.255.255.254'],
    ['c86 c87', 'NONE', buildLimits],
    [
      'cab',
      'NONE',
      '0,00000000,0,00000000,0,00000000,0,00000000..4294967294,ffffffff,4294967295,ffffffff,4294967295,ffffffff,4294967295,ffffffff',
    ],
    ['cb3 dca', 'NONE', counted()],
    ['cd7 cd8', 'WRITE_LOCAL', undefined, undefined, patternRange],
    ['ceb', 'NONE', '0,0,0..254,255,12750'],
    ['d06', 'NONE', '0-0..-1-16777214'],
    ['d09 d5c d6f-d71', 'READ_LOCAL', counted()],
    ['d0d', 'WRITE_REMOTE', '0..604800000', '86400000', { validValueRange: { min: 0, max: 168 } }],
    ['d1b', 'WRITE_LOCAL'],
    ['d25', 'WRITE_REMOTE', '256000..604800000', '86400000'],
    ['d26', 'WRITE_REMOTE', '1..5', '32'],
    ['d56', 'WRITE_REMOTE', '1000..4294967294000', '600000'],
    ['d57', 'WRITE_REMOTE', '528..30000', '1500'],
    ['d58', 'WRITE_REMOTE', '-126..126', '1'],
    ['d59 d5f d64 d6a d77', 'WRITE_REMOTE'],
    ['d69', 'WRITE_REMOTE', '300000..86400000', '3600000'],
    ['d6e', 'WRITE_REMOTE', '0..86400000', '3600000'],
  ],
  adminGlobalstarConfigs,
);

/** From before the catalogue had value lists, scaled counts and an access level for every parameter. */
export const earlierGlobalstarConfigs = withAccess(earlierLimits, [
  ['c80-c8b c8e-ca3 ca5-ca8', undefined],
  ['cc2 cda cdb d03-d05 d24 d60 d65', 'READ_LOCAL'],
  ['d39', 'WRITE_LOCAL'],
  ['cb9 ccb d08 d12 d22 d3e d5a d5b d6b d73 d95 d96', 'WRITE_REMOTE'],
]);

const earlierIridiumRows = configTable(
  [
    ['cac', 'NONE', buildLimits],
    ['cad', 'NONE', '00.00.00.00.00.00.00.00..fe.ff.ff.ff.ff.ff.ff.ff'],
    ['cae-cb0', 'READ_LOCAL', '0..65534'],
    ['d35', 'WRITE_REMOTE', '0..18', '1'],
    ['d36', 'READ_LOCAL', text(16)],
    ['d37 6b36 6b37', 'READ_LOCAL', counted()],
    ['3d06 3d08 3d09', 'WRITE_REMOTE'],
    ['3d07', 'READ_LOCAL', counted(32_768)],
    ['3d0a', 'READ_LOCAL'],
    ['fc4e', 'READ_LOCAL', counted(1000), undefined, since('4.1.0')],
    ['fc9b', 'READ_LOCAL', '0..1'],
  ],
  earlierGlobalstarConfigs,
);

/**
 * The customer's Iridium ids set the order and the choice. That keeps out d03 to d09, which the
 * rows inherit from the Globalstar table; the ids that only an administrator sees follow at the
 * end.
 */
export const earlierIridiumConfigs = picked(earlierIridiumRows, [
  ...idsWith(iridiumConfigs),
  ...idList('c8e cac cad fc9b 6b36 6b37'),
]);

/**
 * Ids without a row here keep the customer's Iridium entry, access level included. For d0d the raw
 * limits are those of validValueRange times 3,600,000: 140 gives 504000000.
 */
const birchRows = configTable(
  [
    visibilityFlags,
    ['c93', 'NONE', '0..254'],
    ['cac cad', 'NONE'],
    ['cb0', 'NONE', counted()],
    ['cc4 cc5', 'NONE', '440000000..445000000', '442000000'],
    ['ccb', 'NONE', '0..1', '1'],
    ['cd4', 'READ_REMOTE', '100000000..250000000', '151000000'],
    ['cd7', 'WRITE_LOCAL', undefined, '1,20,1500', { validValueRange: { bytewise: '1..100;1..254;10..255' } }],
    ['cd8', 'WRITE_LOCAL', undefined, '1,10,750', { validValueRange: { bytewise: '1;1..254;10..255' } }],
    ['d0d', 'WRITE_REMOTE', '3600000..504000000', '86400000', { validValueRange: { min: 1, max: 140 } }],
    ['d16', 'NONE', '1..254', '10'],
    ['d22', 'READ_REMOTE', undefined, '1', { validValueRange: { list: [0, 1] }, parsedList: ['0', '1'] }],
    ['d28', 'NONE', '0..1', '0'],
    ['3d04', 'NONE', counted(264)],
    ['eea3', 'NONE', '0..254', '0', since('3.0.0')],
  ],
  iridiumConfigs,
);

/** From the GPS parameters on, a Birch lists and reports its parameters in the same order. */
export const laterBirchIds = idList(
  'cb7-cb9 cc2 cc4-cc8 ccb cd4-cdb cea-cee d0d d12 d16 d22 d27 d28 3d04 d35-d37 d39 d3d-d3f',
);

/**
 * An id that birchRows lacks would get an empty config instead of an error, so new ids need a row
 * there or in its base.
 */
export const birchConfigs = picked(birchRows, [
  ...idList('c80-c8b c8f c90 c93-ca9 cab-cad cb0 cb2'),
  ...laterBirchIds,
  'eea3',
  'c8e',
]);
