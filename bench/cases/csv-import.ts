/*
 * Times the import of 200,000 positions from a CSV file in the real window, against a floor that
 * parses the same text and upserts it through one prepared statement. The file is chosen before
 * the clock starts. The floor runs once the window's measurement is over, on a database of its own
 * helper.
 */
import { parse } from 'csv-parse/sync';
import { join } from 'node:path';
import { navigate } from '../../e2e/support/navigate';
import { chooseImportFile, positionsCsv } from '../../e2e/support/import-files';
import { withMainWindow } from '../../e2e/support/sign-in';
import { type BenchCase, time } from '../harness';
import { unwatchedPage } from '../support/unwatched-page';
import { withDatabase } from '../with-database';

const POSITIONS = 200_000;
const COLLAR = 41001;
const COLUMNS =
  'idDevice acquisitionTime scts originCode ecefX ecefY ecefZ dop fixType mortalityStatus temperature mainVoltage backupVoltage'.split(
    ' ',
  );

function floorOf(text: string): Promise<number> {
  return withDatabase((native) => {
    const upsert = native.prepare(`
      insert into position_entity (composite, satChannels, isValid, isLocal, isUploaded, ${COLUMNS})
      values (?, '', 1, 1, 0, ${COLUMNS.map(() => '?')})
      on conflict (composite) do update set ${COLUMNS.map((name) => `${name} = excluded.${name}`)}`);
    // A single transaction commits once for the whole file instead of once for each row.
    const store = native.transaction(() => {
      for (const [id, acquired, received, ...rest] of parse(text, { from_line: 2 })) {
        // The values are bound by position, so the CSV columns must come in the order of COLUMNS.
        // The appended Z makes the times count as UTC; without it they would be read in the
        // machine's zone.
        upsert.run(id + acquired, id, Date.parse(`${acquired}Z`), Date.parse(`${received}Z`), ...rest);
      }
    });
    return time(store);
  });
}

/** In the real window, from choosing the file to the notice. The collar's upload is switched off. Needs a build. */
const csvImport: BenchCase = async () => {
  const text = positionsCsv(COLLAR, POSITIONS);
  const measured = await withMainWindow('small', async ({ page, session, shell }) => {
    await page.setViewportSize({ width: 1440, height: 900 });
    await page.evaluate((id) => _desktop.item.disableCollarSync(id), COLLAR);
    await navigate(page, '/positions');
    const window = await unwatchedPage(shell.debugPort, page.url());
    await chooseImportFile(page, join(session.home, 'positions.csv'), text);
    const ours = await time(async () => {
      // From here on only `window`, found through the debug port, drives the page. Closing the
      // first connection is part of the measured time.
      await page.context().browser()?.close();
      await window.locator('::-p-aria([name="Import"][role="button"])').click();
      await window.waitForSelector('::-p-text(Position file imported successfully.)', { timeout: 120_000 });
    });
    // The sizes arrive in bytes: 268,435,456 become 256 megabytes.
    const heap = await (await window.createCDPSession()).send('Runtime.getHeapUsage');
    return { ours, peakMegabytes: heap.totalSize / 2 ** 20 };
  });
  return { ...measured, floor: await floorOf(text) };
};

export default csvImport;
