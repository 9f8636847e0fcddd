import { expect, type Page } from '@playwright/test';

/** Takes the running tour to "Done". Every step but those that stand alone has to highlight something that can be seen. */
export async function walkTour(
  page: Page,
  stepCount: number,
  standingAlone = ['Welcome', 'Additional Tour Guides'],
): Promise<void> {
  const popover = page.locator('.driver-popover');
  for (let step = 1; step <= stepCount; step++) {
    await expect(popover.locator('.driver-popover-progress-text')).toHaveText(`${step} of ${stepCount}`);
    const title = await popover.locator('.driver-popover-title').innerText();
    if (!standingAlone.includes(title)) {
      await expect(page.locator('.driver-active-element:not(#driver-dummy-element)'), title).toBeVisible();
    }
    await popover.locator('button', { hasText: step < stepCount ? 'Next' : 'Done' }).click();
  }
  await expect(popover).toHaveCount(0);
  await expect(page.locator('mat-dialog-container')).toHaveCount(0);
}
