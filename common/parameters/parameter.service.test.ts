/*
 * Covers the checks that surround the encoding: whether the parameter, its config and its
 * subsystem are found, whether the device is recent enough, and whether the value lies in its
 * range or in the beacon's band. Each case changes a few fields of one setup that otherwise passes
 * for a suitable value, and `outcome` turns success and failure alike into a value that a table
 * can compare.
 */
import { expect, test } from 'vitest';
import type { ParameterConfigDto } from '../records/catalogue/parameter';
import { type CodecDeviceContext, type CodecParameter, ParameterService } from './parameter.service';

/**
 * Names only what differs from the common setup; what is left out keeps its default or stays
 * undefined.
 */
interface Case {
  data?: string;
  isUserData?: boolean;
  parameter?: Partial<CodecParameter>;
  config?: Partial<ParameterConfigDto>;
  device?: CodecDeviceContext['device'];
}

const base: CodecParameter = {
  id: 'p',
  identifier: 2,
  subsystemId: 's',
  write: true,
  value: 'UNSIGNED_INT',
  length: 1,
};

/**
 * Failures are thrown as plain strings, so the caught value is itself the message to compare. The
 * spreads come last in their objects, which lets a case replace even an id and so make a lookup
 * fail.
 */
function outcome({ data, isUserData, parameter, config, device }: Case): unknown {
  try {
    return ParameterService.isValid(
      { parameterId: 'p', data, isUserData },
      { device, parameterConfigs: [{ parameterId: 'p', ...config }] },
      {
        parameters: [
          { ...base, ...parameter },
          { ...base, id: 'min', identifier: 7 },
          { ...base, id: 'max', identifier: 8 },
        ],
        subsystems: [{ id: 's', identifier: 4 }],
        firmwareVersions: [
          { id: 'old', version: { major: 4, minor: 0, release: 9 } },
          { id: 'new', version: { major: 5, minor: 0, release: 0 } },
        ],
        pcbTypes: [
          { id: 'old', major: 2, minor: 9 },
          { id: 'new', major: 3, minor: 0 },
        ],
      },
    );
  } catch (message) {
    return message;
  }
}

const week = { validValueRange: { min: 1, max: 168 } };
/**
 * One condition for each of the three bytes, split by semicolons. The pattern 1,20,1500 is stored
 * as 1, 20, 30 and passes. The bytes 30, 20, 1 are refused as VHF_PATTERN but accepted as HEX, so
 * the outcome depends on the value type too.
 */
const bytewise = { length: 3, validValueRange: { bytewise: '1;4..200;2..255' } };
const pattern = { ...bytewise, value: 'VHF_PATTERN' } as const;
/**
 * The minimum 4.1.0 lies between the two known versions, 4.0.9 and 5.0.0. The newer one has the
 * smaller minor number, so the major number has to be compared first.
 */
const firmware = { data: '1', config: { minFirmwareVersion: { major: 4, minor: 1, release: 0 } } };
const board = { data: '1', config: { minPcbTypeId: 'new' } };
const limits = [
  { parameterId: 'min', data: '150' },
  { parameterId: 'max', data: '170' },
];
/**
 * Identifier 1, together with the setup's subsystem 4, turns the parameter into the beacon
 * frequency.
 */
const beacon = { parameter: { identifier: 1 }, device: { parameterDataList: limits } };

// Two pairs are easy to misread. Without data, the field becomes 255, which is outside 1 to 168,
// yet a user value may be cleared that way. And 169 passes with a config range of only a maximum,
// because that range replaces the parameter's own instead of adding to it. The beacon's lower
// limit of 150 is itself allowed.
test.each<[Case, true | string]>([
  [{ parameter: { id: 'other' } }, 'parameter was not provided'],
  [{ parameter: { write: false } }, 'not writeable'],
  [{ config: { parameterId: 'other' } }, 'parameterConfig was not provided'],
  [{ parameter: { subsystemId: 'other' } }, 'subsystem not provided'],
  [{ parameter: week, isUserData: true }, true],
  [{ parameter: week }, 'value out of range'],
  [{ data: '169', parameter: week, config: { validValueRange: { max: 200 } } }, true],
  [{ data: '0', parameter: { validValueRange: { min: 0, max: 0 } } }, 'value out of range'],
  [{ data: '3', parameter: { validValueRange: { list: [2, 4] } } }, 'value out of range'],
  [{ data: '1,20,1500', parameter: pattern }, true],
  [{ data: '30,20,50', parameter: pattern }, 'value out of range'],
  [{ data: '1e1401', parameter: { ...bytewise, value: 'HEX' } }, true],
  [firmware, 'parameter requires a min firmware. Please provide the firmware of the device to validate'],
  [{ ...firmware, device: { firmwareVersionId: 'old' } }, 'firmware version on device is too small'],
  [{ ...firmware, device: { firmwareVersionId: 'new' } }, true],
  [board, 'parameter requires a min pcbType. Please provide the pcbType of the device to validate'],
  [{ ...board, device: { pcbTypeId: 'old' } }, 'pcb type version on device is too small'],
  [{ ...board, device: { pcbTypeId: 'new' } }, true],
  [{ config: { minPcbTypeId: 'unknown' } }, 'pcb type not provided'],
  [{ ...beacon, data: '150' }, true],
  [{ ...beacon, data: '149' }, 'Beacon Frequency has to be bigger than 150'],
  [{ ...beacon, data: '171' }, 'Beacon Frequency has to be less than 170'],
  [{ ...beacon, isUserData: true }, true],
  [{ ...beacon, device: {} }, 'min beacon frequency parameter was not provided'],
  [{ ...beacon, device: { parameterDataList: [limits[0]] } }, 'max beacon frequency parameter was not provided'],
])('%j gives %j', (given, expected) => {
  expect(outcome(given)).toBe(expected);
});

// These fail before any range is converted, each at a different check of `parseRange`.
test.each<[Partial<CodecParameter>, string]>([
  [{ id: 'other' }, 'parameter id does not match parameter config'],
  [{ validValueRange: { min: 0, max: 0 } }, 'valid value range needs to be undefined'],
  [{ value: 'FLAGS' }, 'parsing range for this value type is not implemented'],
])('the range of %j is not shown', (parameter, message) => {
  expect(() => ParameterService.parseRange({ ...base, ...parameter }, { parameterId: 'p' })).toThrow(message);
});
