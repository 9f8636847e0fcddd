/*
 * Moves queued remote commands through their states by elapsed time and writes the settings of an
 * acknowledged one onto the record of its device. The age of a queued command picks a stage,
 * moveCommand stamps the new state and its times, and acknowledgement leads on to applyCommand.
 * Nothing here runs on a timer: states change by age just when advanceCommands is called, so a
 * command may skip stages between two calls.
 */
import type { CommandState } from '#common/records/enumerations/command';
import type { CustomerNewRemoteCommandDto } from '#common/records/schedules/command';
import { touch } from '../items/item-changes';
import { kindOfIdPool } from '../items/item-kinds';
import type { CloudStore } from '../store/cloud-store';
import type { StoredCommand } from '../store/state';

/** The state that a command has reached so many seconds after it was queued, latest first. */
const stages: [seconds: number, CommandState][] = [
  [180, 'ACKNOWLEDGED'],
  [60, 'SENT_TO_DEVICE'],
  [15, 'SENT_TO_SERVER'],
];

export const pendingStates: CommandState[] = ['CREATED', 'SENT_TO_SERVER', 'SENT_TO_DEVICE'];

function replaceByKey<Entry>(stored: Entry[] = [], changed: Entry[], keyOf: (entry: Entry) => string): Entry[] {
  // A Map keeps the first position but the last value of a repeated key, so a changed entry
  // replaces the stored one in place and new entries follow at the end.
  return [...new Map([...stored, ...changed].map((entry) => [keyOf(entry), entry])).values()];
}

/** Records on the device what a command has set there. An empty value or schedule removes the stored one. */
export function applyCommand(store: CloudStore, command: CustomerNewRemoteCommandDto): void {
  const device = store.item(kindOfIdPool[command.deviceClassWithOwnIdPool], command.idDevice);
  if (!device) return;
  const { record } = device;
  const { parameterDataList, schedules, virtualFenceConstructionRules } = command;
  if (parameterDataList) {
    const entries = parameterDataList.map((entry) => ({ ...entry, isUserData: entry.isUserData ?? false }));
    record.parameterDataList = replaceByKey(
      record.parameterDataList,
      entries,
      (entry) => `${entry.parameterId} ${entry.isUserData}`,
    );
  }
  if (schedules) {
    record.schedules = replaceByKey(
      record.schedules,
      schedules,
      (schedule) => `${schedule.scheduleType} ${schedule.userDefined ?? false}`,
    ).filter((schedule) => schedule.rules?.length || schedule.cameraScheduleRules?.length);
  }
  if (virtualFenceConstructionRules) record.virtualFenceConstructionRules = virtualFenceConstructionRules;
  touch(device);
}

export function moveCommand(store: CloudStore, command: StoredCommand, state: CommandState): void {
  const { record } = command;
  const now = new Date().toISOString();
  record.commandState = state;
  // A command that jumps from CREATED straight to ACKNOWLEDGED still gets its sending times here;
  // one that already has them keeps them.
  if (state !== 'CANCELED' && !record.sendToDeviceTime && state !== 'SENT_TO_SERVER') {
    Object.assign(record, { sendToDeviceTime: now, remoteLastSendAttempt: now, remoteSendAttempts: 1 });
  }
  // Without queuedAt, advanceCommands passes over the command, so a canceled or acknowledged one
  // does not move again.
  if (!pendingStates.includes(state)) delete command.queuedAt;
  if (state !== 'ACKNOWLEDGED') return;
  Object.assign(record, { receivedResponseTime: now, deviceResponses: ['OK'] });
  applyCommand(store, record);
}

export function advanceCommands(store: CloudStore): void {
  for (const command of store.state.commands) {
    if (command.queuedAt === undefined) continue;
    const age = (Date.now() - command.queuedAt) / 1000;
    // The first stage reached wins, which is why the table runs latest first: at 70 seconds 180
    // fails and 60 gives SENT_TO_DEVICE. Below 15 seconds nothing matches and the command stays as
    // it is.
    const state = stages.find(([seconds]) => age >= seconds)?.[1];
    if (!state || state === command.record.commandState) continue;
    moveCommand(store, command, state);
    store.save();
  }
}
