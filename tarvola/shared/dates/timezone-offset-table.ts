/*
 * Holds a fixed list of named offsets and exposes it as Timezone objects.
 */
import type { Timezone } from './timezones';

/**
 * Offsets are minutes east of UTC, from west to east: '-0930' is -(9 * 60 + 30) = -570. They do
 * not follow daylight saving.
 */
const offsets: [name: string, offset: number][] = [
  ['HST', -600],
  ['-0930', -570],
  ['AKDT', -540],
  ['PDT', -480],
  ['MDT', -420],
  ['CDT', -360],
  ['EDT', -300],
  ['AST', -240],
  ['NDT', -210],
  ['GMT', 0],
  ['CET', 60],
  ['EET', 120],
  ['MSK', 180],
  ['IRST', 210],
  ['GST', 240],
  ['+0430', 270],
  ['IST', 330],
  ['+0545', 345],
  ['+0630', 390],
  ['CST', 480],
  ['+0845', 525],
  ['JST', 540],
  ['ACST', 570],
  ['AEST', 600],
  ['+1030', 630],
  ['NZST', 720],
  ['+1245', 765],
];

/** The offsets that a device's time-zone parameter can be set to. */
export const timezoneOffsetTable: readonly Timezone[] = offsets.map(([name, offset]) => ({ name, offset }));
