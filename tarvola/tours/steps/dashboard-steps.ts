/*
 * Holds the tour of the dashboard as a fixed list, from the filter panel over the table and the
 * map to a closing hint. The steps only point and explain: none presses anything or waits for an
 * element, so their order matters to the reader alone.
 */
import type { TourStep } from '../guide/tour-steps';
import { furtherToursStep } from './general-steps';

/**
 * The last step has no target and so stands in the middle of the window. Its argument completes
 * the sentence "That was the dashboard tour."
 */
export const dashboardContentTourSteps: readonly TourStep[] = [
  {
    target: '#dashboard-left-sidebar',
    title: 'Filter panel',
    text: 'Decide what the dashboard shows.',
    points: ['Choose collars or animals.', 'Pick one of the filter presets.'],
    side: 'right',
    align: 'center',
  },
  {
    target: '#dashboard-table-view',
    title: 'Table view',
    text: 'The last reception of each collar.',
    points: [
      "<b>Filter</b> the rows in the table's header.",
      '<b>Columns</b> can be reordered, shown and hidden.',
      '<b>Click</b> a row to focus the map on its position.',
      '<b>Tick</b> rows to show their data, map or details.',
      "<b>Drag</b> the table's right border to resize it.",
    ],
    side: 'top',
    align: 'center',
  },
  {
    target: '#dashboard-map-view',
    title: 'Map view',
    text: 'The positions of the listed collars.',
    points: [
      'Click a position for its details, and drag the map to pan.',
      'Change the view style and the map filters in the toolbar.',
      'Reset the zoom, or go on to your map preferences.',
    ],
    side: 'top',
    align: 'center',
  },
  furtherToursStep('dashboard tour'),
];
