import { ErrorEnum } from '#common/error.enum';
import { cloudMessage, errorMessage, failureField, printed } from './failures/failure-text';
import { isFailureOfKind, isOnlineError, isRefusal, isRefusedLogin } from './failures/online-test';
import { success } from './failures/success-envelope';
import { Lib } from './lib';
import { LogUtil } from './log.util';
import { TimeUtil } from './time.util';
import { UtilUtil } from './util.util';

type Handler<Result> = (failure: unknown) => Result;

/** How the shell itself ends requests: at a logout, and when it goes offline. */
const ownEndings = [ErrorEnum.LOGGED_OUT, ErrorEnum.OFFLINE_CANCEL];

/** A request that the shell has ended says nothing about the cloud, which may be in use again by now. */
function leaveCloud(failure: unknown): void {
  if (!ownEndings.some((kind) => isFailureOfKind(failure, kind))) Lib.provider.switchToOffline();
}

/** Factories of ready-made failure handlers: `await request().catch(CatchUtil.offline(fallback))`. */
export class CatchUtil {
  static readonly success = success;
  static readonly errorMessage = errorMessage;

  /** Raises a refusal by the cloud again; any other failure takes the shell offline and yields the fallback. */
  static offline(): Handler<undefined>;
  static offline<Fallback>(
    fallback: Fallback,
    status500StayOnline?: boolean,
    throwInAdmin?: boolean,
  ): Handler<Fallback>;
  static offline(fallback?: unknown, status500StayOnline = true, throwInAdmin = true): Handler<unknown> {
    return (failure) => {
      if (Lib.isAdmin ? throwInAdmin : isOnlineError(failure, status500StayOnline)) throw failure;
      if (!Lib.isAdmin) leaveCloud(failure);
      return fallback;
    };
  }

  /** Leaves offline mode without telling the pages, and raises the failure again. */
  static online(): Handler<never> {
    return (failure) => {
      Lib.offline = false;
      throw failure;
    };
  }

  static usbFirmware(collarId: number | string): Handler<never> {
    return (failure) => {
      if (failure !== ErrorEnum.BOOTLOADER_MISSING) throw failure;
      throw `Please attach the magnet to Collar ${collarId} when loading firmware.`;
    };
  }

  /** Ends a failed synchronisation. Only a worker's failure says nothing about the cloud and leaves the shell online. */
  static sync(): Handler<undefined> {
    return (failure) => {
      const stack = failureField(failure, 'stack');
      const details = `${errorMessage(failure)}${stack && ` stack: ${stack}`}`;
      LogUtil.do(failure === ErrorEnum.CANCEL ? 'Sync cancelled' : `Sync error: ${details}`);
      Lib.synchronizing = false;
      if (!isFailureOfKind(failure, ErrorEnum.THREAD)) leaveCloud(failure);
    };
  }

  /** Ends a login that has no data to go on with offline. */
  static firstSync(): Handler<never> {
    return (failure) => {
      throw `${ErrorEnum.NO_USER_DATA} Cause: ${cloudMessage(failure)}`;
    };
  }

  static ignore(): Handler<undefined> {
    return UtilUtil.emptyFunction();
  }

  static firmwareReload(): Handler<never> {
    return () => {
      throw ErrorEnum.RELOAD_FAILED;
    };
  }

  static throwIpc(channel: string): Handler<never> {
    return (failure) => {
      LogUtil.throwIpc(failure, channel);
      throw failure;
    };
  }

  /** Yields null for a queued upload that the cloud refused, so that the replay goes on. */
  static userUpload(label: string): Handler<null> {
    return (failure) => {
      if (!isRefusal(failure)) throw failure;
      LogUtil.do(`${label} userUpload skipped: ${errorMessage(failure)}`);
      return null;
    };
  }

  /** Only a refusal ends a login; after any other failure the offline login takes over. */
  static login(): Handler<undefined> {
    return (failure) => {
      if (isRefusedLogin(failure)) throw ErrorEnum.INVALID_LOGIN;
      leaveCloud(failure);
    };
  }

  static fetch(): Handler<typeof ErrorEnum.REJECT> {
    return (failure) => {
      LogUtil.apiError(`Reject error: ${printed(failure)}`);
      return ErrorEnum.REJECT;
    };
  }

  /** Repeats the step up to `attempts` times; when messages are given, only after exactly these failures. */
  static retry<Result>(
    step: () => Promise<Result>,
    attempts = 1,
    pause = 1000,
    ...messages: string[]
  ): Handler<Promise<Result>> {
    return async (failure) => {
      const isExpected = messages.length === 0 || messages.some((message) => message === failure);
      if (attempts <= 0 || !isExpected) throw failure;
      LogUtil.do(`Bluetooth retry (${attempts} left): ${printed(failure)}`);
      await TimeUtil.wait(pause);
      return step().catch(CatchUtil.retry(step, attempts - 1, pause, ...messages));
    };
  }

  /** Logs the failure, then swallows it or raises its text form. */
  static log(origin: string | undefined, doThrow: true): Handler<never>;
  static log(origin?: string, doThrow?: boolean): Handler<undefined>;
  static log(origin?: string, doThrow = false): Handler<undefined> {
    return (failure) => {
      const text = errorMessage(failure);
      LogUtil.do(origin ? `origin: ${origin} error: ${text}` : text);
      if (doThrow) throw text;
    };
  }

  /** Runs a synchronous step and returns its failure, if any; never its result. */
  static try(step: () => unknown, catcher?: Handler<unknown>): unknown {
    try {
      step();
      return undefined;
    } catch (failure) {
      catcher?.(failure);
      return failure;
    }
  }
}
