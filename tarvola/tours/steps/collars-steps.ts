/*
 * Builds the tour of the collars page, whose length depends on whether there are rows and
 * telemetry. The row steps open the details of the first collar and then walk through its tabs,
 * each tab step pressing its own tab on arrival. The tab steps therefore rely on the details that
 * an earlier step has opened.
 */
import { clickElement, pressing, type TourStep } from '../guide/tour-steps';
import { closeOpenDialog } from '../tour-actions';
import { dragColumnsStep, editColumnsStep, itemDetailsOpener, manageGroupsStep, searchStep } from './table-steps';

const dataSteps: readonly TourStep[] = [
  editColumnsStep,
  dragColumnsStep('quillmark-collar-details-layout'),
  {
    target: '#overview-tab',
    openedBy: itemDetailsOpener,
    title: 'Overview',
    text: 'The selected collar at a glance.',
    points: [
      'Details and device specifications',
      'Events status',
      'Users and sharing',
      'Notifications, for data managers',
      'Deployments',
    ],
    side: 'left',
    // Closes a dialog left open by the column steps, then selects the tab that the text describes.
    onArrival() {
      closeOpenDialog();
      clickElement('#overview-tab');
    },
  },
  {
    ...pressing('#map-tab'),
    title: 'Map',
    text: 'The collar on an interactive map.',
    points: ['Pan and zoom.', 'Select a position.', 'Switch the layers.'],
    side: 'left',
  },
  {
    ...pressing('#event-tab'),
    title: 'Event',
    text: "The collar's events. Filter and sort them, and read their details.",
    side: 'left',
  },
];

const telemetryStep: TourStep = {
  ...pressing('#telemetry-tab'),
  title: 'Telemetry',
  text: 'How the collar is set up to take locations and sensor readings.',
  points: ['Look at its schedules for any range of time.', 'Export the telemetry.'],
  side: 'left',
};

/**
 * Telemetry counts only together with rows: false and true give 2 steps, true and false 7, true
 * and true 8.
 */
export const collarsTourSteps = (hasData: boolean, hasTelemetry: boolean): TourStep[] => [
  manageGroupsStep('#mange-groups', 'collars'),
  searchStep,
  ...(hasData ? dataSteps : []),
  ...(hasData && hasTelemetry ? [telemetryStep] : []),
];
