/*
 * Formats stored parameter texts by value type, unit and enumeration. `getFormattedData` settles
 * empty values first, then enumeration names, and only then chooses by type; most numeric types
 * pass through `whenNumeric`, which keeps unreadable text. `getReadOnlyFormat` runs both the
 * user's and the factory's entry through it and joins the results.
 */
import { Injectable } from '@angular/core';
import type { ParameterDataEntry, ParameterDto, SubsystemDto } from '#common/records/catalogue/parameter';
import { ParameterValueType } from '#common/records/enumerations/catalogue';
import { twoDigits } from '#common/text';
import { DEVICE_EPOCH, hoursAndMinutes, MINUTES_PER_QUARTER, splitTimeSpan, TIME_UNITS } from './device-time';
import type { ParameterWithData } from './parameter-with-data';
import { isSubsystemVisible, getFormattedVisibilityFlags } from './visibility-flags';

type Subsystems = readonly SubsystemDto[] | null;

/**
 * Fixed, so that the decimal sign does not change with the browser's language.
 */
const DISPLAY_LOCALE = 'en-US';
/**
 * Further units are dropped, not rounded: 1 d 2 h 3 m 4 s reads "1 d 2 h 3 m".
 */
const SHOWN_TIME_UNITS = 3;

/** A number above the size of the larger unit is shown in that unit. The first match wins. */
const UNIT_SCALES = [
  { units: ['ms'], size: 1000, decimals: 0, shownUnit: 's' },
  { units: ['mV'], size: 1000, decimals: 2, shownUnit: 'V' },
  { units: ['byte', 'bytes'], size: 1_000_000, decimals: 0, shownUnit: 'MB' },
  { units: ['byte', 'bytes'], size: 1000, decimals: 0, shownUnit: 'kB' },
  { units: ['µAh'], size: 1000, decimals: 0, shownUnit: 'mAh' },
  { units: ['Hz'], size: 1_000_000, decimals: 3, shownUnit: 'MHz' },
];

const withUnit = (value: number | string, unit?: string) => (unit ? `${value} ${unit}` : String(value));

/** Text that is no number is shown as it is. */
function whenNumeric(data: string, format: (value: number) => string): string {
  // Reads up to the first character that is no digit, so "12.7" counts as 12, while "!12" is NaN
  // and comes back unchanged.
  const value = parseInt(data, 10);
  return Number.isNaN(value) ? data : format(value);
}

/** Turns stored parameter values into the texts that users read. It holds no state and needs no injector. */
@Injectable({ providedIn: 'root' })
export class ParameterFormatService {
  /** Values that stand for "none", by subsystem identifier and parameter identifier. */
  static readonly EMPTY_DATA_VALUES: Readonly<Record<string, readonly string[] | undefined>> = {
    '10:22': ['0'],
    '10:17': ['0'],
    '14:2': ['0', '1'],
  };

  readonly isSubsystemVisible = isSubsystemVisible;

  static getFormattedTimeZone(quarterHours: number): string {
    if (Number.isNaN(quarterHours)) return '';
    // `hoursAndMinutes` drops the sign, so it is put in front here: -1 quarter is -15 minutes and
    // reads "-00:15".
    return `${quarterHours < 0 ? '-' : ''}${hoursAndMinutes(quarterHours * MINUTES_PER_QUARTER)}`;
  }

  /** The empty text for no value, and nothing at all for a value type that cannot be shown. */
  getFormattedData(
    entry: Pick<ParameterDataEntry, 'data'> | null | undefined,
    parameter: ParameterDto,
    presetPatternParameter?: ParameterDto | null,
    subsystems?: Subsystems,
  ): string | undefined {
    const data = entry?.data;
    // A zero is the text "0", which is not falsy, so it goes on to be formatted unless it is
    // listed as empty.
    if (!data || this.shouldShowEmpty(parameter, data)) return '';
    const { enumCoding, value: type, unit } = parameter;
    // Comes before the types, so a named 0 in ms reads "Off" and not "0 ms". `hasOwn` keeps
    // inherited names such as "constructor" from matching.
    if (enumCoding && Object.hasOwn(enumCoding, data)) return enumCoding[data];

    switch (type) {
      case 'DATE_TIME':
        return this.getFormattedDateTime(data);
      case 'DAYTIME':
        return whenNumeric(data, (seconds) => this.getFormattedTimeOfDay(seconds));
      case 'DATE':
        return this.getFormattedDate(data);
      case 'DATE_AND_VERSION_1_1_1':
        return this.getFormattedDateAndVersion(data);
      case 'TIME_SPAN':
        return whenNumeric(data, (milliseconds) => this.getFormattedTimeSpan(milliseconds, parameter.factor));
      case 'TIME_ZONE':
        // Text that is no number becomes empty here, unlike in the cases that use `whenNumeric`.
        return ParameterFormatService.getFormattedTimeZone(parseInt(data, 10));
      case 'UNSIGNED_INT':
        return whenNumeric(data, (value) => this.getFormattedUnsignedInt(value, unit));
      case 'VHF_PATTERN':
        return this.getVhfPattern(data, presetPatternParameter);
      case 'ENUMERATION':
        return data;
      case 'FLAGS':
        // Falls back to the stored text when the flags yield no names.
        return getFormattedVisibilityFlags(parameter, data, subsystems) ?? withUnit(data, unit);
      case 'BAND_FLAGS':
        return whenNumeric(data, (bands) => this.getFormattedHexInt(bands, parameter.length));
      default:
        // A known type without a case of its own shows its text with the unit. A missing or
        // unknown type gives undefined, which callers can tell from an empty value.
        return type && Object.hasOwn(ParameterValueType, type) ? withUnit(data, unit) : undefined;
    }
  }

