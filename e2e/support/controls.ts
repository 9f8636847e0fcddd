import type { Page } from '@playwright/test';

/** The last button of that name: an open dialog comes after the page that it covers. */
export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).last();

export const press = (page: Page, name: string | RegExp) => button(page, name).click();

export const openTab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click();

/** Ticks a node of the tree beside a table or the map. */
export const tick = (page: Page, name: string) =>
  page.locator('quillmark-treeview').getByRole('checkbox', { name }).check();

export async function choose(page: Page, label: string, option: string): Promise<void> {
  await page.getByRole('combobox', { name: label }).click();
  await page.getByRole('option', { name: option }).first().click();
}

export const row = (page: Page, text: string) => page.locator('tr.data-row').filter({ hasText: text }).first();

export async function rowAction(page: Page, text: string, action: string): Promise<void> {
  await row(page, text).locator('.row-actions button').click();
  await page.getByRole('menuitem', { name: action }).click();
}
