/*
 * Answers the requests that list, count, send, check, cancel and report commands, and those that
 * ask what collars can be told remotely. A remote command is validated, stored as CREATED and
 * given a queue time, from which its later states follow. An offline command arrives with its
 * state already decided, so it is stored without a queue time and, if acknowledged, applied at
 * once. Both kinds share one list in the state, which the listing routes filter, sort and cut into
 * pages.
 */
import type { CollarDto } from '#common/records/items/device';
import type {
  CustomerCommandDto,
  CustomerNewRemoteCommandDto,
  OfflineCommandDto,
  RemoteParameterDto,
} from '#common/records/schedules/command';
import { requireItem } from '../items/access';
import { kindOfIdPool } from '../items/item-kinds';
import { refuse } from '../refusal';
import type { Call, Route } from '../route';
import { applyCommand, moveCommand, pendingStates } from './command-progress';
import { remoteParameters, remoteSchedules, roadTo, validateCommand } from './remote-abilities';

/**
 * Searches the table's own entries instead of indexing it with the client's text, so a word such
 * as 'constructor' is refused and does not find an inherited member.
 */
function kindOf(pool: string) {
  return (
    Object.entries(kindOfIdPool).find(([name]) => name === pool)?.[1] ??
    refuse(400, `There is no device class '${pool}'.`)
  );
}

function matching(call: Call): CustomerCommandDto[] {
  const pool = call.query('deviceClassWithOwnIdPool');
  // Each id asked for passes through requireItem before any command is read, and the ids of the
  // records it returns are what the commands are matched against.
  const ids = call.list<number>().map((id) => requireItem(call, kindOf(pool), id).record.id);
  const states = call.values('commandStateFilter');
  return call.state.commands
    .map(({ record }) => record)
    .filter((command) => command.deviceClassWithOwnIdPool === pool && ids.includes(command.idDevice))
    .filter(({ commandState }) => states.length === 0 || states.includes(commandState));
}

function listPage(call: Call): CustomerCommandDto[] {
  const key = call.query('orderBy');
  const sign = call.query('orderDirection').toLowerCase() === 'asc' ? 1 : -1;
  const count = Number(call.query('count'));
  // Pages count from 0: page 2 with a count of 25 starts at 50 and ends before 75. A count of 0
  // makes the start 0 and leaves the end open, so the whole list is returned.
  const start = Number(call.query('page')) * count;
  const valueOf = (command: CustomerCommandDto) => String(Reflect.get(command, key) ?? '');
  // The filters in matching have built a new array, so sorting in place leaves the stored order
  // alone. Numeric collation puts '9' before '10', and equal values fall back to idCommand so that
  // pages do not shift between requests.
  return matching(call)
    .sort((a, b) => sign * (valueOf(a).localeCompare(valueOf(b), 'en', { numeric: true }) || a.idCommand - b.idCommand))
    .slice(start, count ? start + count : undefined);
}

function toStored(call: Call, command: OfflineCommandDto): CustomerCommandDto {
  const insertTs = new Date().toISOString();
  // The spread comes first, so an id, creation time or creator sent by the client is overwritten.
  return { ...command, idCommand: call.store.nextId(), insertTs, creator: call.email, createdBy: call.account.user.id };
}

/**
 * Shared by sending and by the route that only validates, so both apply the same rules. The class
 * is checked first because idDevice is then looked up as a collar.
 */
function validated(call: Call) {
  const command = call.body<CustomerNewRemoteCommandDto>();
  if (command.deviceClassWithOwnIdPool !== 'COLLAR') refuse(400, 'Only collars receive remote commands.');
  const collar = requireItem(call, 'collar', command.idDevice, 'DEVICE_MANAGER').record;
  validateCommand(call.store, collar, command);
  return { command, collar };
}

function send(call: Call): CustomerCommandDto {
  const { command, collar } = validated(call);
  const record = toStored(call, { ...command, commandState: 'CREATED', originCode: roadTo(collar) });
  record.remoteSendAttempts = 0;
  // The queue time is what makes advanceCommands take up this command.
  call.state.commands.push({ record, queuedAt: Date.now() });
  return record;
}

function cancel(call: Call): CustomerCommandDto {
  const id = call.body<number>();
  const command = call.state.commands.find(({ record }) => record.idCommand === id);
  if (!command) refuse(404, `Command ${id} was not found.`);
  requireItem(call, kindOf(command.record.deviceClassWithOwnIdPool), command.record.idDevice, 'DEVICE_MANAGER');
  // An acknowledged command has already changed the device record, and canceling would not undo
  // that, so just the pending states are let through.
  if (!pendingStates.includes(command.record.commandState)) refuse(400, `Command ${id} is not pending.`);
  moveCommand(call.store, command, 'CANCELED');
  return command.record;
}

function reportOffline(call: Call): number {
  const command = call.body<OfflineCommandDto>();
  // The application reports every device that it reads, whatever the user's role on it.
  const least = command.readoutCommand ? 'READER' : 'DEVICE_MANAGER';
  requireItem(call, kindOf(command.deviceClassWithOwnIdPool), command.idDevice, least);
  const record = toStored(call, command);
  call.state.commands.push({ record });
  // With no queue time, advanceCommands will not reach this command, so its settings must be
  // recorded here.
  if (command.commandState === 'ACKNOWLEDGED') applyCommand(call.store, command);
  return record.idCommand;
}

const askedCollars = (call: Call) => call.ids('deviceIds').map((id) => requireItem(call, 'collar', id).record);

/** For each ability, the ids of the collars asked about that have it. */
function collarsBy(call: Call, abilitiesOf: (collar: CollarDto) => string[]): Record<string, number[]> {
  const ids: Record<string, number[]> = {};
  for (const collar of askedCollars(call)) {
    // The list of an ability is created when the first collar with it turns up, so an ability that
    // no collar has is absent from the answer.
    for (const ability of abilitiesOf(collar)) (ids[ability] ??= []).push(collar.id);
  }
  return ids;
}

function listRemoteParameters(call: Call): RemoteParameterDto[] {
  const offers = new Map<string, RemoteParameterDto>();
  for (const collar of askedCollars(call)) {
    for (const config of remoteParameters(collar)) {
      // The copy gives each offer its own device list, so the pushes below do not write into the
      // shared catalogue entry. Where several collars offer a parameter, the first one's
      // configuration is the one returned.
      const offer = offers.get(config.parameterId) ?? { ...config, availableForDevices: [] };
      offer.availableForDevices.push(collar.id);
      offers.set(config.parameterId, offer);
    }
  }
  return [...offers.values()];
}

/**
 * Returns a list, even for a single ability, because collarsBy loops over what it gets.
 */
const deviceCommands = (collar: CollarDto) => (roadTo(collar) ? ['DROP_OFF_RELEASE_LONG'] : []);

export const commandRoutes: Route[] = [
  ['POST', '/web/commands', listPage],
  ['POST', '/web/commands/count', (call) => matching(call).length],
  ['POST', '/web/commands/remote', send],
  ['POST', '/web/commands/remote/validate', (call) => validated(call).command],
  ['POST', '/web/commands/remote/cancel', cancel],
  ['POST', '/web/commands/offline', reportOffline],
  ['GET', '/web/devices/collars/get-remote-parameters', listRemoteParameters],
  ['GET', '/web/devices/collars/get-remote-schedules', (call) => collarsBy(call, remoteSchedules)],
  ['GET', '/web/devices/collars/get-remote-device-commands', (call) => collarsBy(call, deviceCommands)],
];
