import { expect, type Page } from '@playwright/test';
import { readFile, stat } from 'node:fs/promises';
import type { Shell } from './shell';

/** Goes through the export dialog of the table on screen. `choose` sets the options in the open dialog. */
export async function confirmExport(page: Page, choose?: () => Promise<void>): Promise<void> {
  await page
    .getByRole('button', { name: /^Export( as csv| selected| to \.csv)?$/ })
    .last()
    .click();
  await page.getByRole('dialog').waitFor();
  await choose?.();
  await page.getByRole('dialog').getByRole('button', { name: 'Export' }).click();
}

/** Exports the table on screen through the save dialog, and reads the file back. */
export async function exportTo(page: Page, shell: Shell, path: string, choose?: () => Promise<void>): Promise<Buffer> {
  await confirmExport(page, choose);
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
