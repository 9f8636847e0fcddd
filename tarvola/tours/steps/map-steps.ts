/*
 * Holds the tour of the map page as a fixed list that goes from the selection tree to the tools of
 * the map. The steps on the tree are shared with other pages and are worded here for the map.
 * Apart from the one that expands the tree, the steps change nothing on the page.
 */
import type { TourStep } from '../guide/tour-steps';
import { treeSteps } from './tree-steps';

const tree = treeSteps('the map');

/**
 * The whole sidebar is shown before its single tabs. Expanding "Select All" comes ahead of the
 * focus step, whose icon sits beside an item of the tree; with no such icon on the page, that step
 * is shown in the middle of the window.
 */
export const mapTourSteps: readonly TourStep[] = [
  {
    target: '.left-sidebar',
    title: 'Select',
    text: 'Choose the collars and animals that the map shows.',
    points: [
      'Each kind has its own tab.',
      'The tick boxes show and hide items.',
      'Ticked items appear with their positions and tracks.',
    ],
    side: 'right',
  },
  tree.collars,
  tree.selectAll,
  {
    target: '.map-focus-btn',
    title: 'Focus on map',
    text: 'The focus icon beside a ticked item centres the map on it and zooms in.',
    side: 'right',
  },
  tree.animals,
  {
    target: '#map-positions-filters',
    title: 'Map Filter',
    text: 'The filter icon narrows down the positions of the displayed items, for example to a span of time.',
    side: 'left',
  },
  {
    target: '#map-layers-panel',
    title: 'Map Layers',
    text: 'The layers icon opens the panel that sets the look of the map.',
    points: [
      '<b>Base maps:</b> satellite, road and terrain',
      '<b>Overlays:</b> tracks, arrows, clustering and markers',
      '<b>Quick toggles</b> in the map filter: show all, hide invalid, at least 3D',
    ],
    side: 'left',
  },
  {
    target: '#map-toolbar-measure-distance-btn',
    title: 'Measure Distance',
    text: 'Measure how far two points are apart: draw a line from the start to the end, and click the end once more.',
    side: 'left',
  },
  {
    target: '#map-toolbar-settings-btn',
    title: 'Manage Preferences',
    text: 'Leads to the preferences page, where you set how the map starts by default.',
    side: 'right',
  },
];
