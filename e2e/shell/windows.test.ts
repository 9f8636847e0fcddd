/*
 * Drives the trial shell's windows as a user would, with key presses from xdotool and clicks
 * through Playwright, and compares what the shell reports or answers with what is on screen. Calls
 * that stay pending until the user acts are started without awaiting; the test then operates the
 * window or menu they open, and awaits the answer last. Window state changes outside the page's
 * control, so it is polled rather than read once.
 */
import { expect } from '@playwright/test';
import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { screenSize } from '../support/session';
import { test } from './trial/fixtures';
import { connectTrial, trialOptions } from './trial/trial';

test('closing the main window quits, and it reopens where it was', async ({ trial, session, launch }) => {
  // A precision of -1 accepts a difference below 5 pixels.
  expect((await trial.call('mainWindow')).width).toBeCloseTo(screenSize.width, -1);
  const browser = await trial.page.context().newCDPSession(trial.page);
  const { windowId } = await browser.send('Browser.getWindowForTarget');
  const bounds = { x: 100, y: 120, width: 900, height: 600 };
  await expect.poll(() => trial.call('mainWindow')).toMatchObject({ isMaximized: true });
  // The protocol refuses a position or size for a maximized window, so it has to be back to
  // normal, and reported as such, before the bounds are set.
  await browser.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'normal' } });
  await expect.poll(() => trial.call('mainWindow')).toMatchObject({ isMaximized: false });
  await browser.send('Browser.setWindowBounds', { windowId, bounds: { left: 100, top: 120, width: 900, height: 600 } });
  await expect.poll(() => trial.call('mainWindow')).toMatchObject(bounds);
  await browser.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'maximized' } });
  // While maximized, the shell still has to report the bounds that the window would return to, not
  // the screen's size.
  await expect.poll(() => trial.call('mainWindow')).toMatchObject({ ...bounds, isMaximized: true });

  await session.xdotool('key', 'alt+F4');
  await expect.poll(() => trial.shell.process.exitCode).toBe(0);

  // The second launch runs in the same session, so it finds what the first shell stored.
  const again = await connectTrial(await launch(trialOptions));
  await expect.poll(() => again.page.evaluate(() => outerWidth)).toBe(screenSize.width);
  expect(await again.call('mainWindow')).toMatchObject({ ...bounds, isMaximized: true });
});

test('shortcuts and menus of the main window', async ({ trial: { page, call }, session }) => {
  await page.getByLabel('First').fill('collar');
  // The title shows that the reload key reached the handler. The pushed entry gives the back key
  // somewhere to go without loading another document, so the text typed above has to survive both
  // keys.
  await page.evaluate(() => {
    _desktop.app.onReload(() => (document.title = 'Asked to reload'));
    history.pushState(null, '', '/collars');
  });

  await session.xdotool('key', 'F5');
  await expect(page).toHaveTitle('Asked to reload');
  await session.xdotool('key', 'alt+Left');
  await expect(page).toHaveURL('http://tarvola.localhost/');
  await expect(page.getByLabel('First')).toHaveValue('collar');

  const width = await page.evaluate(() => innerWidth);
  await session.xdotool('key', 'ctrl+equal', 'ctrl+equal');
  // Two steps together enlarge by 1.2: a page 1200 pixels wide would then measure about 1000.
  await expect.poll(() => page.evaluate(() => innerWidth)).toBeCloseTo(width / 1.2, -1);
  await session.xdotool('key', 'ctrl+0');
  await expect.poll(() => page.evaluate(() => innerWidth)).toBe(width);

  await page.getByLabel('First').selectText();
  // The position is near the field's left edge, where the text begins; a click without one would
  // go to the middle, beyond so short a word.
  await page.getByLabel('First').click({ button: 'right', position: { x: 10, y: 8 } });
  // The page is back at its first entry, so going back has to be the one disabled item, which also
  // means that Cut is enabled for the selection.
  await expect(page.getByRole('menuitem', { disabled: true })).toHaveText(['Go Back']);
  await page.getByRole('menuitem', { name: 'Cut' }).click();
  await expect(page.getByLabel('First')).toHaveValue('');
  await page.getByLabel('Second').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Paste' }).click();
  await expect(page.getByLabel('Second')).toHaveValue('collar');

  for (const [keys, answer] of [
    [['Down', 'Down', 'Return'], 'Two'],
    [['Escape'], undefined],
  ] as const) {
    // Awaiting here would hang, because the answer comes only once the keys below choose an item
    // or dismiss the menu. The first Down reaches "One" and the second "Two".
    const chosen = call('menu', ['One', 'Two']);
    await page.getByRole('menuitem', { name: 'One' }).waitFor();
    await session.xdotool('key', ...keys);
    expect(await chosen).toBe(answer);
  }
});

