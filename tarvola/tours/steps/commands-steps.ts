/*
 * Builds the tour of the commands page: two steps on choosing collars, then five on export,
 * columns and details if there are commands. The later steps open a dialog or the details for the
 * step after them and close what is no longer needed.
 */
import { clickElement, firstTableCell, type TourStep } from '../guide/tour-steps';
import { closeOpenDialog } from '../tour-actions';
import { dragColumnsStep, editColumnsStep, exportSteps, separatorsPoint } from './table-steps';
import { treeSteps } from './tree-steps';

const details = 'quillmark-command-details-sidebar';

const selectionSteps: readonly TourStep[] = [
  {
    target: 'quillmark-commands-page .left-sidebar',
    title: 'Selection',
    text: 'Choose the collars whose commands the table lists.',
    side: 'right',
  },
  { ...treeSteps('the table').selectAll, title: 'Select Collars' },
];

/**
 * Here a click on the first table cell opens the details, not the row's check box as on other
 * pages.
 */
const commandSteps: readonly TourStep[] = [
  ...exportSteps('commands', [
    '<b>Format:</b> CSV',
    separatorsPoint,
    '<b>Files:</b> one CSV file, or one for each device',
  ]),
  {
    ...editColumnsStep,
    // Replaces the shared step's own press, so it has to repeat it. The export dialog is closed
    // first; the other way round, the close could hit whatever the button has just opened.
    onArrival() {
      closeOpenDialog();
      clickElement('#edit-columns');
    },
  },
  dragColumnsStep(details, firstTableCell),
  {
    target: details,
    openedBy: firstTableCell,
    title: 'Command Details',
    text: 'Everything about one command. Scroll to see all sections.',
    points: [
      '<b>Timeline:</b> when it was created, sent, acknowledged, failed or cancelled',
      '<b>Parameters:</b> the values sent, by category and subsystem (read-only)',
      '<b>Schedules</b>',
      '<b>Virtual fence:</b> its map and rules',
    ],
    side: 'left',
    onArrival: closeOpenDialog,
  },
];

export const commandsTourSteps = (hasCommands: boolean): TourStep[] => [
  ...selectionSteps,
  ...(hasCommands ? commandSteps : []),
];
