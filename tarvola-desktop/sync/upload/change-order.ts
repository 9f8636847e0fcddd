import { CatchUtil } from '#desktop/support/catch.util';

/** Keeps the changes to one thing in the order in which they were made, and lets none of them get in the way of a run. */
export class ChangeOrder {
  private static readonly latest = new Map<string, Promise<unknown>>();
  /** The changes that are on their way. */
  private static readonly pending = new Set<Promise<unknown>>();
  private static run?: Promise<unknown>;

  /** Begins the change when the earlier ones of its subjects are done. It is told when all earlier changes are. */
  static make<Result>(subjects: readonly string[], change: (allEarlier: Promise<unknown>) => Promise<Result>) {
    const { latest, pending, run } = ChangeOrder;
    const allEarlier = ChangeOrder.settled();
    const outcome = Promise.all([run, ...subjects.map((subject) => latest.get(subject))]).then(() =>
      change(allEarlier),
    );
    const settled = outcome.then(CatchUtil.ignore(), CatchUtil.ignore());
    pending.add(settled);
    for (const subject of subjects) latest.set(subject, settled);
    void settled.then(() => {
      pending.delete(settled);
      for (const subject of subjects) if (latest.get(subject) === settled) latest.delete(subject);
    });
    return outcome;
  }

  /** Holds new changes up while a run sends the waiting ones or replaces the local data. Those on their way come first. */
  static alone<Result>(step: () => Promise<Result>): Promise<Result> {
    const outcome = ChangeOrder.settled().then(step);
    ChangeOrder.run = outcome.then(CatchUtil.ignore(), CatchUtil.ignore());
    return outcome.finally(() => (ChangeOrder.run = undefined));
  }

  /** Completes when each change made so far is stored, or has failed. */
  static settled(): Promise<unknown> {
    return Promise.all(ChangeOrder.pending);
  }
}
