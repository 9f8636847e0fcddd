/**
 * A browser opens six connections to a host and lets further requests wait. They wait here instead, where their time
 * limits have not begun. One connection stays free for token renewals and the network test, which do not queue.
 */
const maxTransfers = 5;
/** The rest stays free for the user's own requests, which must not wait for a download to end. */
const maxLongTransfers = 3;

interface Place {
  isLong: boolean;
  start(): void;
}

/** Bounds the number of transfers that run at once. They start in the order in which they came. */
export class TransferQueue {
  private readonly waiting = new Set<Place>();
  private readonly running = new Set<Place>();

  /** `turn` completes when the transfer may start. Whoever joins has to leave, also before that. */
  join(isLong: boolean): { turn: Promise<void>; leave(): void } {
    const { promise: turn, resolve: start } = Promise.withResolvers<void>();
    const place = { isLong, start };
    this.waiting.add(place);
    this.advance();
    const leave = () => {
      this.waiting.delete(place);
      this.running.delete(place);
      this.advance();
    };
    return { turn, leave };
  }

  private advance(): void {
    for (const place of this.waiting) {
      if (this.running.size >= maxTransfers) return;
      if (place.isLong && [...this.running].filter(({ isLong }) => isLong).length >= maxLongTransfers) continue;
      this.waiting.delete(place);
      this.running.add(place);
      place.start();
    }
  }
}
