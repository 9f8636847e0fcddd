/*
 * Checks when a GPS schedule triggers the airtime warning, by varying the selected collars, the
 * fix rate and the skip count around the limit of one report an hour.
 */
import { expect, test } from 'vitest';
import { permanentSchedule } from '../../testing/command-dialog';
import { risksAirtimeCharges } from './confirmation-data';

const collars = [
  { id: 1, comType: 'IRIDIUM', dataPlan: 'THREE_KBYTE' },
  { id: 2, comType: 'IRIDIUM', dataPlan: 'UNLIMITED' },
  { id: 3, comType: 'GSM', dataPlan: 'POOLED_THREE_KBYTE' },
] as const;

// Reports come every fixRate × (skipCount + 1) seconds: 1200 × 3 = 3600 still warns, 1200 × 4 =
// 4800 does not. In the last row a missing skip count counts as zero.
test.each([
  { ids: [1], fixRate: 3600, skipCount: 0, warns: true },
  { ids: [1], fixRate: 3601, skipCount: 0, warns: false },
  { ids: [1], fixRate: 1200, skipCount: 2, warns: true },
  { ids: [1], fixRate: 1200, skipCount: 3, warns: false },
  { ids: [2], fixRate: 60, skipCount: 0, warns: false },
  { ids: [3], fixRate: 60, skipCount: 0, warns: false },
  { ids: [2, 3], fixRate: 60, skipCount: undefined, warns: true },
])('airtime warning for $ids at $fixRate s, skipping $skipCount: $warns', ({ ids, fixRate, skipCount, warns }) => {
  const schedule = permanentSchedule('GPS');
  const rules = schedule.rules?.map((rule) => ({
    ...rule,
    skipCount,
    sequences: [{ offset: 0, duration: 60, fixRate }],
  }));
  expect(risksAirtimeCharges({ collars, selectedCollarIds: ids, schedules: [{ ...schedule, rules }] })).toBe(warns);
});
