import { ErrorEnum } from '#common/error.enum';
import type { DeviceConnection, DeviceReference } from '#common/records/devices/connection';
import type { DeviceDataType } from '#common/records/enumerations/connection';
import type { SuccessResult } from '#common/records/result';
import { Check } from '#desktop/database/checks/check';
import { Platform } from '#desktop/platform/platform';
import { CatchUtil } from '#desktop/support/catch.util';
import { toFailureResult } from '#desktop/support/failures/success-envelope';
import { findConnection, managerOf } from './device-list';
import { BluetoothConnection } from './managers/bluetooth.connection';
import type { LinkManager } from './managers/link-manager';
import { UsbConnection } from './managers/usb.connection';
import { abandon, type OpenCall, OpenCalls } from './open-calls';

/** A live connection whose lock is held, and the manager of its link. */
export interface Session {
  manager: LinkManager;
  connection: DeviceConnection;
}

export interface Call<Result> {
  result: Promise<Result>;
  cancel?(): unknown;
}

type Release = () => void;

const running = new Set<Promise<unknown>>();

/** Completes when what devices have taken so far is stored, or has failed. */
export const requestsSettled = (): Promise<unknown> => Promise.allSettled(running);

/** Runs an operation on the live connection, under its lock and with the computer kept awake. */
export function blocker<Result>(
  reference: DeviceReference,
  operation: (session: Session) => Promise<Result>,
): Promise<Result> {
  const outcome = runLocked(reference, operation);
  running.add(outcome);
  return outcome.finally(() => running.delete(outcome));
}

async function runLocked<Result>(
  reference: DeviceReference,
  operation: (session: Session) => Promise<Result>,
): Promise<Result> {
  // Nothing waits before the lock is taken, so two requests never both get it.
  const connection = findConnection(reference);
  const manager = managerOf(connection);
  const free = lockConnection(manager, connection);
  let allowSleep: Release | undefined;
  CatchUtil.try(() => (allowSleep = Platform.powerSave.block()));
  try {
    return await operation({ manager, connection });
  } finally {
    free();
    CatchUtil.try(() => allowSleep?.());
  }
}

/** `blocker` for an action that answers only whether it succeeded; a refused lock is such an answer too. */
export function blockerAction(
  reference: DeviceReference,
  action: (session: Session) => Promise<unknown>,
): Promise<SuccessResult> {
  return blocker(reference, action).then(() => ({ success: true }), toFailureResult);
}

/**
 * `blocker` for a long call, which can be cancelled by its device. Downloads name their data type. The call counts as
 * open while it is still prepared or waits for its link, or a logout at that moment would leave it running.
 */
export function blockerCall<Result>(
  reference: DeviceReference,
  start: (session: Session, cancelled: AbortSignal) => Promise<Call<Result>>,
  dataType?: DeviceDataType,
): Promise<Result> {
  return blocker(reference, async (session) => {
    const preparation = new AbortController();
    const open: OpenCall = { _connection: session.connection, cancel: () => preparation.abort(), dataType };
    OpenCalls.add(open);
    try {
      const call = await start(session, preparation.signal);
      open.cancel = () => call.cancel?.();
      if (preparation.signal.aborted) abandon(open);
      return await call.result;
    } finally {
      OpenCalls.closeCall(open);
    }
  });
}

export function lockManager(manager: LinkManager): Release {
  checkFree(manager);
  manager.isBlocked = true;
  return () => (manager.isBlocked = false);
}

/** Devices on cables and behind sticks are locked one by one; the other links as a whole. */
function lockConnection(manager: LinkManager, connection: DeviceConnection): Release {
  const usbKey = UsbConnection.toUsbId(connection);
  if (usbKey) return lockKey(manager, UsbConnection.blockedIds, usbKey);
  const bluetoothKey = BluetoothConnection.toBleId(connection);
  if (!bluetoothKey) return lockManager(manager);
  const free = lockKey(manager, BluetoothConnection.blockedIds, bluetoothKey);
  BluetoothConnection.updateBlocked();
  return () => {
    free();
    BluetoothConnection.updateBlocked();
  };
}

/** A stopped manager starts a new list, so an operation that outlives its login frees no lock of the next one. */
function lockKey(manager: LinkManager, blockedIds: string[], key: string): Release {
  checkFree(manager, blockedIds.includes(key));
  blockedIds.push(key);
  return () => blockedIds.splice(blockedIds.indexOf(key), 1);
}

function checkFree({ isBlocked, managerName }: LinkManager, isKeyTaken = false): void {
  Check.do(!isBlocked && !isKeyTaken, `${managerName} ${ErrorEnum.ALREADY_IN_USE}`);
}
