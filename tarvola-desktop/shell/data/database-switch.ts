/** The requests that store what devices have recorded. */
const recordingChannels = ['connectionCall.readData', 'event.fileImport', 'terminalConnection.downloadData'];

/**
 * While the database is exchanged, nothing new is stored: it would stay behind in the old one, or be split over both, and
 * the new one may not know the user's devices yet.
 */
export class DatabaseSwitch {
  private static running?: Promise<void>;

  static async during<Result>(work: () => Promise<Result>): Promise<Result> {
    // A second switch would end the refusals of the first.
    DatabaseSwitch.checkChange();
    const { promise, resolve } = Promise.withResolvers<void>();
    DatabaseSwitch.running = promise;
    try {
      return await work();
    } finally {
      DatabaseSwitch.running = undefined;
      resolve();
    }
  }

  /** Completes when the database does not change any more. */
  static async settled(): Promise<void> {
    await DatabaseSwitch.running;
  }

  static checkChannel(name: string): void {
    if (recordingChannels.includes(name)) DatabaseSwitch.checkChange();
  }

  static checkChange(): void {
    if (DatabaseSwitch.running) throw 'The database is being changed. Try again when that is done.';
  }
}
