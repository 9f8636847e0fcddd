import type { CompleteApiRequest } from './api-request';
import { ApiHelp } from './api.help';

/**
 * A browser opens six connections of a kind to a host and lets further requests wait. They wait here instead, where
 * their time limits have not begun. One stays free for token renewals and the network test, which do not queue.
 */
const maxTransfers = 5;
/** The others stay free for the user's own requests, which must not wait for a download to end. */
const maxLongTransfers = 3;

interface Place {
  isLong: boolean;
  start(): void;
}

export interface Turn {
  /** Completes when the transfer may start. */
  started: Promise<void>;
  /** Whether the transfer gets a connection of its own. */
  singleUse: boolean;
  /** Whoever joins has to leave, also before its turn. */
  leave(): void;
}

const longOnes = (places: Set<Place>) => [...places].filter(({ isLong }) => isLong).length;

/** The transfers over one kind of connection. They start in the order in which they came. */
class Line {
  private readonly waiting = new Set<Place>();
  private readonly running = new Set<Place>();

  get longTransfers(): number {
    return longOnes(this.waiting) + longOnes(this.running);
  }

  join(isLong: boolean): Omit<Turn, 'singleUse'> {
    const { promise: started, resolve: start } = Promise.withResolvers<void>();
    const place = { isLong, start };
    this.waiting.add(place);
    this.advance();
    const leave = () => {
      this.waiting.delete(place);
      this.running.delete(place);
      this.advance();
    };
    return { started, leave };
  }

  private advance(): void {
    for (const place of this.waiting) {
      if (this.running.size >= maxTransfers) return;
      if (place.isLong && longOnes(this.running) >= maxLongTransfers) continue;
      this.waiting.delete(place);
      this.running.add(place);
      place.start();
    }
  }
}

/** Bounds the number of transfers that run at once. */
export class TransferQueue {
  private readonly reusing = new Line();
  private readonly singleUse = new Line();

  join(request: CompleteApiRequest): Turn {
    const isLong = !request.abort;
    // Long reads would do on either kind of connection, and share them out.
    const singleUse =
      ApiHelp.mustArriveOnce(request) || (isLong && this.singleUse.longTransfers < this.reusing.longTransfers);
    return { singleUse, ...(singleUse ? this.singleUse : this.reusing).join(isLong) };
  }
}
