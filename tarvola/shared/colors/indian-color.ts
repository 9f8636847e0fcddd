/** Status colours of commands and table cells. */
export enum IndianColor {
  INDIAN_GREEN = '#5CCD5C',
  INDIAN_YELLOW = '#CDCD5C',
  INDIAN_RED = '#CD5C5C',
  INDIAN_BLUE = '#0E88D3',
  INDIAN_GRAY = '#C6C6C6',
}
