import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DropOffReleaseDto } from '#common/records/items/device';
import { IdentifierHardware, type IdentifierPair } from '#desktop/hardware/identifier.hardware';
import { SelectQuery } from '../queries/select.query';

type Values = readonly ParameterDataEntry[];

/** A parameter's value in a device's list: the user's if it is set, else the factory's. */
export function findParameterData(values: Values, parameter: { id: string }): string | undefined {
  const entries = values.filter(({ parameterId }) => parameterId === parameter.id);
  return entries.find(({ isUserData }) => isUserData)?.data ?? entries.find(({ isUserData }) => !isUserData)?.data;
}

export function findSensorId(values: Values, parameter: { id: string }): number | undefined {
  return toNumber(findParameterData(values, parameter));
}

/** A drop-off's release settings. One that the catalogue does not know counts as not set. */
export async function findDropOffParameter(values?: Values): Promise<DropOffReleaseDto> {
  if (!values?.length) {
    return {};
  }
  const valueOf = async (identifiers: IdentifierPair) => {
    const parameter = await SelectQuery.parameter(...identifiers);
    return parameter && findParameterData(values, parameter);
  };
  const [firing, mode] = await Promise.all([
    valueOf(IdentifierHardware.radioFiring()),
    valueOf(IdentifierHardware.releaseTimeMode()),
  ]);
  const radioFiring = firing ? firing === '1' : undefined;
  if (mode !== '1' && mode !== '2') {
    return { radioFiring };
  }
  const isAbsolute = mode === '1';
  const time = await valueOf(
    isAbsolute ? IdentifierHardware.absoluteReleaseTime() : IdentifierHardware.relativeReleaseTime(),
  );
  return { radioFiring, releaseTimeMode: isAbsolute ? 'ABSOLUTE' : 'RELATIVE', releaseTime: toNumber(time) };
}

function toNumber(value: string | undefined): number | undefined {
  return value ? Number(value) : undefined;
}
