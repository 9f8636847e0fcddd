/*
 * Words each request as one line for `write`. Sends and invocations share one set of channels that
 * are left out. `motion.getData` goes another way: its requests are counted until a pause ends the
 * burst. Of the arguments only booleans, numbers and strings are printed, and none on channels
 * that begin with `apiKeys.`.
 */
import { logDurationString } from './log-duration';

const hiddenChannels = new Set(['deadReckoning.getPositions', 'deadReckoning.onStatus', 'app.createMarkerIconFile']);
const bundledChannel = 'motion.getData';
const bundlePause = 2000;

const isPlain = (value: unknown) => ['boolean', 'number', 'string'].includes(typeof value);

/** Words the traffic of the request channel, keeping floods and secrets out of the log. */
export class RequestLog {
  private bundle?: { start: number; count: number; timer: NodeJS.Timeout };

  constructor(private readonly write: (line: string) => void) {}

  sent(channel: string): void {
    if (!hiddenChannels.has(channel)) this.write(`send: ${channel}`);
  }

  invoked(channel: string, start: number, args: readonly unknown[]): void {
    if (channel === bundledChannel) return this.addToBundle(start);
    if (hiddenChannels.has(channel)) return;
    const kept = channel.startsWith('apiKeys.') ? [] : args.filter(isPlain);
    const shown = channel === 'app.response' ? kept.slice(0, 1) : kept;
    this.write(`invoke: ${channel} ${shown.join(',')} in ${logDurationString(start)}`);
  }

  /** A chart asks in bursts; each burst becomes one line once it has ended. */
  private addToBundle(requestStart: number): void {
    clearTimeout(this.bundle?.timer);
    const start = this.bundle?.start ?? requestStart;
    const count = (this.bundle?.count ?? 0) + 1;
    // Worded here and not in the timer, so the duration runs from the burst's first request to its
    // latest and leaves out the pause.
    const line = `invoke(${count}): ${bundledChannel} in ${logDurationString(start)}`;
    const timer = setTimeout(() => {
      this.bundle = undefined;
      this.write(line);
    }, bundlePause);
    // Unreferenced, so a waiting line does not keep the process alive; if the process ends first,
    // that line is lost.
    this.bundle = { start, count, timer: timer.unref() };
  }
}
