/*
 * Defines the customer's parameter tables, which also serve as the base for the administrator's.
 * Rows are first collected in an order convenient for reading, then picked into the order of the
 * finished table. The Iridium table is laid over the finished Globalstar one, so shared parameters
 * are written once and a change to them reaches both. Because configs are found by short id, a row
 * and the pick that follows it have to be kept in step.
 */
import { since } from '../firmware';
import { commonIds, configTable, counted, picked, text } from './config-table';
import { idList, without } from './parameter-ids';

// The parameters of the two Orbeth Alder types as a customer gets them.

export const patternRange = { validValueRange: { bytewise: '1;4..200;2..255' } };

/**
 * Rows are grouped by access level, and their order does not reach the result, since the
 * three-character ids are sorted when picked. An id in two rows would take the later one. Where a
 * value list or a bytewise range applies, undefined holds the place of the limits and is dropped
 * from the config. The factor of counted scales the upper limit: counted(512) ends at 4294967294 *
 * 512 = 2199023254528.
 */
const globalstarRows = configTable([
  ['c85', 'WRITE_REMOTE', '-48..56', '0'],
  ['cc9', 'WRITE_REMOTE', '0..86400', '0'],
  ['cca', 'WRITE_REMOTE', '0..86400', '86400'],
  ['cd4', 'WRITE_REMOTE', '100000000..250000000', '151000000'],
  ['cd5', 'WRITE_REMOTE', '-10..15', '10'],
  ['d0d', 'WRITE_REMOTE', '3600000..604800000', '86400000', { validValueRange: { min: 1, max: 168 } }],
  ['d23 d3f db4', 'WRITE_REMOTE', '0..1', '0'],
  ['d25', 'WRITE_REMOTE', '21600000..604800000', '86400000'],
  ['d59 d5f d64 d6a', 'WRITE_REMOTE', undefined, '0', { parsedList: ['0', '1', '129'] }],
  ['d63 d68', 'WRITE_REMOTE', '0..65534', '0'],
  ['d74', 'WRITE_REMOTE', '0..65000000', '0'],
  ['d75 d76', 'WRITE_REMOTE'],
  ['d77', 'WRITE_REMOTE', undefined, ''],
  ['d94', 'WRITE_REMOTE', '0..4', '0'],
  ['cd7', 'WRITE_LOCAL', undefined, '1,20,1500', patternRange],
  ['cd8', 'WRITE_LOCAL', undefined, '1,10,750', patternRange],
  ['cd9', 'WRITE_LOCAL', '0..1', '0'],
  ['cdc d3e', 'WRITE_LOCAL', '-10..15', '10'],
  ['cef', 'WRITE_LOCAL', '0..4', '0'],
  ['d1b', 'WRITE_LOCAL', undefined, '4', { parsedList: ['2', '4', '8'] }],
  ['d26', 'WRITE_LOCAL', '1..5', '3'],
  ['d58', 'WRITE_LOCAL', '-126..15', '-126'],
  ['d5a', 'WRITE_LOCAL', '0..64800000', '3600000'],
  ['db5', 'WRITE_LOCAL', '0..65534', '1'],
  ['c87', 'READ_REMOTE'],
  ['c92', 'READ_REMOTE', counted(512)],
  ['cb9 d5b d96', 'READ_REMOTE', '0..95', '0'],
  ['cc2', 'READ_REMOTE', '0..6', '6'],
  ['ccb', 'READ_REMOTE', '0..1', '0'],
  ['cda cdb', 'READ_REMOTE', counted()],
  ['d08', 'READ_REMOTE', '0..2', '1'],
  ['d12', 'READ_REMOTE', '0..1', '1'],
  ['d22', 'READ_REMOTE', '0..2', '2'],
  ['d24', 'READ_REMOTE', '1..254', '39'],
  ['d39', 'READ_REMOTE', '500..60000', '1250'],
  ['d56', 'READ_REMOTE', '30000..900000', '300000'],
  ['d57', 'READ_REMOTE', '1500..31000', '1500'],
  ['d69', 'READ_REMOTE', '900000..10800000', '3600000'],
  ['d6b', 'READ_REMOTE', '528..30000', '5500'],
  ['d6e', 'READ_REMOTE', '900000..86400000', '3600000'],
  ['fc4a', 'READ_REMOTE', '0..86400000', '180000', since('4.1.0')],
  ['fc46', 'READ_REMOTE', '1..100', '33', since('4.1.0')],
  ['fc42', 'READ_REMOTE', '10..20', '14', since('4.1.0')],
  ['c83', 'READ_LOCAL', '1..16777215'],
  ['c84 cb8', 'READ_LOCAL', counted()],
  ['c88 c90', 'READ_LOCAL', '0..5080'],
  ['c89', 'READ_LOCAL', '-128..126'],
  ['c91', 'READ_LOCAL', '0..1'],
  ['cb3 d09 d5c d6f d70 d71', 'READ_LOCAL', counted(512)],
  ['d18', 'READ_LOCAL', counted(32_768)],
  ['d27', 'READ_LOCAL', counted(264)],
  ['c8f c94-ca9 cc7 cc8 cd6', 'NONE', '0..254'],
  ['c81 c82 c86 cab cbc-cc1 d06', 'NONE'],
  ['c80', 'NONE', '1..16777215'],
  ['cae caf cb0', 'NONE', '0..65534'],
  ['cba cbb', 'NONE', counted()],
  ['dca', 'NONE', counted(512)],
  ['c8a c8b', 'NONE', text(8)],
  ['c93 d21', 'NONE', '0..1', '1'],
  ['cb2 d73 dc9', 'NONE', '0..1', '0'],
  ['cb7', 'NONE', '60000..600000', '180000'],
  ['cc4 cc5', 'NONE', '440000000..445000000', '441000000'],
  ['d3d d55', 'NONE', '440000000..445000000', '443000000'],
  ['cc6', 'NONE', '-10..15', '8'],
  ['cea', 'NONE', '-10..15', '10'],
  ['ceb', 'NONE', undefined, '1,10,750'],
  ['cec', 'NONE', counted(), '0'],
  ['ced cee', 'NONE', counted(1000), '86400000'],
  ['d03', 'NONE', '1..7', '3'],
  ['d04', 'NONE', '5000..300000', '300000'],
  ['d05', 'NONE', '10000..600000', '600000'],
  ['d16', 'NONE', '1..254', '64'],
  ['d5d d61 d66 d6c', 'NONE', '0..86400', '0'],
  ['d5e d62 d67 d6d', 'NONE', '0..86400', '86400'],
  ['d60', 'NONE', '528..30000', '4500'],
  ['d65', 'NONE', '528..30000', '5500'],
  ['d95', 'NONE', '0..86400000', '1800000'],
  ['fc3a', 'NONE', '1000..4000', '2000', since('4.1.0')],
]);

