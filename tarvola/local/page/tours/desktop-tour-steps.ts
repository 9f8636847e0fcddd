/*
 * Holds the steps of the general desktop tour, along with the shorter lists that extend it when a
 * stick is plugged in during the tour. The stick steps are shared by both uses, so their wording
 * stays the same. The step for local devices is also exported, because the device tour starts from
 * it and clicks its target.
 */
import type { TourStep } from '#web/tours/guide/tour-steps';
import { closingSteps, logoStep, navigationSteps } from '#web/tours/steps/general-steps';

/**
 * Checking with satisfies, not a type annotation, keeps target known as a string. The device tour
 * passes it on as a selector, whereas a plain TourStep may have no target, as the welcome step
 * shows.
 */
export const localDevicesStep = {
  target: '[app-tour-guide="local-devices"]',
  title: 'Local Devices',
  text: 'Connect collars to this computer to work with them directly.',
  points: ['Transfer their data.', 'Configure their parameters and schedules.'],
  side: 'bottom',
} satisfies TourStep;

/**
 * Setting points to undefined is needed: the spread would otherwise bring the two bullet points
 * along.
 */
const shortLocalDevicesStep: TourStep = {
  ...localDevicesStep,
  text: 'View all currently connected devices',
  points: undefined,
};

const bluetoothStickStep: TourStep = {
  target: '#bluetooth-stick-button',
  title: 'Bluetooth Stick',
  text: 'A Bluetooth stick was detected. You can now connect devices by Bluetooth.',
  side: 'bottom',
};

const remoteStickStep: TourStep = {
  target: '#rf-stick-button',
  title: 'Remote Stick',
  text: 'A remote stick was detected and is ready to use.',
  side: 'bottom',
};

/** These join a running general tour when their stick is plugged in. */
export const bluetoothStickAdditions: readonly TourStep[] = [bluetoothStickStep, shortLocalDevicesStep];
export const remoteStickAdditions: readonly TourStep[] = [
  remoteStickStep,
  shortLocalDevicesStep,
  {
    target: '#connect-remote-device',
    title: 'Connect Remote Device',
    text: 'Connect Device with Remote Stick',
    side: 'bottom',
  },
];

/**
 * Builds a new array at each call, with the stick steps between navigation and the local database.
 * For (true, false) the Bluetooth step is there and the remote step is left out, so no step points
 * at a button for a stick that is not plugged in.
 */
export const desktopTourSteps = (hasBluetoothStick: boolean, hasRemoteStick: boolean): TourStep[] => [
  {
    title: 'Welcome',
    text: 'Tarvola Desktop is your tool for collars and their data, online or offline.',
    points: [
      'Manage, share, filter and export collar data, and view it in tables and on maps.',
      'Connect collars by Bluetooth, USB or remote stick to transfer their data, configure them and update them.',
    ],
    side: 'right',
  },
  logoStep,
  localDevicesStep,
  ...navigationSteps,
  ...(hasBluetoothStick ? [bluetoothStickStep] : []),
  ...(hasRemoteStick ? [remoteStickStep] : []),
  {
    target: '#local-database-button',
    title: 'Local Database',
    text: 'All your data is kept in a local database. If you like, keep it also in a shared network database that your colleagues can reach.',
    side: 'bottom',
  },
  {
    target: '#sync-button',
    title: 'Sync',
    text: 'Synchronise with the Tarvola Web database: your changes are uploaded, and new data is downloaded.',
    side: 'bottom',
  },
  ...closingSteps,
];