test('the progress window blocks its parent until closing it cancels', async ({ trial: { shell, page, call } }) => {
  const cancelled = call('synchronize', 'Starting');
  await shell.window('/progress/');
  // The tags have to show up as literal characters, which proves that the message is not taken for
  // HTML.
  await call('progress', 40, '<b>plain</b>');
  const progress = await shell.window('/progress/');
  await expect(progress).toHaveTitle('Synchronizing');
  await expect(progress.getByRole('status')).toHaveText('<b>plain</b>');
  await expect(progress.getByRole('progressbar')).toHaveAttribute('aria-valuenow', '40');
  await expect(page.getByRole('dialog')).toBeAttached();

  await progress.close();
  await cancelled;
  // Playwright clicks only when nothing covers the field, so this fails if the blocking dialog is
  // still there.
  await page.getByLabel('First').click();
});

test('downloads and file choices go through the file dialog', async ({ trial: { shell, page, call }, session }) => {
  const folder = join(session.home, 'exports');
  const [first, second] = [join(folder, 'a.csv'), join(folder, 'b c.csv')];
  await mkdir(folder);
  // Only the second file is made here; the first comes from the download, and the listing below
  // needs both.
  await writeFile(second, '');

  await page.evaluate(() => {
    const href = URL.createObjectURL(new Blob(['1;2']));
    Object.assign(document.createElement('a'), { href, download: 'positions.csv' }).click();
  });
  expect(await shell.answerFileDialog(first)).toEqual({ title: 'Save File', suggestedName: 'positions.csv' });
  // Until the file exists, the read error becomes a string that does not match, and polling goes
  // on.
  await expect.poll(() => readFile(first, 'utf8').catch(String)).toBe('1;2');

  const files = call('selectFiles', ['csv']);
  await expect((await shell.window('/fileDialog/')).getByRole('option')).toHaveText(['a.csv', 'b c.csv']);
  await shell.answerFileDialog(first, second);
  expect(await files).toEqual([first, second]);

  const cancelled = call('selectDir');
  // Answering without a path cancels the dialog.
  await shell.answerFileDialog();
  expect(await cancelled).toBeUndefined();
});

test('the map sign-in answers the address that it is sent back to', async ({ trial: { shell, call }, foreignSite }) => {
  const redirect = 'tarvola://esri-callback';
  const site = await foreignSite((request, response) => {
    // Every other path gets the page with both links, so the number in the path can tell one
    // sign-in window from the next.
    if (request.url === '/grant') response.writeHead(302, { Location: `${redirect}?code=1` });
    else response.writeHead(200, { 'Content-Type': 'text/html' });
    response.end(`<a href="/grant">By redirect</a> <a href="${redirect}?code=2">By link</a>`);
  });

  // Stays unanswered until the first call in the loop takes its place, and then has to end with
  // undefined.
  const replaced = call('authorize', `${site}/replaced`, redirect);
  await shell.window('/replaced');
  for (const [code, name] of [
    [1, 'By redirect'],
    [2, 'By link'],
  ] as const) {
    const answer = call('authorize', `${site}/${code}/`, redirect);
    const portal = await shell.window(`/${code}/`);
    // The window closes while the click is still being acknowledged.
    portal
      .getByRole('link', { name })
      .click()
      .catch(() => undefined);
    expect(await answer).toBe(`${redirect}?code=${code}`);
  }
  expect(await replaced).toBeUndefined();
  // Port 1 stands for a site that cannot be reached, which also has to answer undefined instead of
  // leaving the call pending.
  expect(await call('authorize', 'http://127.0.0.1:1/', redirect)).toBeUndefined();
});
