/*
 * Describes collar schedules, their rules and the virtual fences tied to collars. A schedule
 * belongs to a collar, a rule to a schedule and a sequence to a rule; fence coordinates hang from
 * a fence rule, which belongs to a collar as well. Because of the foreign keys, parents have to be
 * stored before their children and removed after them. The list itself does not follow that order,
 * since coordinates and rules stand before the tables they refer to.
 */
import { bigint, boolean, double, integer, required, serial, text, varchar } from '../../schema/column';
import { foreignKey, primaryKey, type Table } from '../../schema/table';

/**
 * A coordinate can point to a fence rule in two ways. `insideRuleId` is unique, so a rule has at
 * most one such point, while `fenceRuleId` is not, so many points can form one fence; both may be
 * null. Schedules, their rules and fence rules have text keys that the writer must supply, whereas
 * coordinates, camera rules and sequences get serial numbers. `scheduleId` is required in
 * `schedule_rule_entity` but may be null in `camera_schedule_rule_entity`.
 */
export const scheduleTables: Table[] = [
  {
    name: 'virtual_fence_coordinate_entity',
    primaryKey: primaryKey('PK_0ca2e5a7028cb0d85ee7debfe76', 'id'),
    columns: {
      id: serial,
      latitude: double,
      longitude: double,
      insideRuleId: varchar,
      fenceRuleId: varchar,
    },
    unique: {
      REL_0109799cb980d7e54a318e13c9: 'insideRuleId',
    },
    foreignKeys: {
      FK_0109799cb980d7e54a318e13c93: foreignKey('insideRuleId', 'virtual_fence_rule_entity'),
      FK_37a7fcded423f7eed84360ae56b: foreignKey('fenceRuleId', 'virtual_fence_rule_entity'),
    },
  },
  {
    name: 'camera_schedule_rule_entity',
    primaryKey: primaryKey('PK_722eba40c0a9cb1e0c1634660e3', 'id'),
    columns: {
      id: serial,
      cameraScheduleRuleType: text,
      cameraScheduleRuleMainTrigger: text,
      mainTriggerValue: integer,
      size: integer,
      pictureInterval: integer,
      startTime: bigint,
      endTime: bigint,
      onTime: bigint,
      cycleTime: bigint,
      ruleOnlyValidOnProximityState: boolean,
      ruleOnlyValidOnNoProximityState: boolean,
      ruleOnlyValidInsideVirtualFence: boolean,
      ruleOnlyValidOutsideVirtualFence: boolean,
      ruleOnlyValidVitNotExpelledState: boolean,
      ruleOnlyValidVitExpelledState: boolean,
      ruleOnlyValidVitContactState: boolean,
      ruleOnlyValidVitNoContactState: boolean,
      videoRecordMode: integer,
      cameraFormatId: integer,
      scheduleId: varchar,
    },
    foreignKeys: {
      FK_7fc0d6219a95d7a4b0e3ebd5f9f: foreignKey('scheduleId', 'schedule_entity'),
    },
  },
  {
    name: 'schedule_rule_entity',
    primaryKey: primaryKey('PK_c91f7af8f4f403e14b8c887d42d', 'id'),
    columns: {
      id: required(varchar),
      startTime: bigint,
      endTime: bigint,
      skipCount: integer,
      periodLength: integer,
      scheduleId: required(varchar),
    },
    foreignKeys: {
      FK_8e79921cfbaf44f784494c4f82f: foreignKey('scheduleId', 'schedule_entity'),
    },
  },
  {
    name: 'virtual_fence_rule_entity',
    primaryKey: primaryKey('PK_9b564d839cca04fe2068ef24063', 'id'),
    columns: { id: required(varchar), collarId: required(integer) },
    foreignKeys: {
      FK_1ba9407e575290675c8b966da83: foreignKey('collarId', 'collar_entity'),
    },
  },
  {
    name: 'schedule_entity',
    primaryKey: primaryKey('PK_97de392a1e277973bd3e89cc2f0', 'id'),
    columns: { id: required(varchar), scheduleType: required(text), userDefined: boolean, collarId: required(integer) },
    foreignKeys: {
      FK_609894ac65a89afab84825659e1: foreignKey('collarId', 'collar_entity'),
    },
  },
  {
    name: 'schedule_sequence_entity',
    primaryKey: primaryKey('PK_ddb3157208b18e701cd315b6beb', 'id'),
    columns: {
      id: serial,
      offset: integer,
      duration: integer,
      fixRate: integer,
      ruleId: varchar,
    },
    foreignKeys: {
      FK_cee6aa7dadd10cdfa6abf7e76e6: foreignKey('ruleId', 'schedule_rule_entity'),
    },
  },
];
