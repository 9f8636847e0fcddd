import { Lib } from '#desktop/support/lib';
import { TimeUtil } from '#desktop/support/time.util';
import { Column } from '../../schema/decorators';

/** The actions that wait in the queue while the shell is offline. */
export type UploadAction = 'add' | 'update' | 'delete';

let latestTime = 0;

/** A cloud write that the next synchronisation replays. */
export abstract class AbstractUploadEntity {
  /** The key and the replay order: when the record was made, in milliseconds since 1970. */
  @Column('integer') time: number;
  /** The number of the item, deployment or device. */
  @Column('integer') id: number;
  @Column('text') userEmail: string;
  /** The cloud was asked for the change, and has not answered. Earlier versions have not noted it. */
  @Column('boolean') isSent?: boolean | null = false;

  protected constructor(id: number) {
    // Records made within one millisecond get the following ones, so that they keep their order across the tables.
    this.time = latestTime = Math.max(TimeUtil.now(), latestTime + 1);
    this.id = id;
    this.userEmail = Lib.userEmail;
  }

  /** Makes all further records later than a stored one, although the clock may have been set back since. */
  static continueAfter(time: number): void {
    latestTime = Math.max(latestTime, time);
  }

  static primaryKeys() {
    return ['time'];
  }

  static sequenceColumn() {
    return 'time';
  }
}
