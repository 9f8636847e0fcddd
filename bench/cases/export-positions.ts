/*
 * Times the export of two million stored positions through the real window, against a plain loop
 * that writes the same table as joined lines. The export dialog is opened before the clock starts,
 * and the file's appearance at the chosen path stops it. The shell's peak memory is read before
 * the floor runs.
 */
import Database from 'better-sqlite3';
import { closeSync, openSync, writeSync } from 'node:fs';
import { stat } from 'node:fs/promises';
import { join } from 'node:path';
import { waitFor } from '../../e2e/support/processes';
import { type BenchCase, peakMegabytesOf, time } from '../harness';
import { withStoredPositions } from '../with-stored-positions';

const POSITIONS = 2_000_000;
const LINES_PER_WRITE = 5000;
const TIME_LIMIT = 600_000;

function writeLines(databasePath: string, target: string): void {
  const database = new Database(databasePath, { readonly: true });
  const file = openSync(target, 'w');
  let lines: string[] = [];
  // Raw rows are arrays that can be joined directly, and iterating holds one row at a time instead
  // of two million.
  const rows = database.prepare<[], unknown[]>('select * from position_entity').raw();
  for (const row of rows.iterate()) {
    // `push` returns the new length, so each 5,000th line triggers a write. POSITIONS must stay a
    // multiple of LINES_PER_WRITE: two million rows make exactly 400 writes and leave nothing
    // over.
    if (lines.push(row.join(',')) === LINES_PER_WRITE) {
      writeSync(file, `${lines.join('\n')}\n`);
      lines = [];
    }
  }
  closeSync(file);
  database.close();
}

/** In the real window, from the click to the saved CSV file. The peak is the shell's. */
const exportPositions: BenchCase = () =>
  withStoredPositions(POSITIONS, async ({ page, shell, session, databasePath }) => {
    const path = join(session.home, 'positions.csv');
    await page.locator('#export-csv').click();
    const ours = await time(async () => {
      await page.locator('mat-dialog-container ::-p-aria([name="Export"][role="button"])').click();
      const isDialog = (url: string) => url.includes('/fileDialog/');
      // The file dialog is a browser target of its own, recognised by its address.
      const dialog = await page.browser().waitForTarget((target) => isDialog(target.url()), { timeout: TIME_LIMIT });
      const dialogPage = await dialog.asPage();
      await dialogPage.locator('::-p-aria([name="Name"][role="textbox"])').fill(path);
      await dialogPage.locator('#confirm').click();
      // While the file is missing, `stat` rejects; the catch turns that into undefined, meaning
      // not there yet.
      await waitFor('the file', () => stat(path).catch(() => undefined), TIME_LIMIT);
    });
    const peakMegabytes = await peakMegabytesOf(shell.process.pid);
    return { ours, floor: await time(() => writeLines(databasePath, join(session.home, 'floor.csv'))), peakMegabytes };
  });

export default exportPositions;
