import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';

/** What has come of a change: the cloud has made it, was never asked for it, or has not judged it. */
export type Reply<Answer> = { outcome: 'accepted'; answer: Answer } | { outcome: 'held' | 'unanswered' };

/** Asks the cloud for a change, unless that is out of reach or an older change has to come first. Raises a refusal. */
export async function askCloud<Answer>(
  cloud: () => Promise<Answer>,
  hasToWait?: () => Promise<boolean | undefined>,
  notAccepted = CatchUtil.offline(),
): Promise<Reply<Answer>> {
  // The outcome decides the rest of a request, not the offline flag, which another request may change at any moment.
  if (Lib.offline || (await hasToWait?.())) return { outcome: 'held' };
  try {
    return { outcome: 'accepted', answer: await cloud() };
  } catch (failure) {
    notAccepted(failure);
    return { outcome: 'unanswered' };
  }
}

/** Keeps the changes to one thing in the order in which they were made, and lets none of them get in the way of a run. */
export class ChangeOrder {
  private static readonly latest = new Map<string, Promise<unknown>>();
  /** The changes that are on their way. */
  private static readonly pending = new Set<Promise<unknown>>();
  private static run?: Promise<unknown>;

  /** Begins the change when the earlier ones of its subjects are done. */
  static make<Result>(subjects: readonly string[], change: () => Promise<Result>): Promise<Result> {
    const { latest, run } = ChangeOrder;
    const earlier = Promise.all([run, ...subjects.map((subject) => latest.get(subject))]);
    return ChangeOrder.track(subjects, earlier.then(change));
  }

  /** Completes when the subject's changes so far are done. What is read before would soon be outdated. */
  static async settledOf(subject: string): Promise<void> {
    await ChangeOrder.latest.get(subject);
  }

  /** Begins a change that nothing may hold up. It is told whether an earlier one of its subject is still on its way. */
  static makeAtOnce<Result>(subject: string, change: (isBehind: boolean) => Promise<Result>): Promise<Result> {
    return ChangeOrder.track([subject], change(ChangeOrder.latest.has(subject)));
  }

  private static track<Result>(subjects: readonly string[], outcome: Promise<Result>): Promise<Result> {
    const { latest, pending } = ChangeOrder;
    const settled = Promise.allSettled([outcome, ...subjects.map((subject) => latest.get(subject))]);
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
