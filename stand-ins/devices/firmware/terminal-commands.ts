/*
 * Manages what a terminal holds for other devices: a slot for each collar and a list of drop-offs.
 * Commands on a slot's contents go through `slotOf`, which refuses an unknown collar, so
 * `storeCollar` must have made the slot unless the memory began with it.
 */
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { TerminalCommands } from '../../driver/protocol';
import { pagesOf, slotOf } from './data-commands';
import type { Memory } from './memory';
import { asWritten, keyOf } from './parameter-items';

export function terminalCommands(memory: Memory): TerminalCommands {
  function clearStoredSchedules(collarId: number, type: ScheduleType | null): void {
    const slot = slotOf(memory, collarId);
    // With null as type the condition fails for each schedule, so all are removed.
    slot.schedules = slot.schedules.filter(({ scheduleType }) => type && scheduleType !== type);
  }

  return {
    // Amounts are pages of 512 bytes, so 40 records give 2; types without records are not listed.
    listCollars: () =>
      Object.entries(memory.collars).map(([id, { isLegacy = false, records }]) => ({
        collarID: Number(id),
        isLegacy,
        storedData: Object.entries(records)
          .map(([type, stored]) => ({ type, value: pagesOf(stored) }))
          .filter(({ value }) => value > 0),
      })),

    storeCollar(collarId, isStored) {
      // Storing a collar again keeps the slot and its data.
      if (isStored) memory.collars[collarId] ??= { records: {}, telemetry: [], command: [], schedules: [] };
      else delete memory.collars[collarId];
    },

    listDropOffs: () => memory.dropOffs,

    storeDropOff(dropOffId, isStored) {
      // Removing the id first prevents duplicates; an id stored again moves to the end.
      memory.dropOffs = memory.dropOffs.filter((id) => id !== dropOffId).concat(isStored ? dropOffId : []);
    },

    storeRecords: (collarId, type, records) => void (slotOf(memory, collarId).records[type] = records),
    readStoredTelemetry: (collarId) => slotOf(memory, collarId).telemetry,
    clearStoredTelemetry: (collarId) => void (slotOf(memory, collarId).telemetry = []),
    readStoredCommand: (collarId) => slotOf(memory, collarId).command,

    writeStoredCommand(collarId, items, append) {
      const slot = slotOf(memory, collarId);
      const all = [...(append ? slot.command : []), ...items.map(asWritten)];
      // A later item replaces an earlier one with the same key but keeps its place: A, B with B',
      // C appended gives A, B', C.
      slot.command = [...new Map(all.map((item) => [keyOf(item), item])).values()];
    },

    readStoredSchedule: (collarId, type) =>
      slotOf(memory, collarId).schedules.find(({ scheduleType }) => scheduleType === type),
    clearStoredSchedules,

    writeStoredSchedule(collarId, schedule) {
      // Leaves one schedule per type, whatever its `userDefined` says.
      clearStoredSchedules(collarId, schedule.scheduleType);
      slotOf(memory, collarId).schedules.push(schedule);
    },
  };
}
