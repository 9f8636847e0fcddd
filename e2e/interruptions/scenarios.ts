import type { Page } from '@playwright/test';
import assert from 'node:assert/strict';
import { waitFor } from '../support/processes';
import type { Shell } from '../support/shell';
import { signIn, submitSignIn } from '../support/sign-in';
import { checkRecordings, downloadCollar, recordedEvents } from './collar';
import { checkOfflineWork, importedEvents } from './offline-work';
import type { FolderName, Prepared } from './prepare';
import type { Stage } from './stage';
import { checkEvents, cloudEvents, forTheCloud, localEvents, ownCollarIds, rowCounts } from './stored';

export interface Scenario {
  database?: FolderName;
  /** Log lines that begin the work, divide it into stretches, and end it. Every stretch is hit equally often. */
  marks: string[];
  /** Kinds of the work's requests, as "METHOD path". Every kind is cut equally often. */
  requests: RegExp[];
  /** Does the work, and ends when that has succeeded or failed. */
  work(stage: Stage, shell: Shell): Promise<unknown>;
  /** Does one more run in a new shell, and fails when something is missing or there twice. */
  recover(stage: Stage, shell: Shell, prepared: Prepared): Promise<void>;
}

const syncRequest = /^(?!HEAD|OPTIONS|GET \/maps|.*(esri\/session|gmak|shared-motion-files))/;
const upload = /^POST \/uploadCollector/;

async function attemptSignIn(_: Stage, shell: Shell): Promise<void> {
  await submitSignIn(shell);
  await waitFor(
    'the end of the sign-in',
    () => shell.process.signalCode ?? shell.output.includes('invoke: auth.login'),
  );
}

/** The next start may well be in the field, where all that was there before has to be there still. */
async function signInOfflineAndSynchronise({ cloud }: Stage, shell: Shell, animalName: string): Promise<Page> {
  await cloud.pause();
  const page = await signIn(shell);
  const [collars, animals] = await page.evaluate(() =>
    Promise.all([_desktop.item.getAll('collar'), _desktop.item.getAll('animal')]),
  );
  assert.deepEqual(collars.map(({ id }) => id).toSorted(), ownCollarIds, 'the collars that are listed offline');
  assert.equal(animals.filter(({ name }) => name === animalName).length, 1, `${animalName} is listed offline`);
  await cloud.resume();
  assert.deepEqual(await page.evaluate(() => _desktop.app.sync()), { success: true });
  return page;
}

function checkAllEvents({ home, cloud }: Stage, prepared: Prepared, added: string[]): void {
  checkEvents('the database', localEvents(home), [...prepared.cloudEvents, ...added]);
  checkEvents('the cloud', cloudEvents(cloud.store), [...prepared.cloudEvents, ...forTheCloud(added)]);
}

async function recoverOfflineWork(stage: Stage, shell: Shell, prepared: Prepared): Promise<void> {
  await signInOfflineAndSynchronise(stage, shell, 'Nova II');
  checkAllEvents(stage, prepared, importedEvents);
  const queues = Object.entries(rowCounts(stage.home)).filter(([table, rows]) => table.includes('_upload_') && rows);
  assert.deepEqual(queues, [], 'what is still queued');
  checkOfflineWork(stage.cloud.store, prepared.commandCount);
}

export const scenarios = {
  'first synchronisation': {
    marks: ['ParameterSync.do', 'UserDownloadSync.do', 'EventDownloadSync.do', 'EventDownloadSync.do done'],
    requests: [syncRequest],
    work: attemptSignIn,
    async recover(stage, shell, prepared) {
      await signIn(shell);
      checkAllEvents(stage, prepared, []);
      // The settings of this computer do not come from the cloud.
      const countsIn = (home: string) => ({ ...rowCounts(home), desktop_window_entity: 0, desktop_database_entity: 0 });
      assert.deepEqual(countsIn(stage.home), countsIn(prepared.folder('synchronised')));
    },
  },

  'queue replay': {
    database: 'queued',
    marks: ['UserUploadSync.do', 'UserUploadSync.share', 'UserUploadSync.do done', 'EventUploadSync.do done'],
    requests: [
      /^POST \/(user|web\/commands)/,
      /^(PUT|DELETE|POST) \/(user|web\/commands|uploadCollector)/,
      syncRequest,
    ],
    work: attemptSignIn,
    recover: recoverOfflineWork,
  },

  migration: {
    database: 'outdated',
    marks: ['Running migrations', 'Successfully run migrations'],
    requests: [],
    work: (_, shell) => shell.window('signIn'),
    recover: recoverOfflineWork,
  },

  'device download': {
    database: 'synchronised',
    marks: ['ReadInterfaceHardware.data', 'MotionHardware.startFile', 'invoke: connectionCall.readData COLLAR_LOGS'],
    requests: [upload],
    work: async (stage, shell) => downloadCollar(stage, await signIn(shell)),
    async recover(stage, shell, prepared) {
      const page = await signInOfflineAndSynchronise(stage, shell, 'Freya');
      // The collar may never come back to the desk, so what was read from it must not wait for a second download.
      const [local, inCloud] = [localEvents(stage.home), cloudEvents(stage.cloud.store)];
      checkEvents('the cloud before the second download', forTheCloud(inCloud), forTheCloud(local));

      assert.deepEqual(await downloadCollar(stage, page), []);
      checkAllEvents(stage, prepared, recordedEvents(prepared.memory));
      await checkRecordings(stage, page, prepared.memory);
    },
  },
} satisfies Record<string, Scenario>;

export type ScenarioName = keyof typeof scenarios;
