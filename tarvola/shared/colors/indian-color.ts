/** Status colours of commands and table cells. */
export enum IndianColor {
  INDIAN_GREEN = '#5CCD5C',
  INDIAN_YELLOW = '#CDCD5C',
  INDIAN_RED = '#CD5C5C',
  INDIAN_BLUE = '#0E88D3',
  INDIAN_GRAY = '#C6C6C6',
}

/** A cell that needs attention. The usual text colour would be too faint on this red. */
export const alarmingCellStyle = { 'background-color': IndianColor.INDIAN_RED, color: 'black' };