  /** The user's value and the factory's in one text. */
  getReadOnlyFormat(
    { parameter, factory, user }: ParameterWithData,
    presetPatternParameter?: ParameterDto | null,
    showFactory = false,
    showOnlyFactoryLabel = false,
    subsystems?: Subsystems,
  ): string {
    // A type that cannot be shown counts as no value here.
    const [factoryText, userText] = [factory, user].map(
      (entry) => this.getFormattedData(entry, parameter, presetPatternParameter, subsystems) ?? '',
    );
    if (!userText) return showOnlyFactoryLabel ? `${factoryText} (Factory)` : factoryText;
    // Compares the formatted texts, not the stored ones: 2500 ms and 2600 ms both read "3 s", so
    // the factory value is not added.
    return showFactory && factoryText && factoryText !== userText ? `${userText} (Factory: ${factoryText})` : userText;
  }

  shouldShowEmpty({ subsystemIdentifier, identifier }: ParameterDto, data: string): boolean {
    // Matches the exact text: "1" is empty for 14:2 but not for 10:22.
    return ParameterFormatService.EMPTY_DATA_VALUES[`${subsystemIdentifier}:${identifier}`]?.includes(data) ?? false;
  }

  /** The only blank in the result stands before the unit. */
  getFormattedUnsignedInt(value: number, unit?: string): string {
    // The order of the scales matters: 2000001 bytes exceed both byte limits, and MB is found
    // first. A value equal to the size keeps its unit.
    const scale = UNIT_SCALES.find(({ units, size }) => unit && units.includes(unit) && value > size);
    if (!scale) return withUnit(value, unit);
    const scaled = (value / scale.size).toLocaleString(DISPLAY_LOCALE, {
      minimumFractionDigits: scale.decimals,
      maximumFractionDigits: scale.decimals,
      useGrouping: false,
    });
    return withUnit(scaled, scale.shownUnit);
  }

  /** A time that the device has marked with a leading "!" is no number, and stays as it is. */
  getFormattedDateTime(data: string): string {
    // The epoch is in UTC, and so is the text: 61 seconds end in "00:01:01".
    return whenNumeric(data, (seconds) => DEVICE_EPOCH.plus({ seconds }).toFormat('yyyy-MM-dd HH:mm:ss'));
  }

  /** Units finer than the device's step, `factor`, are left out. */
  getFormattedTimeSpan(milliseconds: number, factor?: number): string {
    // Units with a count of zero are skipped and do not use up one of the three places: 1 day and
    // 3 minutes read "1 d 3 m". A span shorter than the device's step gives an empty text.
    const counts = splitTimeSpan(milliseconds);
    return TIME_UNITS.flatMap(({ symbol, length }, index) =>
      counts[index] > 0 && length >= (factor ?? 1) ? `${counts[index]} ${symbol}` : [],
    )
      .slice(0, SHOWN_TIME_UNITS)
      .join(' ');
  }

  private getFormattedTimeOfDay(seconds: number): string {
    // Hours do not wrap at a day: 90000 seconds are 1500 minutes and read "25:00". Seconds appear
    // only when there are some, as in "00:00:45".
    const time = hoursAndMinutes(Math.floor(seconds / 60));
    return seconds % 60 ? `${time}:${twoDigits(seconds % 60)}` : time;
  }

  private getFormattedDate(data: string): string {
    return whenNumeric(data, (days) => DEVICE_EPOCH.plus({ days }).toFormat('yyyy-MM-dd'));
  }

  private getFormattedDateAndVersion(data: string): string {
    // "31,1.2.3" is 31 days after the epoch and version 1.2.3. Without a version the text stays as
    // stored.
    const [days, version] = data.split(',');
    return version ? `${version} (${this.getFormattedDate(days)})` : data;
  }

  private getVhfPattern(data: string, presetPatternParameter?: ParameterDto | null): string {
    // Missing parts become empty, so the text keeps its three lines. A pulse type without a name
    // shows its code.
    const [type, pulseLength = '', periodLength = ''] = data.split(',');
    return [
      `Pulse Type: ${presetPatternParameter?.enumCoding?.[type] ?? type}`,
      `Pulse Length: ${pulseLength} ms`,
      `Period Length: ${periodLength} ms`,
    ].join('\n');
  }

  private getFormattedHexInt(value: number, length = 0): string {
    // Each unit of `length` takes two hex digits: 255 with a length of 2 reads "0x00ff". Longer
    // numbers are not cut.
    return value === 0 ? '' : `0x${value.toString(16).padStart(2 * length, '0')}`;
  }
}
