import { indexAt, type PlaybackTrack } from './playback-track';

/** No track plays in less time than this, in milliseconds. */
const MIN_TOTAL_DURATION = 1000;

/**
 * The time of a playback and of each of its tracks. Tracks keep to the clock, but for those that would be over too
 * soon to be seen: these run slower, and the clock waits for them at the end of each of their segments.
 */
export class PlaybackClock {
  private readonly slowedTimes = new Map<PlaybackTrack, number>();
  private readonly startedAt: number;

  constructor(
    private readonly tracks: readonly PlaybackTrack[],
    public time: number,
    private readonly ceil: number,
  ) {
    this.startedAt = time;
  }

  get isOver(): boolean {
    return this.time >= this.ceil && this.slowedTimes.size === 0;
  }

  /** Nothing while the track's time has not come. */
  timeOf(track: PlaybackTrack): number | undefined {
    if (track.startTime > this.time) return undefined;
    return this.slowedTimes.get(track) ?? Math.min(this.time, track.endTime);
  }

  /** `speed` is data time for each unit of `elapsed`. */
  advance(elapsed: number, speed: number): void {
    let target = Math.min(this.time + elapsed * speed, this.ceil);
    for (const track of this.tracks) {
      if (track.startTime > target) break;
      const from = this.slowedTimes.get(track) ?? Math.max(this.time, track.startTime);
      const ownSpeed = (track.endTime - Math.max(this.startedAt, track.startTime)) / MIN_TOTAL_DURATION;
      if (ownSpeed >= speed || from >= track.endTime) {
        this.slowedTimes.delete(track);
        continue;
      }
      const time = from + elapsed * ownSpeed;
      if (time < track.endTime) {
        this.slowedTimes.set(track, time);
        target = Math.min(target, track.positions[indexAt(track, time) + 1].timestamp);
      } else {
        this.slowedTimes.delete(track);
        target = Math.max(target, track.endTime);
      }
    }
    this.time = Math.max(this.time, target);
  }
}
