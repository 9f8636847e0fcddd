/*
 * Lists the parameters for motion, mortality, tags, implants, fences and cameras as rows for
 * parameters.ts. The constants at the top hold codings that several rows share, so an edit to one
 * reaches each row that uses it. Subsystem and category are independent: the Virtual Fence is a
 * subsystem of its own but is filed under GPS. Rows follow the order in which they should be
 * numbered, not their identifiers, so Mortality Implant Mode, ID and Listen Time stand together as
 * 13, 22 and 14. Moving a row changes its orderInSubcategory but not its id.
 */
import { HOUR, MINUTE, SECOND } from '../time';
import {
  amount,
  choice,
  coded,
  daytime,
  onOff,
  type ParameterSection,
  power,
  span,
  uhfFrequency,
  whole,
} from './parameter-row';

/**
 * Spread into a row's coding to tie the parameter to firmware 4.1.0 or later. toParameter removes
 * the field again and toConfig passes it on, so the limit appears in the config and not in the
 * parameter. Among the firmware lines of the catalogue, Orbeth Alder's is the one that reaches it:
 * release 4.1.5 lies above the limit, 3.7.6 below. It has to be spread next to the coding, as the
 * High Activity rows do, because a row has no other place for it.
 */
const recent = { minFirmwareVersion: { major: 4, minor: 1, release: 0 } };
/**
 * The codes have a gap, which is why choice gives a list and not a min and max: the permitted
 * values are 0, 1 and 129, and nothing from 2 to 128. The code 129 still fits the single byte that
 * choice reserves. Proximity, both kinds of implant and separation share this coding.
 */
const receiverMode = choice({ 0: 'Off', 1: 'Store', 129: 'Store and send' });
/**
 * With a factor of 1 a step is one millisecond, so raw and displayed limits are the same: 528 to
 * 31,000. The factory value of 1500 in the rows that use it can therefore be compared with these
 * limits directly, unlike the spans counted in SECOND, MINUTE or HOUR.
 */
const listenTime = span(2, 1, 528, 31_000);
/**
 * Each id takes 4 bytes, so a list for 8 ids has a length of 32. The coding sets no range, so the
 * config of such a row has no parsed limits. The rows that use it also have no factory value, and
 * factoryEntries then leaves them out of a new device unless the order supplies one.
 */
const idList = (count: number) => coded('LIST_UNSIGNED_INT_4', 4 * count);

