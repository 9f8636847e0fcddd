/*
 * Checks who may do what with the collars and drop-offs on a terminal. The terminal itself is
 * checked first, for its type and for the right of its connection, and then the user's role on the
 * stored device. Admins skip the roles but not the checks of the terminal or the id.
 */
import { ErrorEnum } from '#common/error.enum';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { RoleEnum } from '#common/records/role';
import { Check } from '#desktop/database/checks/check';
import { CollarEntity } from '#desktop/database/entities/devices/collar.entity';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UtilHardware } from '#desktop/device-facts/util.hardware';
import { Lib } from '#desktop/support/lib';
import { QueryHardware } from '../../query.hardware';
import { checkParameterValues, checkRight, type Right } from './device-checks';

/**
 * The type is looked at before the right, so a collar given as a terminal is refused as invalid
 * input, not as unauthorized.
 */
export function checkTerminal(terminal: DeviceConnection, right: Right = 'write'): void {
  Check.do(UtilHardware.isTerminal(terminal.deviceType), ErrorEnum.INVALID_INPUT);
  checkRight(terminal, right);
}

/**
 * Without a right given, the default of checkTerminal applies, which is write.
 */
export async function checkCollarRole(terminal: DeviceConnection, id: number, role: RoleEnum, right?: Right) {
  checkTerminal(terminal, right);
  Check.id(id);
  if (!Lib.isAdmin) await Check.role.own('collar', id, role);
}

export async function checkDropOffRole(terminal: DeviceConnection, id: number, role: RoleEnum) {
  checkTerminal(terminal);
  Check.id(id);
  Check.authorized(Lib.isAdmin || (await isOwnDropOff(id, role)));
}

/** A handheld terminal stores collars and drop-offs in one list; a release transmitter only drop-offs. */
export async function checkDeviceRole(terminal: DeviceConnection, id: number, role: RoleEnum, dropOffRole = role) {
  checkTerminal(terminal);
  Check.id(id);
  if (Lib.isAdmin) return;
  const mayBeCollar = !UtilHardware.isReleaseTransmitter(terminal.deviceType);
  // A missing collar role is not yet a refusal, since the id may be that of a drop-off.
  if (mayBeCollar && (await Check.role.isOwn('collar', id, role))) return;
  Check.authorized(await isOwnDropOff(id, dropOffRole));
}

export async function checkParameterCommand(collarId: number, values: ParameterDataEntry[]): Promise<void> {
  Check.found(values);
  // The command is meant for the collar, so its device type decides which parameters exist, not
  // that of the terminal.
  const { deviceType } = await QueryHardware.getConnectionContext(collarId);
  await checkParameterValues(values, async (parameterId) => {
    const { parameter, userAccess } = await QueryHardware.getParameterConfig(parameterId, Check.found(deviceType).id);
    const hasAccess = Lib.isAdmin || userAccess === 'WRITE_REMOTE' || userAccess === 'WRITE_LOCAL';
    // An admin needs no user access, but an obsolete or read-only parameter is refused to them
    // too.
    return Boolean(parameter?.write) && !parameter?.obsolete && hasAccess;
  });
}

/** The role on a collar extends to the drop-offs that are fitted to it. */
async function isOwnDropOff(id: number, role: RoleEnum): Promise<boolean> {
  if (await Check.role.isOwn('dropOff', id, role)) return true;
  for (const collar of await SelectQuery.eitherKey(
    CollarEntity,
    ['internalDropOffId', id],
    ['externalDropOffId', id],
  )) {
    // One collar with the role is enough, whether the drop-off is its internal or its external
    // one.
    if (await Check.role.isOwn('collar', collar.id, role)) return true;
  }
  return false;
}
