/*
 * Lists the parameters of the positioning, beacon and radio subsystems as plain rows, which
 * parameters.ts joins with the system and sensor rows. A subsystem may be split over several
 * sections: the beacon has one for its transmitter and one for its patterns, both under subsystem
 * 4. Factory values are written as displayed, not as raw steps. The Maximum Fix Time is limited to
 * 60 to 600 steps of a SECOND, yet its factory value is '180000' milliseconds; the two can be
 * compared once toConfig has multiplied the limits by the factor.
 */
import { HOUR, SECOND } from '../time';
import {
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
 * Shared by the beacon frequency and by its minimum and maximum, so a change here moves the limits
 * of all three. This range is wider than the factory minimum and maximum of 146,200,000 and
 * 157,200,000 Hz. The frequencies that buildDevice hands out run from 150,000,000 to 154,975,000
 * Hz and lie within both.
 */
const vhfFrequency = whole(4, 'Hz', 100_000_000, 250_000_000);
/**
 * The permitted values are a single string under bytewise instead of a min, max or list. toConfig
 * reads just those three, so configs for this coding have no parsed limits; the string reaches
 * clients of the catalogue through the parameter record, where the whole coding is spread.
 */
const pattern = { ...coded('VHF_PATTERN', 3), validValueRange: { bytewise: '1,2,3;4..200;2..255' } };
/**
 * The order of the two spreads matters. whole supplies the range from 1 to max, and coded then
 * replaces the value type with MESSAGE_MODE but leaves the range alone; swapped, the type would
 * end up as UNSIGNED_INT. The maximum depends on the link: 2 positions for Globalstar, 8 for GSM,
 * 18 for Iridium and 24 for IoT. The description given here replaces the parameter name that
 * toParameter would otherwise use.
 */
const fixesPerMessage = (max: number) => ({
  ...whole(1, undefined, 1, max),
  ...coded('MESSAGE_MODE', 1),
  description: 'Positions in each message',
});

/** The satellite receiver, the beacon and the links over which a device reports. */
export const radioSections: ParameterSection[] = [
  {
    subsystem: 2,
    category: 'GPS',
    subcategory: 'Fixes',
    rows: [
      ['6cb7', 2, 'Maximum Fix Time', span(2, SECOND, 60, 600), 'READ_REMOTE', '180000'],
      [
        '6cb9',
        4,
        'GPS Skip Count',
        { ...whole(1), description: 'Positions that are stored but not sent, after each one sent' },
        'WRITE_REMOTE',
        '0',
      ],
      ['6cba', 5, 'Tracking Time', span(2, SECOND, 0, 600), 'NONE'],
      ['6cc2', 13, 'Minimum Satellites', whole(1, undefined, 0, 6), 'READ_REMOTE', '6'],
    ],
  },
  {
    subsystem: 3,
    category: 'Communication',
    subcategory: 'UHF',
    rows: [
      ['6cc4', 1, 'UHF Transmit Frequency', uhfFrequency, 'READ_LOCAL', '441000000'],
      ['6cc5', 2, 'UHF Receive Frequency', uhfFrequency, 'READ_LOCAL', '441000000'],
      ['6cc6', 3, 'UHF Power', power, 'WRITE_LOCAL', '10'],
      ['6cc7', 4, 'UHF Channel', whole(1), 'NONE', '0'],
      ['6cc8', 5, 'UHF Retries', whole(1), 'NONE', '0'],
      ['6cc9', 6, 'UHF Start Time', daytime, 'WRITE_REMOTE', '0'],
      ['6cca', 7, 'UHF End Time', daytime, 'WRITE_REMOTE', '86400'],
      ['6ccb', 8, 'UHF Mode', onOff, 'WRITE_REMOTE', '1'],
    ],
  },
  {
    subsystem: 4,
    category: 'Beacon',
    subcategory: 'Transmitter',
    rows: [
      ['6cd4', 1, 'Beacon Frequency', vhfFrequency, 'WRITE_REMOTE', '151000000'],
      ['6cd5', 2, 'Beacon Power', power, 'WRITE_REMOTE', '10'],
      ['6cd6', 3, 'Beacon Frequency Step', whole(1), 'NONE', '8'],
      ['6cda', 7, 'Minimum Beacon Frequency', vhfFrequency, 'READ_REMOTE', '146200000'],
      ['6cdb', 8, 'Maximum Beacon Frequency', vhfFrequency, 'READ_REMOTE', '157200000'],
    ],
  },
  {
    subsystem: 4,
    category: 'Beacon',
    subcategory: 'Patterns',
    rows: [
      ['6cd7', 4, 'Default Pattern', pattern, 'WRITE_LOCAL', '1,20,1500'],
      ['6cd8', 5, 'Mortality Pattern', pattern, 'WRITE_LOCAL', '1,10,750'],
      ['6cd9', 6, 'Beacon in Mortality', choice({ 0: 'By schedule', 1: 'Always on' }), 'WRITE_REMOTE', '1'],
      ['6cdc', 9, 'Mortality Beacon Power', { ...power, advanced: true }, 'WRITE_REMOTE', '10'],
      ['6ceb', 24, 'Recovery Pattern', coded('VHF_PATTERN', 3), 'NONE', '1,10,750'],
      ['6cec', 25, 'Recovery Start', coded('DATE_TIME', 4), 'WRITE_REMOTE', '915192000'],
      ['6ced', 26, 'Recovery Duration', span(1, HOUR, 0, 168), 'NONE', '86400000'],
      [
        '6cef',
        28,
        'Preset Pattern',
        choice({ 0: 'None', 1: 'Single Pulse', 2: 'Double Pulse', 3: 'Triple Pulse' }),
        'WRITE_REMOTE',
        '1',
      ],
    ],
  },
  {
    subsystem: 5,
    category: 'Communication',
    subcategory: 'Globalstar',
    rows: [
      ['6d06', 4, 'Globalstar ESN', coded('GLOBALSTAR_ESN', 4), 'READ_REMOTE'],
      ['6d08', 6, 'Globalstar Mode', fixesPerMessage(2), 'WRITE_REMOTE', '1'],
    ],
  },
  {
    subsystem: 7,
    category: 'Communication',
    subcategory: 'Iridium',
    rows: [
      ['6d35', 1, 'Iridium Mode', fixesPerMessage(18), 'WRITE_REMOTE', '4'],
      ['6d36', 2, 'Iridium IMEI', coded('STRING', 16), 'READ_REMOTE'],
      [
        '6823151669ac000eb4f0eea3',
        4,
        'Iridium Retries',
        { ...whole(1, undefined, 0, 5), advanced: true, minFirmwareVersion: { major: 3, minor: 1, release: 0 } },
        'WRITE_REMOTE',
        '2',
      ],
    ],
  },
  {
    subsystem: 12,
    category: 'Communication',
    subcategory: 'GSM',
    rows: [
      ['6d9e', 1, 'Destination Number', coded('PHONE', 20), 'WRITE_REMOTE', '+4915123456789'],
      ['6d9f', 2, 'Own Number', coded('PHONE', 20), 'READ_REMOTE'],
      ['6da1', 4, 'GSM Mode', fixesPerMessage(8), 'WRITE_REMOTE', '7'],
    ],
  },
  {
    subsystem: 19,
    category: 'Communication',
    subcategory: 'IoT',
    rows: [
      ['6dd1', 1, 'IoT Mode', fixesPerMessage(24), 'WRITE_REMOTE', '6'],
      ['6dd2', 2, 'Access Point Name', coded('STRING', 32), 'WRITE_REMOTE', 'iot.example.net'],
      ['6dd3', 3, 'Server Address', coded('IP_ADDRESS', 4), 'WRITE_LOCAL', '192.0.2.40'],
      ['6dd4', 4, 'Bands', coded('BAND_FLAGS', 4), 'WRITE_LOCAL', '524416'],
      ['6dd5', 5, 'Modem Firmware', coded('VERSION_2_1_1', 4), 'READ_REMOTE', '1.3.5'],
      ['6dd6', 6, 'SIM Identifier', coded('HEX', 10), 'READ_REMOTE', '89490200001234567890'],
    ],
  },
  {
    subsystem: 18,
    category: 'Communication',
    subcategory: 'Bluetooth',
    rows: [
      ['6343dc24e54f334c3f5c3d04', 1, 'Bluetooth Mode', onOff, 'READ_LOCAL', '1'],
      ['63f4ef8facebc840f1d3fc9b', 2, 'Advertising Interval', span(2, SECOND, 1, 60), 'WRITE_LOCAL', '5000'],
      ['64199708d9b2a849452a6b36', 3, 'Bluetooth Stack Version', coded('VERSION_2_2', 4), 'NONE', '7.2'],
      ['64199708d9b2a849452a6b37', 4, 'Bluetooth Power', power, 'NONE', '4'],
    ],
  },
];
