import { indexAt, type PlaybackTrack } from './playback-track';

/** No track plays in less time than this, in milliseconds. */
const MIN_TOTAL_DURATION = 1000;

/**
 * The time of a playback and of each of its tracks. Tracks keep to the clock, but for those that would be over too
 * soon to be seen: these run slower, and the clock waits for them at the end of each of their segments. While it waits
 * for one of them, another can get ahead of it. No time ever goes back.
 */
export class PlaybackClock {
  /** Of the tracks that have left the clock's time, until it has caught up with them. */
  private readonly ownTimes = new Map<PlaybackTrack, number>();
  private readonly startedAt: number;

  constructor(
    private readonly tracks: readonly PlaybackTrack[],
    public time: number,
    private readonly ceil: number,
  ) {
    this.startedAt = time;
  }

  get isOver(): boolean {
    return this.time >= this.ceil && [...this.ownTimes].every(([track, time]) => time >= track.endTime);
  }

  /** Nothing while the track's time has not come. */
  timeOf(track: PlaybackTrack): number | undefined {
    if (track.startTime > this.time) return undefined;
    return this.ownTimes.get(track) ?? Math.min(this.time, track.endTime);
  }

  /** `speed` is data time for each unit of `elapsed`. */
  advance(elapsed: number, speed: number): void {
    let target = Math.min(this.time + elapsed * speed, this.ceil);
    for (const track of this.tracks) {
      if (track.startTime > target) break;
      const from = this.ownTimes.get(track) ?? Math.max(this.time, track.startTime);
      const ownSpeed = (track.endTime - Math.max(this.startedAt, track.startTime)) / MIN_TOTAL_DURATION;
      if (ownSpeed >= speed || from >= track.endTime) {
        if (from <= this.time) this.ownTimes.delete(track);
        continue;
      }
      const time = Math.min(from + elapsed * ownSpeed, track.endTime);
      this.ownTimes.set(track, time);
      if (time === track.endTime) continue;
      // The clock waits for the track, but never goes back to it.
      target = Math.max(this.time, Math.min(target, track.positions[indexAt(track, time) + 1].timestamp));
    }
    this.time = target;
  }
}
