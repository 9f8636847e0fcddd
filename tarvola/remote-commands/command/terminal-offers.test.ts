/*
 * Checks what a terminal offers for two collars whose types differ in name, in camera and in the
 * list that holds their parameters. Both tests share these types and collars.
 */
import { expect, test } from 'vitest';
import type { DeviceTypeDto } from '#common/records/catalogue/device-type';
import { terminalParameters, terminalSchedules } from './terminal-offers';

const types: DeviceTypeDto[] = [
  {
    id: 'alder',
    identifier: 1,
    name: 'Orbeth Alder',
    availableParameters: [
      { parameterId: 'both', userAccess: 'WRITE_LOCAL' },
      { parameterId: 'obsolete', userAccess: 'WRITE_REMOTE' },
      { parameterId: 'unset' },
    ],
  },
  {
    id: 'duvrin',
    identifier: 2,
    name: 'Duvrin',
    deviceTypeParameterConfigs: [{ parameterId: 'both', userAccess: 'WRITE_REMOTE' }],
  },
];
/**
 * The camera of collar 1 is what brings in the CAMERA schedule below; collar 2 has none.
 */
const collars = [
  { id: 1, deviceTypeId: 'alder', cameraId: 7 },
  { id: 2, deviceTypeId: 'duvrin' },
];

// The Duvrin collar gets DUVRIN_GPS in place of GPS, while VHF goes to both.
test('a terminal offers the schedules of the device types', () => {
  expect(terminalSchedules(collars, types)).toEqual({
    VHF: [1, 2],
    GPS: [1],
    DUVRIN_GPS: [2],
    COMMUNICATION: [1],
    PROXIMITY: [1],
    CAMERA: [1],
  });
});

test('a terminal offers the writable user parameters, merged over the collars, from either list of a type', () => {
  const parameters = ['both', 'obsolete', 'unset'].map((id, identifier) => ({
    id,
    identifier,
    name: id,
    subsystemId: 'system',
    write: true,
    isAvailableAsUserParameter: true,
    obsolete: id === 'obsolete',
  }));
  // "obsolete" fails by its catalogue flag and "unset" by its missing access. "both" keeps the
  // access of collar 1, which comes first.
  expect(terminalParameters(collars, types, parameters)).toEqual([
    { parameterId: 'both', userAccess: 'WRITE_LOCAL', availableForDevices: [1, 2] },
  ]);
});
