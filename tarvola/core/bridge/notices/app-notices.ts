/*
 * Holds the notice rules for the app group: synchronizing, database connections, paths, drivers
 * and issue reports. Most have fixed texts, while some build theirs from the call's arguments,
 * which follow the message.
 */
import { ErrorEnum } from '#common/error.enum';
import { cancellable, notice, type NoticeRules, silent, texts } from './notice-rule';

export const appNotices: NoticeRules = {
  app: {
    // A partial synchronization shows the shell's text from the marker onwards, so a marker at
    // index 12 drops the 12 characters before it. On success the message is undefined and the
    // second branch applies.
    sync: (message) =>
      message?.includes(ErrorEnum.PARTLY_SYNCHRONIZED)
        ? { error: message.slice(message.indexOf(ErrorEnum.PARTLY_SYNCHRONIZED)) }
        : cancellable('Synchronized successfully with Tarvola Web.', 'Synchronization failed.')(message),
    // For database gps on host local, a failure begins "Failed to connect to postgres database gps
    // on local."
    connectToPostgres: (message, { database, host }) => {
      const target = `postgres database ${database} on ${host}`;
      return notice(message, `Connected to ${target} successfully.`, `Failed to connect to ${target}.`);
    },
    connectToSqlite: texts('Connected to sqlite database successfully.', 'Failed to connect to sqlite database.'),
    setMotionBinPath: cancellable('Changed motion files path successfully.', 'Failed to change motion files path.'),
    resetMotionBinPath: cancellable('Reset motion files path successfully.', 'Failed to reset motion files path.'),
    openPath: texts(undefined, 'Failed to open path.'),
    installDriver: (message, driver) => notice(message, undefined, `Failed to install driver for ${driver}.`),
    gmak: silent,
    reportIssue: texts('Issue reported successfully. Email sent.', 'Failed to report issue.'),
  },
};