/**
 * The sorted part covers only ids of three characters, so longer ones have to be named here. A
 * four-character row that is not named is left out silently, and a named id without a row becomes
 * an empty config.
 */
export const globalstarConfigs = picked(globalstarRows, [
  ...commonIds(globalstarRows),
  ...idList('fc4a fc46 fc42 fc3a'),
]);

/**
 * Carries two gates at once, a least firmware version and a least board.
 */
const newerBoard = { ...since('3.7.4'), minPcbTypeId: '65df4fcf6cb2b758b2977dc4' };
/**
 * Extra fields like these are spread before a row's own columns. A parsedMin, parsedMax or
 * defaultValue put here would be overwritten, even by an undefined column, whereas parsedList has
 * no column and survives.
 */
const newerSwitch = { ...newerBoard, parsedList: ['0', '1'] };

/**
 * These rows land behind the Globalstar entries, fc3a included, and the pick below sorts d35 to
 * d97 back among the other three-character ids.
 */
const iridiumRows = configTable(
  [
    ['d35', 'WRITE_REMOTE', '0..18', '1'],
    ['d36', 'READ_REMOTE', text(16)],
    ['d37', 'READ_LOCAL', counted(512)],
    ['d72', 'WRITE_REMOTE', '0..1', '0'],
    ['d97', 'NONE', '0..240', '48'],
    ['3d06 3d09', 'READ_REMOTE', undefined, '0', newerSwitch],
    ['3d07', 'READ_LOCAL', counted(32_768), undefined, newerBoard],
    ['3d08', 'READ_REMOTE', undefined, '1', newerSwitch],
    ['3d0a', 'NONE', undefined, '1', newerSwitch],
    ['fc4e', 'READ_LOCAL', counted(1000), undefined, since('4.1.0')],
  ],
  globalstarConfigs,
);

/**
 * The ids d03 to d09 are taken out here, although the base brings them along. The longer ids
 * follow in an order that differs from the Globalstar table's.
 */
export const iridiumConfigs = picked(iridiumRows, [
  ...without(commonIds(iridiumRows), 'd03-d09'),
  ...idList('3d06-3d0a fc42 fc46 fc4a fc4e fc3a'),
]);
