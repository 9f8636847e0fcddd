/*
 * Checks that the user's entry decides whether deviceModes sees a camera, even when it has no
 * data.
 */
import { expect, test } from 'vitest';
import { factory, parameter, user } from '#web/parameters/testing/parameter-records';
import { connectedCollar } from '../../testing/connected-devices';
import { deviceModes } from './device-modes';

test.each([
  { values: [factory('camera', '0'), user('camera', '3019')], hasCameraId: true },
  { values: [factory('camera', '0'), user('camera')], hasCameraId: false },
])('with the values $values the collar has a camera: $hasCameraId', ({ values, hasCameraId }) => {
  // The lookup goes by this pair of numbers, so it has to match the camera's pair in
  // wellKnownParameters.
  const catalogue = [parameter('camera', { subsystemIdentifier: 14, identifier: 2 })];
  expect(deviceModes(connectedCollar(1), catalogue, values)).toMatchObject({ hasCameraId });
});
