/*
 * Checks by measured boxes and real mouse drags that dialogs stay usable at the edge of the window
 * and in a narrow one. Sizes are compared with those taken earlier in the same test or with small
 * pixel limits, so no exact layout is fixed.
 */
import type { Locator, Page } from '@playwright/test';
import { press } from '../support/controls';
import { expect, test } from '../support/fixtures';
import { openPage } from '../support/navigate';

async function boxOf(locator: Locator) {
  // Playwright gives null for an element that is not visible. Throwing here spares the callers a
  // check.
  const box = await locator.boundingBox();
  if (!box) throw new Error('The element is not shown');
  return box;
}

async function drag(page: Page, from: { x: number; y: number }, by: { x: number; y: number }): Promise<void> {
  await page.mouse.move(from.x, from.y);
  await page.mouse.down();
  // Steps in between produce several move events, as a hand would, instead of one jump.
  await page.mouse.move(from.x + by.x, from.y + by.y, { steps: 5 });
  await page.mouse.up();
}

test('a dialog that was dragged to the edge grows into the window', async ({ mainWindow: page }) => {
  await page.setViewportSize({ width: 1440, height: 800 });
  await openPage(page, '/animals', 'Animals');
  await press(page, 'Edit columns');
  const dialog = page.locator('.custom-dialog');
  const { x, y } = await boxOf(dialog);
  // The pointer holds the dialog 6 pixels below its top and moves up by the whole distance to the
  // window's edge. With y at 100 it goes from 106 to 6, which brings the top to 0.
  await drag(page, { x: x + 200, y: y + 6 }, { x: 0, y: -y });

  const { x: left, y: top, width, height } = await boxOf(dialog);
  await drag(page, { x: left + width - 4, y: top + height - 4 }, { x: 20, y: 40 });
  // The corner is pulled down by 40, but more than 60 must be gained: a height of 500 has to pass
  // 560. The top must still be inside the window afterwards.
  await expect.poll(async () => (await boxOf(dialog)).height).toBeGreaterThan(height + 60);
  expect((await boxOf(dialog)).y).toBeGreaterThan(-1);
});

test('a schedule can be worked in a narrow window', async ({ mainWindow: page }) => {
  await page.setViewportSize({ width: 390, height: 664 });
  await openPage(page, '/commands', 'Commands');
  await press(page, 'Send New Remote Command');
  await page.getByPlaceholder('Add collar').fill('41001');
  await page.keyboard.press('Enter');
  await press(page, 'GPS Schedule');
  await press(page, /^Add GPS Schedule/);

  // A heading under 40 pixels high has not wrapped into several lines.
  expect((await boxOf(page.getByRole('heading', { name: 'New Remote Command' }))).height).toBeLessThan(40);
  await expect(page.getByRole('dialog').getByRole('button', { name: 'Close' })).toBeInViewport({ ratio: 1 });
  const editor = page.getByRole('group', { name: 'Parameters', exact: true }).last();
  // It is as high as what it holds, and scrolls with the recipients and the categories.
  expect(await editor.evaluate(({ clientHeight, scrollHeight }) => scrollHeight - clientHeight)).toBeLessThan(2);
  await page.getByPlaceholder('Add collar').hover();
  await page.mouse.wheel(0, 450);
  await expect(page.getByPlaceholder('Add collar')).not.toBeInViewport();
});
