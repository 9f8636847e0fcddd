/*
 * Sends synthetic touches to check that a finger scrolls the table from a column header and the
 * column list from an entry's text, while the entry's icon drags the column instead. Scroll
 * offsets and the order of names tell the outcomes apart.
 */
import { devices, type Locator } from '@playwright/test';
import { press, row } from '../support/controls';
import { openPage } from '../support/navigate';
import { expect, test } from '../support/web-fixtures';

// Touch screens get tooltips of their own kind.
test.use({ userAgent: devices['Pixel 7'].userAgent, hasTouch: true, viewport: { width: 390, height: 800 } });

/** Moves a finger from the middle of the element. */
async function swipe(from: Locator, by: { x?: number; y?: number }): Promise<void> {
  // Waits until the element stands still, which one in a dialog does not at once.
  await from.scrollIntoViewIfNeeded();
  const box = await from.boundingBox();
  if (!box) throw new Error('The element is not shown');
  // Raw touch input goes through the DevTools protocol, which ties this helper to Chromium.
  const session = await from.page().context().newCDPSession(from.page());
  const touch = (type: 'touchStart' | 'touchMove', travelled: number) => {
    const x = box.x + box.width / 2 + travelled * (by.x ?? 0);
    const y = box.y + box.height / 2 + travelled * (by.y ?? 0);
    return session.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x, y }] });
  };
  await touch('touchStart', 0);
  // The finger travels in tenths: with `y: -100`, step 3 lies 30 pixels above the start and step
  // 10 the full 100.
  for (let step = 1; step <= 10; step++) await touch('touchMove', step / 10);
  // An ending touch must list no points, since no finger is left on the screen.
  await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

test('a swipe scrolls where a tooltip or a column begins, and a column moves by its handle', async ({
  signedInPage: page,
}) => {
  await openPage(page, '/collars', 'Collars');
  await row(page, '41001').waitFor();
  await swipe(page.getByRole('columnheader').first(), { x: -150 });
  await expect.poll(() => page.locator('.viewport').evaluate((table) => table.scrollLeft)).toBeGreaterThan(0);

  await press(page, 'More options');
  await page.getByRole('menuitem', { name: 'Edit columns' }).click();
  const list = page.getByRole('list', { name: 'Visible columns' });
  const columns = list.getByRole('listitem');
  const names = () => columns.allTextContents();
  const initial = await names();
  await swipe(columns.nth(6).locator('mat-icon'), { y: -100 });
  await expect.poll(names).not.toEqual(initial);
  const moved = await names();
  // `nth(6)` is looked up anew, so this touches whichever column is seventh after the move.
  await swipe(columns.nth(6).locator('span'), { y: -150 });
  await expect.poll(() => list.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(0);
  // The list has scrolled, and the order must be the one the drag left.
  expect(await names()).toEqual(moved);
});
