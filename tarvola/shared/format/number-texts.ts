/**
 * Formats numbers for display, each with its own treatment of zero and missing values. Check both
 * cases before swapping one function for another, since the results range from empty text to
 * undefined or the input itself.
 */
type Value = number | null | undefined;

const secondsPerDay = 86_400;
const byteUnits = ['Bytes', 'KB', 'MB', 'GB', 'TB', 'PB', 'EB', 'ZB', 'YB'];

/** Devices report 0 for a value that they did not measure, so most of these treat it as missing. */
export const numberTexts = {
  sensorId: <Id extends Value>(id: Id) => (id === 0 ? '' : id),
  positionChannel: (value: Value) => value || '',
  trimLatLonDecimals: (degrees: Value) => (degrees ? degrees.toFixed(5) : undefined),
  trimTemperatureDecimals: (degrees: Value) => (degrees ? degrees.toFixed(2) : undefined),
  trimUTMDecimals: (metres: Value) => (metres ? metres.toFixed(0) : metres),
  getRoundNumber: (value: Value) => (value ? Math.round(value) : ''),
  beaconFrequency: (hertz: Value | string) => (Number(hertz) ? (Number(hertz) / 1e6).toFixed(3) : ''),
  // Zero is a real reading here and gives "0.00".
  milliVolt: (value: Value) => (value == null ? '' : (value / 1000).toFixed(2)),
  roundPosition: ({ latitude, longitude }: { latitude?: Value; longitude?: Value }) =>
    latitude == null || longitude == null ? '' : `${latitude.toFixed(5)}/${longitude.toFixed(5)}`,

  convertSecondsToDays(seconds: Value): string {
    // Only full days count: 86,399 seconds give the empty text and 172,800 give "2 days ", with a
    // trailing space.
    const days = Math.floor((seconds ?? 0) / secondsPerDay);
    if (days < 1) return '';
    return days === 1 ? '1 day ' : `${days} days `;
  },

  byteSize(count: Value): string {
    if (!count) return 'n.a.';
    // Each unit spans ten powers of two. For 1536, log2 is about 10.58, so the power is 1 and the
    // result "1.50 KB".
    const power = Math.floor(Math.log2(count) / 10);
    return `${(count / 1024 ** power).toFixed(2)} ${byteUnits[power]}`;
  },

  /** For example "0A.1B.2C.3D". */
  fourByteHex(value: Value): string {
    // The shift by zero reads the value as unsigned 32 bits, so -2 becomes FFFFFFFE rather than a
    // negative number.
    const digits = ((value ?? 0) >>> 0).toString(16).toUpperCase().padStart(8, '0');
    return digits.replace(/..(?!$)/g, '$&.');
  },
};
