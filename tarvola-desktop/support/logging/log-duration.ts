/** To a tenth of a second, such as "1.2 secs". */
export function logDurationString(start: number, end = Date.now()): string {
  return `${Math.round((end - start) / 100) / 10} secs`;
}
