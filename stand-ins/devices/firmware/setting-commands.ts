/*
 * Reads and changes a device's parameters, schedules and fence in its memory. The clock is
 * special: writing it stores a skew, from which `currentParameters` later computes the running
 * time.
 */
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { DEVICE_EPOCH, SECOND } from '../../demo/time';
import type { SettingCommands } from '../../driver/protocol';
import { CommandRefused, type Memory } from './memory';
import { asWritten, displayValue, isUserItem, keyOf, withValue } from './parameter-items';

export const CLOCK = '1:5';

/**
 * A schedule without `userDefined` counts as a factory one, as does a call without `isUser`.
 */
const isIn =
  (type: ScheduleType, isUser = false) =>
  (schedule: ScheduleDto) =>
    schedule.scheduleType === type && Boolean(schedule.userDefined) === isUser;

export function settingCommands(memory: Memory): SettingCommands {
  function clearSchedule(type: ScheduleType, isUser?: boolean): void {
    memory.schedules = memory.schedules.filter((schedule) => !isIn(type, isUser)(schedule));
  }

  return {
    writeParameters(items) {
      const stored = new Map(memory.parameters.map((item) => [keyOf(item), item]));
      // Checked before anything is stored, so one unknown key or wrong length refuses the whole
      // batch.
      if (items.some((item) => stored.get(keyOf(item))?.value.length !== item.value.length))
        throw new CommandRefused('invalid');
      for (const item of items.map(asWritten)) {
        stored.set(keyOf(item), item);
        // A time 60 seconds ahead of the host's gives a skew of 60,000 ms. An unconfigured clock
        // counts as 0, the device epoch.
        if (keyOf(item) === CLOCK)
          memory.clockSkew = DEVICE_EPOCH + Number(displayValue(item) ?? 0) * SECOND - Date.now();
      }
      memory.parameters = [...stored.values()];
    },

    resetUserParameters() {
      memory.parameters = memory.parameters.map((item) => (isUserItem(item) ? withValue(item) : item));
    },

    readSchedule: (type, isUser) => memory.schedules.find(isIn(type, isUser)),
    clearSchedule,

    writeSchedule(schedule) {
      // Clearing first keeps at most one schedule for each type and user flag. One without rules
      // therefore just deletes its predecessor.
      clearSchedule(schedule.scheduleType, schedule.userDefined);
      if (schedule.rules?.length || schedule.cameraScheduleRules?.length) memory.schedules.push(schedule);
    },

    readFence: () => memory.fence,
    writeFence: (rules) => void (memory.fence = rules),
  };
}
