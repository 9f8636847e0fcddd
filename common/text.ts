/**
 * Adjusts the case, hyphens and padding of short texts; `charAt(0)` gives an empty string for
 * empty input, so that case needs no check.
 */
export function capitalizeFirstLetter(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1);
}

export function lowerCaseFirstLetter(text: string): string {
  return text.charAt(0).toLowerCase() + text.slice(1);
}

/** `dropOff` becomes "drop-off". */
export function hyphenated(name: string): string {
  return name.replace(/(?<=.)[A-Z]/g, '-$&').toLowerCase();
}

/** 7 becomes "07". */
export function twoDigits(value: number | string): string {
  return String(value).padStart(2, '0');
}
