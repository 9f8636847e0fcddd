/*
 * Presses things in the page on behalf of the tour steps; where an element is missing, nothing
 * happens.
 */
import { clickElement, openDetailsSoon } from './guide/tour-steps';

export const openDialog = 'mat-dialog-container';

export function closeOpenDialog(): void {
  clickElement(`${openDialog} .btn-close-icon`);
}

/**
 * Matches only while collapsed, so an open tree is not closed by a second press.
 */
export function expandTreeviewSelectAll(): void {
  clickElement('#treeview-select-all button[aria-expanded="false"]');
}

/** Opens the first row's details for the steps that follow. */
export function openFirstTableRowAndScrollDetails(details: string, opener: string): void {
  openDetailsSoon(details, opener);
  // Runs 200 ms after the details were asked for, so that there is content to scroll.
  setTimeout(() => {
    const content = document.querySelector('.mat-mdc-tab-body-content');
    content?.scrollTo({ top: content.scrollHeight, behavior: 'smooth' });
  }, 400);
}
