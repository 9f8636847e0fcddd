import type { LogMessageType } from '#common/records/desktop';
import type { LogConfig } from './config/config';
import { failureField, printed } from './failures/failure-text';
import { FileUtil } from './file.util';
import { Lib } from './lib';
import { callLogging } from './logging/call-logging';
import { sendCrashReport } from './logging/crash-report';
import { logDurationString } from './logging/log-duration';
import { LogFiles, type LogExcerpt, type LogKind } from './logging/log-files';
import { RequestLog } from './logging/request-log';

const decorators = callLogging((line) => LogUtil.do(line));
const requests = new RequestLog((line) => LogUtil.do(line));

/** Logging never fails its caller. */
function quietly(step: () => void): void {
  try {
    step();
  } catch {
    // There is nowhere left to report this.
  }
}

/** The shell's one logger. Until `set` has run, messages reach standard output only. */
export class LogUtil {
  /** Decorator: logs the operation's tag before each call. */
  static readonly on = decorators.on;
  /** Decorator: logs the tag and the arguments before each call. */
  static readonly args = decorators.args;
  /** Decorator of an asynchronous operation: logs the tag before, and the duration after, each call. */
  static readonly done = decorators.done;
  /** Class decorator: `done` on the operation `do`, `on` on every other static operation. */
  static readonly onMethods = decorators.onMethods;

  private static config?: LogConfig;
  private static logFiles?: LogFiles;
  private static lapStart = Date.now();

  static set(config: LogConfig, folder?: string): void {
    LogUtil.config = config;
    LogUtil.logFiles = folder ? new LogFiles(folder, config.localLog) : undefined;
    if (folder && config.localLog.enabled) quietly(() => FileUtil.initDir(folder));
  }

  static do(message: string, doSend = true, type?: LogMessageType): void {
    console.log(message);
    if (doSend && LogUtil.config?.sendLog) quietly(() => Lib.provider.onLog(message, type));
    LogUtil.local('all', message);
  }

  static success(message: string): void {
    LogUtil.do(message, true, 'success');
  }

  static error(message: string): void {
    LogUtil.do(message, true, 'error');
  }

  static info(message: string): void {
    LogUtil.do(message, true, 'info');
  }

  /** Dead reckoning is talkative, so it stays out of the general log. */
  static dr(message: string): void {
    console.log(message);
    LogUtil.local('deadReckoning', message);
  }

  static throwIpc(failure: unknown, channel: string): void {
    const message = `throw: ${printed(failure)} in ${channel}`;
    LogUtil.do(message);
    LogUtil.local('ipc', message);
  }

  /** The files are written at once; await the result before exiting so that the crash report can leave. */
  static async crash(failure: unknown): Promise<void> {
    const message = failureField(failure, 'message') || printed(failure);
    const grayLog = LogUtil.config?.grayLog;
    LogUtil.local('crash', message);
    const report = grayLog?.enabled ? sendCrashReport(grayLog, `Tarvola Desktop-${message}`) : undefined;
    LogUtil.do(message);
    await report;
  }

  static apiError(text: string): void {
    LogUtil.local('request', text);
    LogUtil.do(text, false);
  }

  static send(channel: string): void {
    requests.sent(channel);
  }

  static invoke(channel: string, start: number, args: readonly unknown[]): void {
    requests.invoked(channel, start, args);
  }

  static updater(event: string): void {
    LogUtil.do(`autoUpdater: ${event}`);
  }

  static obj(value: unknown): void {
    quietly(() => LogUtil.do(printed(JSON.stringify(value))));
  }

  static startTimer(): void {
    LogUtil.lapStart = Date.now();
  }

  /** Logs a lap of the stopwatch and starts the next. */
  static time(title: string, inMilliseconds = false): void {
    const start = LogUtil.lapStart;
    LogUtil.do(`${title} in ${inMilliseconds ? `${Date.now() - start} ms` : logDurationString(start)}`);
    LogUtil.startTimer();
  }

  /** Sends a record to the cloud's JSON log. A failure is the caller's to handle. */
  static async api(logData: object, logDescription = 'no description'): Promise<void> {
    const { Misc } = Lib.provider.api;
    if (!Misc.addJsonLog) return LogUtil.do('addJsonLog not provided');
    await Misc.addJsonLog({ applicationDescription: Lib.applicationDescription, logDescription, logData });
  }

  /** The attachments of an issue report. */
  static files(): LogExcerpt[] {
    return LogUtil.logFiles?.excerpts() ?? [];
  }

  static local(kind: LogKind, message: string): void {
    LogUtil.logFiles?.append(kind, message);
  }
}
