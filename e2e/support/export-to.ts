import { expect, type Page } from '@playwright/test';
import { readFile, stat } from 'node:fs/promises';
import type { Shell } from './shell';

/** Exports the table on screen, and reads the file back. `choose` sets the options in the open dialog. */
export async function exportTo(page: Page, shell: Shell, path: string, choose?: () => Promise<void>): Promise<Buffer> {
  await page
    .getByRole('button', { name: /^Export( as csv)?$/ })
    .last()
    .click();
  await page.getByRole('dialog').waitFor();
  await choose?.();
  await page.getByRole('dialog').getByRole('button', { name: 'Export' }).click();
  await shell.answerFileDialog(path);
  await expect
    .poll(() =>
      stat(path).then(
        ({ size }) => size,
        () => 0,
      ),
    )
    .toBeGreaterThan(0);
  return readFile(path);
}
