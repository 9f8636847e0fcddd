/*
 * Picks the display colors for command states and manufacturing statuses from two fixed tables. A
 * status that is missing or not listed gives undefined.
 */
import { IndianColor } from '../colors/indian-color';

type Status = string | null | undefined;

const commandStateColors: Partial<Record<string, IndianColor>> = {
  ACKNOWLEDGED: IndianColor.INDIAN_GREEN,
  CANCELED: IndianColor.INDIAN_GRAY,
  CREATED: IndianColor.INDIAN_BLUE,
  SENT_TO_DEVICE: IndianColor.INDIAN_BLUE,
  SENT_TO_SERVER: IndianColor.INDIAN_BLUE,
  FAILED_ON_DEVICE: IndianColor.INDIAN_RED,
  FAILED_SENDING_TO_DEVICE: IndianColor.INDIAN_RED,
  FAILED_SENDING_TO_SERVER: IndianColor.INDIAN_RED,
  FAILED_EXPIRED: IndianColor.INDIAN_RED,
  FAILED_UNSPECIFIED: IndianColor.INDIAN_RED,
};

/**
 * The keys are matched exactly, including case.
 */
const manufacturingColors: Partial<Record<string, string>> = {
  New: 'red',
  Assigned: 'crimson',
  ReadyForTest: 'royalblue',
  Testing: 'deepskyblue',
  ManufacturingCompleted: 'steelblue',
  ManufacturingFailed: 'orangered',
  Packed: 'mediumseagreen',
  Shipped: 'green',
  Canceled: 'gray',
};

export const statusColors = {
  // Returns a style object ready for binding, unlike manufacturingStatusToColor, which returns the
  // bare color name.
  commandStateColor(state: Status): { 'background-color': string } | undefined {
    const color = commandStateColors[state ?? ''];
    // Without a color the result is undefined rather than a style with an empty value.
    return color && { 'background-color': color };
  },
  manufacturingStatusToColor: (status: Status) => manufacturingColors[status ?? ''],
};
