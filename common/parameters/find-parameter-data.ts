import type { ParameterDataEntry } from '#common/records/catalogue/parameter';

/** A parameter's value in a device's list: the user's if it is set, else the factory's. */
export function findParameterData(
  values: readonly ParameterDataEntry[],
  parameter: { id: string },
): string | undefined {
  const entries = values.filter(({ parameterId }) => parameterId === parameter.id);
  return entries.find(({ isUserData }) => isUserData)?.data ?? entries.find(({ isUserData }) => !isUserData)?.data;
}
