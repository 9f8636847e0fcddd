/*
 * Turns the text values of device parameters into numbers and release settings. `releaseReader`
 * fetches the four parameter definitions and returns a function that reads values without another
 * query, so a caller with many drop-offs awaits it once. `findDropOffParameter` does both steps
 * for one drop-off and skips the fetch when there are no values.
 */
import { findParameterData } from '#common/parameters/find-parameter-data';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DropOffReleaseDto } from '#common/records/items/device';
import { IdentifierHardware } from '#desktop/device-facts/identifier.hardware';
import { SelectCustomQuery } from '../queries/select/select-custom.query';

type Values = readonly ParameterDataEntry[];

export function findSensorId(values: Values, parameter: { id: string }): number | undefined {
  return toNumber(findParameterData(values, parameter));
}

export type ReleaseReader = (values?: Values) => DropOffReleaseDto;

/** A drop-off's release settings. One that the catalogue does not know counts as not set. */
export async function findDropOffParameter(values?: Values): Promise<DropOffReleaseDto> {
  return values?.length ? (await releaseReader())(values) : {};
}

/** Looks the release parameters up once, for any number of drop-offs. */
export async function releaseReader(): Promise<ReleaseReader> {
  const [firingParameter, modeParameter, absoluteTime, relativeTime] = await Promise.all([
    SelectCustomQuery.parameter(...IdentifierHardware.radioFiring()),
    SelectCustomQuery.parameter(...IdentifierHardware.releaseTimeMode()),
    SelectCustomQuery.parameter(...IdentifierHardware.absoluteReleaseTime()),
    SelectCustomQuery.parameter(...IdentifierHardware.relativeReleaseTime()),
  ]);
  return (values = []) => {
    const valueOf = (parameter?: { id: string }) => parameter && findParameterData(values, parameter);
    const firing = valueOf(firingParameter);
    // An absent or empty value leaves the setting undefined, while one other than `1`, such as
    // `0`, means false.
    const radioFiring = firing ? firing === '1' : undefined;
    // The mode decides which of the two times is read; with any other mode, or none, both are
    // ignored.
    switch (valueOf(modeParameter)) {
      case '1':
        return { radioFiring, releaseTimeMode: 'ABSOLUTE', releaseTime: toNumber(valueOf(absoluteTime)) };
      case '2':
        return { radioFiring, releaseTimeMode: 'RELATIVE', releaseTime: toNumber(valueOf(relativeTime)) };
      default:
        return { radioFiring };
    }
  };
}

/**
 * The test is on text, so `'0'` becomes 0, while an empty or missing value becomes undefined and
 * not 0.
 */
function toNumber(value: string | undefined): number | undefined {
  return value ? Number(value) : undefined;
}
