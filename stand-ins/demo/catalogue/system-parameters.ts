/*
 * Lists the parameters for identity, time, status, stored data and the drop-off as rows for
 * parameters.ts. Several identity rows have no factory value because it differs from device to
 * device: buildDevice fills in Production Number, PCB Type, Device ID and the two version rows
 * under keys such as '1:4'. Those keys are built from the subsystem and the second field of a row,
 * so renumbering a row here breaks them there. Factory values are in displayed units: the Relative
 * Release Time is limited to 157,680,000 steps of a SECOND, while its factory value is 730 days
 * written in milliseconds.
 */
import { HOUR, SECOND } from '../time';
import { amount, choice, coded, onOff, type ParameterSection, span, whole } from './parameter-row';

/**
 * The limits are raw values, and the coding itself names no offset. toConfig knows the TIME_ZONE
 * type and adds -128, which turns 80 and 184 into -48 and 56. The factory value '0' of the UTC
 * Correction is already a displayed value and corresponds to raw 128. The Temperature row has the
 * same shift but states it as its own offset, so its parameter record shows the offset while the
 * one for the time zone does not.
 */
const timeZone = { ...coded('TIME_ZONE', 1), validValueRange: { min: 80, max: 184 } };
/**
 * Builds a Memory section for the subsystem that owns the data. The owner and the place of display
 * differ on purpose: memory(5, ...) files the Globalstar row under System, but parameterConfigs
 * still includes it just for device types that have subsystem 5. The sections for the various
 * subsystems share one category and subcategory, which parameterCategories merges into a single
 * Memory entry. As an arrow function in a constant, it must be declared before systemSections,
 * which calls it while the module loads.
 */
const memory = (subsystem: number, ...rows: ParameterSection['rows']) => ({
  subsystem,
  category: 'System',
  subcategory: 'Memory',
  rows,
});

