/*
 * Holds the tour of the positions page: choosing items in the tree, exporting them, and filtering.
 * The shared tree and export steps are worded here for positions.
 */
import type { TourStep } from '../guide/tour-steps';
import { closeOpenDialog } from '../tour-actions';
import { exportSteps, separatorsPoint } from './table-steps';
import { treeSteps } from './tree-steps';

const tree = treeSteps('the table');

/**
 * The export steps leave their dialog open, so the filter step has to close it on arrival.
 */
export const positionsTourSteps: readonly TourStep[] = [
  {
    target: '.left-sidebar',
    title: 'Selection',
    text: 'Decide for which collars or animals the table lists positions. Each kind has its own tab.',
    side: 'right',
  },
  tree.collars,
  tree.selectAll,
  tree.animals,
  ...exportSteps('positions', [
    '<b>Format:</b> CSV or KML',
    separatorsPoint,
    '<b>Files:</b> one CSV file, or one for each selected collar or animal',
  ]),
  {
    target: '#filter',
    title: 'Filters',
    text: 'Filter the positions by time range, validity and other attributes before you export them.',
    side: 'left',
    onArrival: closeOpenDialog,
  },
];
