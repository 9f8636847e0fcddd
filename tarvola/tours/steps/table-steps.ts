/*
 * Provides the steps that pages with a table have in common, either fixed or worded by the caller.
 * Several work in pairs: one presses a button on arrival, and the next names that button as its
 * opener and is given time to appear. What a step opens stays open, so the caller's next steps
 * must close it.
 */
import { pressing, type TourStep } from '../guide/tour-steps';
import { openDialog, openFirstTableRowAndScrollDetails } from '../tour-actions';

export const searchStep: TourStep = {
  target: 'table-datatable-search',
  title: 'Search',
  text: 'Search the list. Separate several terms with a comma or a semicolon.',
  side: 'left',
};

export const editColumnsStep: TourStep = {
  ...pressing('#edit-columns'),
  title: 'Edit Columns',
  text: "Opens the panel in which you show and hide the table's columns.",
  side: 'left',
};

const firstRowCheckbox = 'table-datatable-checkbox input';

/** Only a wide window, whose tables have their buttons in the open, shows an item's details beside the list. */
export const itemDetailsOpener = `table-datatable:has(#edit-columns) ${firstRowCheckbox}`;

/**
 * The details selector tells whether they are open already; the opener is what gets clicked if
 * they are not.
 */
export const dragColumnsStep = (details: string, opener = firstRowCheckbox): TourStep => ({
  target: '.column-filters__box',
  openedBy: editColumnsStep.target,
  title: 'Drag & Drop Columns',
  text: 'Arrange the table as you need it.',
  points: [
    'Choose the visible columns.',
    "Drag them into order, here or by the table's column headers.",
    'Save to keep the arrangement.',
  ],
  side: 'left',
  // Acts for the step after this one: the details get their time to open while the user is still
  // reading about columns.
  onArrival: () => openFirstTableRowAndScrollDetails(details, opener),
});

export const manageGroupsStep = (target: string, items: string): TourStep => ({
  target,
  title: 'Manage Groups',
  text: `Organise your ${items} in groups, to select and share them together.`,
  side: 'left',
});

/**
 * Use both steps together, and let the step that follows close the dialog, as the tours of
 * commands and positions do.
 */
export const exportSteps = (rows: string, options: readonly string[]): TourStep[] => [
  {
    ...pressing('#export-csv'),
    title: 'Export',
    text: `Exports the listed ${rows} through the <i>Export Options</i> dialog. Filter them in the right panel first.`,
    side: 'right',
  },
  {
    target: openDialog,
    openedBy: '#export-csv',
    title: 'Export Options',
    text: 'Choose how the export is written.',
    points: options,
    side: 'right',
  },
];

export const separatorsPoint = '<b>Separator</b> of a CSV file: comma, semicolon or tab';