/** What a device is, how it is doing, and how much data it holds. */
export const systemSections: ParameterSection[] = [
  {
    subsystem: 1,
    category: 'System',
    subcategory: 'Identity',
    rows: [
      ['6c7f', 0, 'Device Name', coded('STRING', 16), 'NONE'],
      ['6c80', 1, 'Production Number', whole(4, undefined, 1, 16_777_215), 'READ_LOCAL'],
      ['6c81', 2, 'Batch Number', whole(4), 'NONE', '7115'],
      ['6c82', 3, 'PCB Type', coded('VERSION_1_1_1_1', 4), 'READ_LOCAL'],
      ['6c83', 4, 'Device ID', whole(4, undefined, 1, 16_777_215), 'READ_REMOTE'],
      ['6c86', 7, 'Bootloader Version', coded('DATE_AND_VERSION_1_1_1', 6), 'READ_LOCAL'],
      ['6c87', 8, 'Firmware Version', coded('DATE_AND_VERSION_1_1_1', 6), 'READ_REMOTE'],
      ['6c8a', 11, 'Bootloader Build', coded('STRING', 8), 'NONE', 'Release'],
      ['6c8b', 12, 'Firmware Build', coded('STRING', 8), 'NONE', 'Release'],
      ['6cac', 46, 'Previous Firmware Version', coded('DATE_AND_VERSION_1_1_1', 6), 'NONE'],
      ['6cad', 47, 'Processor Serial Number', coded('HEX_DOT', 8), 'NONE', '62.f8.47.15.1a.11.2b.00'],
      ['6cb1', 51, 'Production Date', coded('DATE', 3), 'READ_REMOTE', '9210'],
    ],
  },
  {
    subsystem: 1,
    category: 'System',
    subcategory: 'Time',
    rows: [
      ['6c84', 5, 'Device Time', { ...coded('DATE_TIME', 4), write: true }, 'READ_LOCAL'],
      ['6c85', 6, 'UTC Correction', timeZone, 'WRITE_REMOTE', '0'],
    ],
  },
  {
    subsystem: 1,
    category: 'System',
    subcategory: 'Status',
    rows: [
      ['6c88', 9, 'Main Voltage', whole(2, 'mV'), 'READ_LOCAL', '3660'],
      ['6c90', 18, 'Backup Voltage', whole(2, 'mV'), 'READ_LOCAL', '3620'],
      ['6c89', 10, 'Temperature', { ...coded('RANGE', 1), unit: '°C', offset: -128 }, 'READ_LOCAL', '21'],
      ['6c91', 19, 'Device State', choice({ 0: 'Inactive', 1: 'Active' }), 'READ_LOCAL', '1'],
      ['6c8e', 16, 'Visibility Flags', { ...coded('FLAGS', 4), write: true }, 'NONE', '4294967295'],
      ['6c94', 22, 'Operating Time', { ...coded('TIME', 4), unit: 's' }, 'READ_LOCAL', '2592000'],
      ['6c95', 23, 'Last Battery Change', coded('DATE_TIME_AND_UNSIGNED_INT', 6), 'NONE', '795744000,1'],
      ['6c8f', 17, 'Reset Count', whole(1), 'NONE', '0'],
      ['6cab', 45, 'Last Resets', coded('LIST_DATE_TIME_AND_HEX_8', 32), 'NONE'],
    ],
  },
  memory(
    1,
    ['6c92', 20, 'Memory Size', { ...whole(4, 'byte'), factor: 512 }, 'READ_LOCAL', '4012638208'],
    ['6cae', 48, 'Sector Size', whole(2, 'byte'), 'NONE', '512'],
    ['6caf', 49, 'Sectors per Block', whole(2), 'NONE', '128'],
    ['6cb0', 50, 'Page Size', whole(2, 'byte'), 'NONE', '4096'],
    ['6cb3', 53, 'Debug Log', amount('Debug log data sector count', 512), 'READ_LOCAL', '512'],
  ),
  memory(2, ['6cb8', 3, 'GPS', amount('GPS Data Count', 1, 'fixes'), 'READ_LOCAL', '0']),
  memory(5, ['6d09', 7, 'Globalstar CSQ', amount('Globalstar CSQ Data Count', 512), 'READ_LOCAL', '0']),
  memory(
    6,
    ['6d18', 21, 'Acceleration', amount('Acceleration Data Count', 32_768), 'READ_LOCAL', '0'],
    ['6d27', 40, 'Activity', amount('Activity Data Count', 264), 'READ_LOCAL', '0'],
  ),
  memory(7, ['6d37', 3, 'Iridium CSQ', amount('Iridium CSQ Data Count', 512), 'READ_LOCAL', '0']),
  memory(
    10,
    ['6d5c', 10, 'Proximity', amount('Proximity Data Count', 512), 'READ_LOCAL', '0'],
    ['6d6f', 30, 'Mortality Implant Receiver', amount('Mortality Implant Receiver Data Count', 512), 'READ_LOCAL', '0'],
    ['6d70', 31, 'Vaginal Implant Receiver', amount('Vaginal Implant Receiver Data Count', 512), 'READ_LOCAL', '0'],
    ['6d71', 32, 'Separation Receiver', amount('Separation Receiver Data Count', 512), 'READ_LOCAL', '0'],
  ),
  memory(12, ['6da3', 6, 'GSM CSQ', amount('GSM CSQ Data Count', 512), 'READ_LOCAL', '0']),
  memory(13, ['6dad', 4, 'Vaginal Implant', amount('Vaginal Implant Data Count', 512), 'READ_LOCAL', '0']),
  memory(
    15,
    ['6dba', 5, 'Logger Acceleration', amount('Logger Acceleration Data Count', 512), 'READ_LOCAL', '0'],
    ['6dbb', 6, 'Logger Magnetic Field', amount('Logger Magnetic Field Data Count', 512), 'READ_LOCAL', '0'],
    ['6dbc', 7, 'Logger Pressure', amount('Logger Pressure Data Count', 512), 'READ_LOCAL', '0'],
    ['6dbd', 8, 'Logger Light', amount('Logger Light Data Count', 512), 'READ_LOCAL', '0'],
    ['6dbe', 9, 'Logger Temperature', amount('Logger Temperature Data Count', 512), 'READ_LOCAL', '0'],
  ),
  memory(19, ['6de4', 20, 'IoT CSQ', amount('IoT CSQ Data Count', 512), 'READ_LOCAL', '0']),
  memory(20, ['6de9', 2, 'Magnetic Field', amount('Magnetic Field Data Count', 32_768), 'READ_LOCAL', '0']),
  {
    subsystem: 16,
    category: 'Drop-Off',
    subcategory: 'Release',
    rows: [
      ['6dc2', 3, 'Release Time Mode', choice({ 0: 'Off', 1: 'Absolute', 2: 'Relative' }), 'WRITE_LOCAL', '2'],
      ['6dc3', 4, 'Absolute Release Time', coded('DATE_TIME', 4), 'WRITE_LOCAL', '915192000'],
      [
        '6dc4',
        5,
        'Relative Release Time',
        span(4, SECOND, 0, 5 * 365 * 86_400),
        'WRITE_LOCAL',
        String(730 * 24 * HOUR),
      ],
      ['6dc5', 6, 'Radio Firing', onOff, 'READ_REMOTE', '1'],
    ],
  },
];
