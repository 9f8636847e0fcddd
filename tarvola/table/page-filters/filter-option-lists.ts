/*
 * Holds the choices that the page filters offer, built once when the module loads. Small helpers
 * turn compact value-to-text maps into the two shapes in use: `item` with `label`, and `name` with
 * `value`. `FilterBaseComponent` hands the lists to its subclasses and the filter slots pass some
 * of them on as inputs, so the same arrays are shared and must not be changed in place.
 */
import { ComType } from '#common/records/enumerations/airtime';
import type { FilterItem } from '../filter-controls/filter-item';

/**
 * Unlike a `FilterItem<string>`, an option may carry a value that is no string, such as true or
 * false.
 */
export interface FilterOption<Value = unknown> {
  name: string;
  value: Value;
}

/**
 * The key becomes the value and the text its label, in the order written: `{ MALE: 'Male' }` gives
 * `{ item: 'MALE', label: 'Male' }`. Keys that look like whole numbers would move to the front.
 */
function items(labels: Record<string, string>): FilterItem<string>[] {
  return Object.entries(labels).map(([item, label]) => ({ item, label }));
}

/**
 * Same input as for `items`, but `{ STATUS: 'Status' }` gives `{ name: 'Status', value: 'STATUS'
 * }`.
 */
function options(names: Record<string, string>): FilterOption<string>[] {
  return Object.entries(names).map(([value, name]) => ({ name, value }));
}

/**
 * Written out because object keys are strings: through `options`, the values would arrive as
 * "true" and "false".
 */
function booleanOptions(yes: string, no: string): FilterOption<boolean>[] {
  return [
    { name: yes, value: true },
    { name: no, value: false },
  ];
}

/** The texts are the filters' own; a table may name the same value differently. */
export const FilterOptionLists = {
  originFilterList: items({
    TERMINAL: 'Terminal',
    IRIDIUM: 'Iridium',
    GSM_FTP: 'GSM-FTP',
    GSM_SMS: 'GSM-SMS',
    COLLAR: 'Device Download',
    GLOBALSTAR: 'Globalstar',
    NB_IOT: 'IoT',
  }),
  statusFilterList: booleanOptions('within bounds', 'out of bounds'),
  sexFilterList: items({ MALE: 'Male', FEMALE: 'Female', UNKNOWN: 'Unknown', UNDEFINED: 'Undefined' }),
  networkStatusFilterList: items({
    ACTIVATED: 'Activated',
    DEACTIVATED: 'Deactivated',
    changeRequested: 'Change Requested',
  }),
  collarAttachedFilterList: booleanOptions('Yes', 'No'),
  mortalityStatusFilterList: items({
    NOT_AVAILABLE: 'Not available',
    NOTHING_DETECTED: 'Alive',
    MORTALITY_NO_RADIUS: 'Dead',
  }),
  comTypeFilterList: Object.values(ComType).map((item): FilterItem<string> => ({ item, label: item })),
  /** Pages bring their own device types. */
  deviceTypeFilterList: items({}),
  mortalityTypeFilterList: options({ MORTALITY: 'Mortality', LOW_ACTIVITY: 'Low Activity', LATERAL: 'Lateral' }),
  fixTypeFilterList: items({
    NO_FIX: 'No Fix',
    ONE_GPS_SAT: '1 GPS Sat',
    TWO_GPS_SAT: '2 GPS Sat',
    TWO_D_FIX: '2D',
    THREE_D_FIX_NOT_VALIDATED: '3D',
    THREE_D_FIX_VALIDATED: '3D Validated',
  }),
  mapFixTypeModeList: options({ SHOW_ALL: 'Show All', HIDE_INVALID: 'Hide Invalid', AT_LEAST_3D: 'At Least 3D' }),
  vaginalImplantFilterList: options({ NO_CONTACT: 'No Contact', STATUS: 'Status' }),
  separationTypeFilterList: options({ NO_CONTACT: 'No Contact', STATUS: 'Status', MORTALITY: 'Mortality' }),
  commandStatusFilterList: items({
    CREATED: 'Created',
    SENT_TO_SERVER: 'Sent to Server',
    SENT_TO_DEVICE: 'Sent to Device',
    FAILED_SENDING_TO_SERVER: 'Failed Sending to Server',
    FAILED_SENDING_TO_DEVICE: 'Failed Sending to Device',
    FAILED_ON_DEVICE: 'Failed on Device',
    FAILED_UNSPECIFIED: 'Failed Unspecified',
    ACKNOWLEDGED: 'Acknowledged',
    CANCELED: 'Canceled',
    FAILED_EXPIRED: 'Failed Expired',
  }),
};
