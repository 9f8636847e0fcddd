/*
 * Decides what a collar can be told remotely and refuses a command that goes beyond it. The
 * collar's communication type comes first: without a road for commands, no parameter or schedule
 * is offered. The rest follows from the parameters of its device type and from values stored on
 * the collar itself. validateCommand checks a command against these same lists, so what is offered
 * and what is accepted stay in step.
 */
import { findFenceFault } from '#common/fence-fault';
import type { ParameterConfigDto } from '#common/records/catalogue/parameter';
import type { ComType } from '#common/records/enumerations/airtime';
import type { OriginCode } from '#common/records/enumerations/event';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { CollarDto } from '#common/records/items/device';
import type { CustomerNewRemoteCommandDto } from '#common/records/schedules/command';
import { deviceTypes } from '../../demo/catalogue/device-types';
import { parameterOf, parameters, parameterValue } from '../../demo/catalogue/parameters';
import { refuse } from '../refusal';
import type { CloudStore } from '../store/cloud-store';
import { scheduleFault } from './schedule-fault';

/** Globalstar only sends, so its collars take no commands. */
const commandRoads: Partial<Record<ComType, OriginCode>> = { IRIDIUM: 'IRIDIUM', GSM: 'GSM_SMS', NB_IOT: 'NB_IOT' };

/**
 * Gives undefined for a collar without a communication type as well as for one whose type has no
 * road, so callers can use the result both as a test and as the origin code.
 */
export const roadTo = ({ comType }: CollarDto) => comType && commandRoads[comType];

const configsOf = (collar: CollarDto) =>
  deviceTypes.find(({ id }) => id === collar.deviceTypeId)?.availableParameters ?? [];

export function remoteParameters(collar: CollarDto): ParameterConfigDto[] {
  // The suffix admits more than WRITE_REMOTE, so a parameter listed here is not necessarily one
  // that may be set; validateCommand tests that separately.
  return roadTo(collar) ? configsOf(collar).filter(({ userAccess }) => userAccess?.endsWith('_REMOTE')) : [];
}

export function remoteSchedules(collar: CollarDto): ScheduleType[] {
  if (!roadTo(collar)) return [];
  const has = (subsystem: number, identifier: number) =>
    configsOf(collar).some(({ parameterId }) => parameterId === parameterOf(subsystem, identifier).id);
  const types: ScheduleType[] = ['GPS', 'VHF'];
  if (has(11, 1)) types.push('COMMUNICATION', 'VIRTUAL_FENCE');
  if (has(10, 5)) types.push('PROXIMITY');
  // This reads the collar's own stored value, not its device type. A value that is missing or not
  // above 1 fails the comparison and leaves CAMERA out.
  if (Number(parameterValue(collar.parameterDataList, 14, 2)) > 1) types.push('CAMERA');
  return types;
}

export function validateCommand(store: CloudStore, collar: CollarDto, command: CustomerNewRemoteCommandDto): void {
  const { schedules = [], parameterDataList = [], virtualFenceConstructionRules: fences, deviceCommand } = command;
  // refuse does not return, so the first broken rule ends the validation and later checks can rely
  // on the earlier ones.
  const fail = (reason: string) => refuse(400, `Collar ${collar.id}: ${reason}.`);
  if (!roadTo(collar)) fail('it cannot receive remote commands');
  if (collar.networkStatus !== 'ACTIVATED') fail('its airtime is not activated');
  // Fences are tested for presence, not length: an empty list counts as content, and applyCommand
  // then replaces the stored fences with it.
  if (!schedules.length && !parameterDataList.length && !fences && !deviceCommand) fail('the command is empty');

  for (const schedule of schedules) {
    const { scheduleType } = schedule;
    if (!remoteSchedules(collar).includes(scheduleType)) fail(`it takes no ${scheduleType} schedule`);
    const fault = scheduleFault(schedule);
    if (fault) fail(`its ${scheduleType} schedule cannot be carried out: ${fault}`);
  }
  for (const { parameterId, data } of parameterDataList) {
    const config = remoteParameters(collar).find((candidate) => candidate.parameterId === parameterId);
    const name = parameters.find(({ id }) => id === parameterId)?.name ?? parameterId;
    if (config?.userAccess !== 'WRITE_REMOTE') fail(`${name} cannot be set remotely`);
    const value = Number(data ?? NaN);
    // A limit that the configuration lacks becomes NaN, with which no comparison holds, so it does
    // not restrict the value.
    if (value < Number(config?.parsedMin) || value > Number(config?.parsedMax)) fail(`${name} is out of range`);
    // The beacon's limits are stored on each collar, in the same unit as the value, and are
    // divided by a million just for the message: 150000000 reads as 150 MHz.
    const [lowest, highest] = [7, 8].map((limit) => Number(parameterValue(collar.parameterDataList, 4, limit)));
    if (parameterId === parameterOf(4, 1).id && (value < lowest || value > highest)) {
      fail(`its beacon sends from ${lowest / 1e6} to ${highest / 1e6} MHz`);
    }
  }
  const fenceFault = findFenceFault(fences ?? []);
  if (fenceFault) fail(fenceFault);
  // An unknown drop-off yields undefined, which differs from the collar's id, so it is refused
  // like one that belongs to another collar.
  if (deviceCommand && store.item('dropOff', Number(deviceCommand.data))?.record.collarId !== collar.id) {
    fail(`it does not carry drop-off ${deviceCommand.data}`);
  }
}