/** What a device measures, and what it listens for. */
export const sensorSections: ParameterSection[] = [
  {
    subsystem: 6,
    category: 'Sensors',
    subcategory: 'Mortality',
    rows: [
      [
        '6d0d',
        10,
        'Mortality Period',
        { ...span(1, HOUR, 1, 168), description: 'Time without movement before a mortality is reported' },
        'WRITE_REMOTE',
        '86400000',
      ],
      ['6d12', 15, 'Hibernation Mode', onOff, 'WRITE_REMOTE', '0'],
      ['6d25', 38, 'Hibernation Delay', span(1, HOUR, 6, 168), 'WRITE_REMOTE', '86400000'],
    ],
  },
  {
    subsystem: 6,
    category: 'Sensors',
    subcategory: 'Activity',
    rows: [
      ['6d1b', 24, 'Acceleration Range', choice({ 2: '±2 g', 4: '±4 g', 8: '±8 g' }), 'WRITE_LOCAL', '4'],
      ['6d22', 32, 'Activity Mode', choice({ 0: 'Off', 1: 'Averages', 2: 'Averages and peaks' }), 'WRITE_REMOTE', '1'],
      ['6d23', 33, 'Motion Data (Acceleration)', onOff, 'WRITE_REMOTE', '0'],
      [
        '6d26',
        39,
        'Acceleration Sample Rate',
        choice({ 1: '2 Hz', 2: '4 Hz', 3: '8 Hz', 4: '16 Hz', 5: '32 Hz' }),
        'WRITE_REMOTE',
        '3',
      ],
      [
        '686e8da2e2bff60af5d6fc3a',
        41,
        'High Activity Window',
        { ...span(2, 1, 1000, 4000), ...recent },
        'NONE',
        '2000',
      ],
      [
        '686e91b3e2bff60af5d6fc42',
        42,
        'High Activity Threshold',
        { ...whole(1, undefined, 10, 20), ...recent },
        'READ_REMOTE',
        '14',
      ],
      [
        '686e92e1e2bff60af5d6fc46',
        43,
        'High Activity Share',
        { ...whole(1, '%', 1, 100), ...recent },
        'READ_REMOTE',
        '33',
      ],
      [
        '686e937ae2bff60af5d6fc4a',
        44,
        'High Activity Pause',
        { ...span(4, SECOND, 0, 86_400), ...recent },
        'READ_REMOTE',
        '180000',
      ],
    ],
  },
  {
    subsystem: 20,
    category: 'Sensors',
    subcategory: 'Magnetometer',
    rows: [
      ['6343dc24e54f334c3f5c3d06', 1, 'Motion Data (Acceleration and Magnetic Field)', onOff, 'WRITE_REMOTE', '0'],
      ['6343dc24e54f334c3f5c3d08', 3, 'Magnetometer Bias', coded('CALIBRATION_BIAS', 12), 'NONE'],
      ['6343dc24e54f334c3f5c3d09', 4, 'Magnetometer Matrix', coded('CALIBRATION_MATRIX', 36), 'NONE'],
      ['6343dc24e54f334c3f5c3d0a', 5, 'Magnetometer Gain', coded('FLOAT', 4), 'WRITE_LOCAL', '1.5'],
    ],
  },
  {
    subsystem: 8,
    category: 'External Sensors',
    subcategory: 'ID Tag',
    rows: [
      ['6d39', 1, 'ID Tag Interval', span(2, 1, 500, 60_000), 'WRITE_LOCAL', '1250'],
      ['6d3d', 5, 'ID Tag Frequency', uhfFrequency, 'READ_LOCAL', '443000000'],
      ['6d3e', 6, 'ID Tag Power', power, 'WRITE_REMOTE', '10'],
      ['6d3f', 7, 'UHF ID Tag', onOff, 'WRITE_REMOTE', '0'],
    ],
  },
  {
    subsystem: 10,
    category: 'External Sensors',
    subcategory: 'Proximity',
    rows: [
      ['6d55', 1, 'Receiver Frequency', uhfFrequency, 'READ_LOCAL', '443000000'],
      ['6d56', 2, 'Proximity Interval', span(4, SECOND, 30, 900), 'WRITE_REMOTE', '300000'],
      ['6d57', 3, 'Proximity Listen Time', listenTime, 'READ_REMOTE', '1500'],
      ['6d58', 4, 'Proximity Sensitivity', { ...coded('SIGNED_INT', 1), unit: 'dBm' }, 'WRITE_REMOTE', '-125'],
      ['6d59', 5, 'Proximity Mode', receiverMode, 'WRITE_REMOTE', '0'],
      ['6d5a', 6, 'Proximity Active Time', span(2, MINUTE, 0, 1080), 'WRITE_LOCAL', '3600000'],
      ['6d73', 34, 'Proximity Start Time', daytime, 'WRITE_REMOTE', '0'],
      ['6d74', 35, 'Proximity End Time', daytime, 'WRITE_REMOTE', '86400'],
      ['6d75', 36, 'Ignored Collars', idList(8), 'WRITE_REMOTE'],
      ['6d76', 37, 'Watched Collars', idList(8), 'WRITE_REMOTE'],
      ['6d72', 33, 'Status Message Mode', onOff, 'WRITE_REMOTE', '0'],
    ],
  },
  {
    subsystem: 10,
    category: 'External Sensors',
    subcategory: 'Implants',
    rows: [
      ['6d5f', 13, 'Mortality Implant Mode', receiverMode, 'WRITE_REMOTE', '0'],
      ['6d68', 22, 'Mortality Implant ID', whole(4), 'WRITE_REMOTE', '0'],
      ['6d60', 14, 'Mortality Implant Listen Time', listenTime, 'READ_REMOTE', '1500'],
      ['6d64', 18, 'Vaginal Implant Mode', receiverMode, 'WRITE_REMOTE', '0'],
      ['6d63', 17, 'Vaginal Implant ID', whole(4), 'WRITE_REMOTE', '0'],
      ['6d65', 19, 'Vaginal Implant Listen Time', listenTime, 'READ_REMOTE', '1500'],
      ['6d69', 23, 'No-Contact Delay', span(2, MINUTE, 15, 180), 'WRITE_REMOTE', '3600000'],
    ],
  },
  {
    subsystem: 10,
    category: 'External Sensors',
    subcategory: 'Separation',
    rows: [
      ['6d6a', 24, 'Separation Mode', receiverMode, 'WRITE_REMOTE', '0'],
      ['6d6e', 28, 'Separation Delay', span(2, MINUTE, 15, 1440), 'WRITE_REMOTE', '3600000'],
      ['6d77', 38, 'Separation Tags', idList(8), 'WRITE_REMOTE'],
      ['6d78', 39, 'Separation Channels', coded('LIST_UNSIGNED_INT_2', 8), 'WRITE_LOCAL', '1,2'],
    ],
  },
  {
    subsystem: 11,
    category: 'GPS',
    subcategory: 'Virtual Fence',
    rows: [
      ['6d94', 1, 'Virtual Fence Mode', onOff, 'WRITE_REMOTE', '0'],
      ['6d95', 2, 'Message on Entering', onOff, 'WRITE_REMOTE', '1'],
      ['6d96', 3, 'Message on Leaving', onOff, 'WRITE_REMOTE', '1'],
      ['6d97', 4, 'Fence Message Limit', whole(1, undefined, 0, 240), 'NONE', '48'],
    ],
  },
  {
    subsystem: 14,
    category: 'Camera',
    subcategory: 'Camera',
    rows: [
      ['6db4', 1, 'Camera Mode', onOff, 'WRITE_REMOTE', '0'],
      ['6db5', 2, 'Camera ID', whole(4), 'WRITE_LOCAL', '0'],
      ['686e9923e2bff60af5d6fc4e', 3, 'Camera Run Time', { ...span(4, SECOND), ...recent }, 'READ_LOCAL', '0'],
    ],
  },
  {
    subsystem: 21,
    category: 'Camera',
    subcategory: 'Recording',
    rows: [
      ['6ded', 1, 'Card Capacity', { ...whole(4, 'byte'), factor: 512 }, 'READ_LOCAL', '256000000000'],
      ['6dee', 2, 'Rotate Image', onOff, 'WRITE_LOCAL', '0'],
      ['6def', 3, 'Record Sound', onOff, 'WRITE_LOCAL', '1'],
    ],
  },
  {
    subsystem: 17,
    category: 'Sensors',
    subcategory: 'Dosimeter',
    rows: [['6dca', 2, 'Data Count', { ...amount('Dosimeter data count', 512), advanced: true }, 'NONE', '0']],
  },
];
