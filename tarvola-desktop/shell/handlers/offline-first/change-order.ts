interface Turn {
  /** Completes when the earlier changes of the same subject have. */
  ofSubject?: Promise<void>;
  /** Completes when all earlier changes have. */
  ofAll: Promise<void>;
  done(): void;
}

/** Knows which changes are still on their way, and in which order they were made. */
export class ChangeOrder {
  private readonly subjects = new Map<string, Promise<void>>();
  private all = Promise.resolve();

  /** Whoever enters has to call `done`, also after a failure. Something new has no subject yet. */
  enter(subject?: string): Turn {
    const { promise, resolve } = Promise.withResolvers<void>();
    const { all, subjects } = this;
    this.all = all.then(() => promise);
    if (!subject) return { ofAll: all, done: resolve };

    const ofSubject = subjects.get(subject);
    subjects.set(subject, promise);
    const done = () => {
      if (subjects.get(subject) === promise) subjects.delete(subject);
      resolve();
    };
    return { ofSubject, ofAll: all, done };
  }

  /** Completes when all changes made so far have. */
  settled(): Promise<void> {
    return this.all;
  }
}
