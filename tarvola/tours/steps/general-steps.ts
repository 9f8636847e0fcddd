/*
 * Holds the welcome tour and the pieces it is made of: the logo, the navigation buttons and the
 * closing hints. The pieces are exported one by one, so that another tour can be put together from
 * them. They are plain data without any action on arrival, and are turned into driver.js steps
 * when a tour is launched.
 */
import type { TourStep } from '../guide/tour-steps';

/**
 * The text ends in a colon because the points follow it as a list in the same popover.
 */
export const logoStep: TourStep = {
  target: '#logo',
  title: 'Dashboard page',
  text: 'The logo leads to the dashboard, which shows side by side:',
  points: ['a table of the last receptions', 'a map of the positions'],
  side: 'right',
};

/**
 * Six steps in a row, one for each button. A button that the page lacks does not drop its step:
 * the popover then stands in the middle of the window and the count stays the same.
 */
export const navigationSteps: readonly TourStep[] = [
  {
    target: '#map-button',
    title: 'Map',
    text: 'See where your devices and animals are.',
    points: ['Follow their positions and tracks.', 'Zoom and pan to any area.', 'Click a marker for its details.'],
    side: 'bottom',
  },
  {
    target: '#devices-button',
    title: 'Devices',
    text: 'Manage your collars, traps and drop-offs.',
    points: ['Check their status.', 'Open their details and settings.'],
    side: 'bottom',
  },
  {
    target: '#animals-button',
    title: 'Animals',
    text: 'Keep track of the animals that you study.',
    points: [
      'Keep a profile of each.',
      'Review their movement history and patterns.',
      'Look into health and behaviour data.',
    ],
    side: 'bottom',
  },
  {
    target: '#commands-button',
    title: 'Commands',
    text: 'Reach your devices in the field.',
    points: ['Send commands and new schedules.', 'See what was sent, and whether it was delivered.'],
    side: 'bottom',
  },
  {
    target: '#events-button',
    title: 'Events',
    text: 'Read what your devices and animals have reported.',
    points: ['Choose the kind of event.', 'Filter for the ones that matter most.'],
    side: 'bottom',
  },
  {
    target: '#data-button',
    title: 'Data',
    text: 'Work with the data that you have collected.',
    points: ['Query and filter it.', 'Analyse it in tables and charts.', 'Export it for your reports.'],
    side: 'bottom',
  },
];

/**
 * The ending is placed in the text as it stands, and the text is rendered as markup, so pass fixed
 * words such as "welcome tour".
 */
export const furtherToursStep = (ending: string): TourStep => ({
  title: 'Additional Tour Guides',
  text: `That was the ${ending}. Other pages have tours of their own: look for the <i>info</i> button, and replay them at any time.`,
  side: 'bottom',
  align: 'center',
});

/**
 * Ends with the hint at other tours, whose text says that this one is over; nothing should follow
 * it.
 */
export const closingSteps: readonly TourStep[] = [
  {
    target: '#help-btn',
    title: 'Help',
    text: 'When you are stuck:',
    points: [
      'Read the user guides and the answers to common questions.',
      'Contact our support.',
      "Look up the application's version.",
    ],
    side: 'bottom',
  },
  {
    target: '#account-btn',
    title: 'User Profile',
    text: 'Your account:',
    points: ['Edit your profile.', 'Set your preferences.', 'Log out.'],
    side: 'bottom',
  },
  furtherToursStep('welcome tour'),
];

/**
 * Comes to 1 + 1 + 6 + 3 = 11 steps. The first has no target, so the greeting stands in the middle
 * of the window.
 */
export const generalWebTourSteps: readonly TourStep[] = [
  {
    title: 'Welcome',
    text: 'Tarvola brings the data of your collars together. Here you can:',
    points: ['manage and share it', 'filter and export it', 'view it in tables and on maps'],
    side: 'right',
  },
  logoStep,
  ...navigationSteps,
  ...closingSteps,
];
